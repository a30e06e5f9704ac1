// The host object of pages that the PC's desktop app shows. Calls go to the simulated PC, which also asks the
// questions of its file choosers; they are put to the user here.
{
  /** A page finds its host complete when its own scripts start, so this one request is waited for. */
  const readContract = (): { methods: string[]; events: Record<string, string>; lastEvent: number } => {
    const request = new XMLHttpRequest();
    request.open('GET', '/simulator/host/contract', false);
    request.send();
    return JSON.parse(request.responseText);
  };

  const call = async (method: string, args: unknown[], choice?: string): Promise<unknown> => {
    const response = await fetch('/simulator/host/call', {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ method, args, choice }),
    });
    const { answer, error, question, silence } = await response.json();
    if (silence) return new Promise(() => {});
    if (error !== undefined) throw new Error(error);
    if (!question) return answer;
    const chosen = await window.askForSimulator(question);
    return chosen === undefined ? { ok: false, canceled: true } : call(method, args, chosen);
  };

  const { methods, events, lastEvent } = readContract();
  const subscribers = new Set<{ channel: string; callback(payload: unknown): void }>();
  let listening = false;

  /** Asks for events as long as the page lives, once anybody wants them. */
  const listen = async () => {
    listening = true;
    for (let after = lastEvent; ; ) {
      try {
        const news = await (await fetch(`/simulator/host/events?after=${after}`)).json();
        for (const { number, channel, payload } of news) {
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

  const qelt = {
    ...Object.fromEntries(methods.map((name) => [name, (...args: unknown[]) => call(name, args)])),
    ...Object.fromEntries(
      Object.entries(events).map(([name, channel]) => [
        name,
        (callback: (payload: unknown) => void) => {
          const subscriber = { channel, callback };
          subscribers.add(subscriber);
          if (!listening) void listen();
          return () => subscribers.delete(subscriber);
        },
      ]),
    ),
    ...(methods.includes('openExternal') && {
      openExternal(address: string) {
        window.open(address, '_blank', 'noopener');
        return call('openExternal', [address]);
      },
    }),
    // A browser tells no page where a picked file lies.
    getPathForFile: () => '',
  };
  Object.assign(window, {
    qelt,
    IS_ELECTRON_APP: true,
    ELECTRON_API_URL: location.origin,
    // A browser knows no address scheme of the desktop app.
    QELT_CARD_PAGE_URL: '/simulator/card.html',
  });
}
