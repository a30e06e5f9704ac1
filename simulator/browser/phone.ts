// The objects of the phone app that shows the phone page. Like the real ones they answer at once; what takes
// longer ends in a callback of the page.
{
  const callBack = (name: string, payload: unknown) => Reflect.get(window, name)?.(payload);

  const call = (method: string, args: unknown[]) => {
    const request = new XMLHttpRequest();
    request.open('POST', '/simulator/host/phone', false);
    request.send(JSON.stringify({ method, args }));
    const { answer, error, late, scan } = JSON.parse(request.responseText);
    if (error !== undefined) throw new Error(error);
    for (const { callback, payload, after } of late ?? [])
      setTimeout(() => callBack(callback, payload), after);
    if (scan) void scanOne(scan);
    return answer;
  };

  /** The user holds one of these codes in front of the camera. */
  const scanOne = async (codes: Record<string, string>) => {
    const title = 'Which code is in front of the camera?';
    const chosen = await window.askForSimulator({ title, choices: Object.keys(codes) });
    callBack('__qeltNativeQr', chosen ? { ok: true, data: codes[chosen] } : { cancelled: true });
  };

  const openOutside = (address: string) => window.open(address, '_blank', 'noopener,noreferrer');

  const assets = [
    'readText',
    'hasCachedCatalog',
    'getDataCatalogStatus',
    'refreshDataCatalogs',
    'getAppVersion',
    'checkForUpdate',
    'downloadAndInstallUpdate',
    'scanQrCode',
    'hasCameraPermission',
    'requestCameraPermission',
  ];
  const QELTAssets = {
    ...Object.fromEntries(assets.map((method) => [method, (...args: unknown[]) => call(method, args)])),
    openExternalUrl: openOutside,
  };
  const QELTFiles = {
    openExternal: openOutside,
    saveDocument(id: string, name: string, type: string, base64: string) {
      const link = document.createElement('a');
      link.href = `data:${type};base64,${base64}`;
      link.download = name;
      link.click();
      setTimeout(() => callBack('__qeltDocumentSaved', { id, ok: true, path: `Downloads/${name}` }), 300);
    },
  };
  Object.assign(window, { QELTAssets, QELTFiles });
}
