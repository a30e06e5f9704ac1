// The objects of the phone app that shows the phone page. Like the real ones they answer at once; what takes
// longer ends in a callback of the page.
{
  type Texts = string[];

  const ask = (method: string, args: unknown[]) => {
    const request = new XMLHttpRequest();
    request.open('POST', '/simulator/host/phone', false);
    request.send(JSON.stringify({ method, args }));
    const reply = JSON.parse(request.responseText);
    if (reply.error !== undefined) throw new Error(reply.error);
    const callBack = (payload: unknown) => Reflect.get(window, reply.callback)?.(payload);
    for (const { payload, after } of reply.late ?? []) setTimeout(callBack, after, payload);
    if (reply.scan) void scanOne(reply.scan).then(callBack);
    return reply;
  };

  /** The user holds one of these codes in front of the camera. */
  const scanOne = async (codes: Record<string, string>) => {
    const title = 'Which code is in front of the camera?';
    const chosen = await window.askForSimulator({ title, choices: Object.keys(codes) });
    return chosen ? { ok: true, data: codes[chosen] } : { cancelled: true };
  };

  const openOutside = (address?: string) => void window.open(address, '_blank', 'noopener,noreferrer');

  /** What the page's own window does; the rest is the simulated app's. */
  const here: Record<string, (...texts: Texts) => void> = {
    openExternalUrl: openOutside,
    openExternal: openOutside,
    saveDocument(id, name, type, base64) {
      const { late = [] } = ask('saveDocument', [id]);
      if (!late[0]?.payload.ok) return;
      const link = document.createElement('a');
      link.href = `data:${type};base64,${base64}`;
      link.download = name ?? '';
      link.click();
    },
  };

  /** As strict as the app's: a method works only on its object, and with exactly its arguments, all texts. */
  const injected = (methods: Record<string, number>) => {
    const object: Record<string, unknown> = {};
    for (const [name, count] of Object.entries(methods))
      object[name] = function (this: unknown, ...args: unknown[]) {
        const fits = this === object && args.length === count && args.every((arg) => typeof arg === 'string');
        if (!fits) throw new Error(`Method not found: ${name}`);
        return here[name] ? here[name](...(args as Texts)) : ask(name, args).answer;
      };
    return object;
  };

  const objects: Record<string, Record<string, number>> = ask('$objects', []).answer;
  for (const [name, methods] of Object.entries(objects)) Object.assign(window, { [name]: injected(methods) });
}
