// The host object of pages that the PC's desktop app shows. Calls go to the simulated PC, which also asks the
// questions of its file choosers; they are put to the user here.
{
  const EVENTS = {
    onUpdateState: 'app:updateState',
    onDataCatalogProgress: 'app:dataCatalogProgress',
    onDataCatalogRefreshed: 'app:dataCatalogRefreshed',
  };

  /** A page finds its host complete when its own scripts start, so this one request is waited for. */
  const readContract = () => {
    const request = new XMLHttpRequest();
    request.open('GET', '/simulator/host/contract', false);
    request.send();
    return JSON.parse(request.responseText);
  };

  const call = async (method, args, choice) => {
    const response = await fetch('/simulator/host/call', {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ method, args, choice }),
    });
    const { answer, error, question } = await response.json();
    if (error !== undefined) throw new Error(error);
    if (!question) return answer;
    const chosen = await ask(question);
    return chosen === undefined ? { ok: false, canceled: true } : call(method, args, chosen);
  };

  /** Shows a file chooser of the PC; answers nothing when the user closes it. */
  const ask = ({ title, choices, proposal }) =>
    new Promise((resolve) => {
      const dialog = document.createElement('dialog');
      dialog.className = 'pc-dialog';
      dialog.setAttribute('aria-label', title);
      // A translator of the page must leave the PC's own windows alone.
      dialog.setAttribute('data-i18n-skip', '');
      dialog.style.cssText =
        'width:min(560px,90vw);padding:16px;border:1px solid #888;border-radius:8px;background:#f3f3f3;color:#111;font:14px system-ui';
      const add = (parent, tag, properties = {}) =>
        parent.appendChild(Object.assign(document.createElement(tag), properties));
      add(dialog, 'strong', { textContent: title });
      const form = add(dialog, 'form', { method: 'dialog' });
      const list = add(form, 'div');
      list.style.cssText = 'max-height:50vh;overflow:auto;margin:12px 0;display:grid;gap:4px';
      const button = (parent, text, value) => {
        const made = add(parent, 'button', { textContent: text, value });
        made.style.cssText =
          'padding:8px;text-align:left;background:#fff;color:#111;border:1px solid #bbb;border-radius:4px';
        return made;
      };
      for (const choice of choices) button(list, choice, choice);
      if (proposal !== undefined) {
        const name = add(form, 'input', { value: proposal, ariaLabel: 'File name' });
        name.style.cssText = 'width:100%;box-sizing:border-box;padding:8px;background:#fff;color:#111';
        const save = button(form, 'OK', proposal);
        name.addEventListener('input', () => {
          save.value = name.value;
        });
      }
      button(form, 'Cancel', '');
      dialog.addEventListener('close', () => {
        dialog.remove();
        resolve(dialog.returnValue || undefined);
      });
      document.body.append(dialog);
      dialog.showModal();
    });

  const { methods, lastEvent } = readContract();
  const subscribers = new Set();
  let listening = false;

  /** Asks for events as long as the page lives, once anybody wants them. */
  const listen = async () => {
    listening = true;
    for (let after = lastEvent; ; ) {
      try {
        const events = await (await fetch(`/simulator/host/events?after=${after}`)).json();
        for (const { number, channel, payload } of events) {
          after = number;
          for (const subscriber of subscribers)
            if (subscriber.channel === channel) subscriber.callback(payload);
        }
      } catch (error) {
        console.warn('The simulated PC sends no events:', error);
        await new Promise((resolve) => setTimeout(resolve, 3000));
      }
    }
  };

  window.qelt = {
    ...Object.fromEntries(methods.map((name) => [name, (...args) => call(name, args)])),
    ...Object.fromEntries(
      Object.entries(EVENTS).map(([name, channel]) => [
        name,
        (callback) => {
          const subscriber = { channel, callback };
          subscribers.add(subscriber);
          if (!listening) void listen();
          return () => subscribers.delete(subscriber);
        },
      ]),
    ),
    // A browser tells no page where a picked file lies.
    getPathForFile: () => '',
  };
  window.IS_ELECTRON_APP = true;
  window.ELECTRON_API_URL = location.origin;
}
