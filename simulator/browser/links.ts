// The simulator's own page: what to try, and what can go wrong.
import type { Order, Situation } from '../control';
import type { Fault } from '../faults';
import type { Pc } from '../pc';

/** Faults by group, each with its name, its label and its settings. `faults.ts` leads to what each does. */
const FAULTS: Record<string, [name: string, label: string, settings?: Fault][]> = {
  Game: [
    ['game.off', 'Game is off'],
    ['game.not-ready', 'Game is still loading'],
    ['game.old-mod', 'Old game-side mod'],
    ['game.large-status', 'Status of 2 MB'],
    ['game.terse', 'Game says only what it must'],
    ['game.other-names', 'Game uses other field names'],
  ],
  'Next command': [
    ['game.action.lost-reply', 'Reply gets lost', { times: 1 }],
    ['game.action.refuse', 'Is refused', { times: 1 }],
    ['game.action.queued', 'Has to wait', { times: 1 }],
    ['game.action.error', 'Ends in an error', { times: 1 }],
  ],
  Party: [
    ['party.empty', 'Nobody is there'],
    ['party.alone', 'Only the host'],
    ['party.left', 'Ana left'],
    ['party.swapped', 'Two changed seats'],
    ['party.namesakes', 'Two have one name'],
  ],
  'Network and services': [
    ['game.delay', 'Game answers late', { value: 4000 }],
    ['gateway.off', 'Desktop gateway is off'],
    ['serial.delay', 'Serial service is slow', { value: 5000 }],
    ['serial.status', 'Serial service is down', { value: 503 }],
    ['save.status', 'Save service is down', { value: 503 }],
    ['host.refuse', 'PC refuses everything'],
    ['internet.off', 'No internet'],
    ['relay.status', 'Relay is down'],
  ],
  'PC and its apps': [
    ['update.available', 'App update is out'],
    ['phone.no-camera', 'Phone app may not use the camera'],
    ['mods.no-loader', 'Mod loader is missing'],
    ['mods.missing', 'Game mod is missing'],
    ['host.nativeItemPreview.absent', 'No cards from the game'],
  ],
};

const CONNECTION = 'qelt.mobile.connection.v1';
const byId = <T extends HTMLElement>(id: string) => document.getElementById(id) as T;
let pc: Situation;

function make(tag: string, text?: string | number, properties = {}): HTMLElement {
  const element = Object.assign(document.createElement(tag), properties);
  if (text !== undefined) element.textContent = String(text);
  return element;
}

/** Fills a list, unless it says the same already: a code that the user just marked stays marked. */
function fill(id: string, rows: Element[]): void {
  const textOf = (nodes: ArrayLike<Element>) => Array.from(nodes, (node) => node.textContent).join('\n');
  if (textOf(rows) !== textOf(byId(id).children)) byId(id).replaceChildren(...rows);
}

async function order(what: Order): Promise<void> {
  const response = await fetch('/simulator/control', { method: 'POST', body: JSON.stringify(what) });
  show(await response.json());
}

function closedDoorNotice({ name, port }: Pc['closedDoors'][number]): HTMLElement {
  const text = `Another program, such as the real one, or the system holds the ${name}’s port ${port}. Pair the phone by its code.`;
  return make('p', text, { className: 'notice warning' });
}

function show(situation: Situation): void {
  pc = situation;
  const count = Object.keys(pc.faults).length;
  byId('state').textContent = count ? `Running, with ${count} ${count > 1 ? 'faults' : 'fault'}` : 'Running';
  fill('closedDoors', pc.closedDoors.map(closedDoorNotice));
  byId<HTMLSelectElement>('speed').value = String(pc.speed);
  byId('account').textContent = pc.account;
  fill(
    'values',
    [
      ['PC address', pc.host],
      ['Game port', pc.gamePort],
      ['Enrolment nonce', pc.enrollNonce],
      ['Gateway port', pc.gatewayPort],
      ['Pairing code', pc.pairingCode],
      ['Action password', pc.actionPassword],
    ].flatMap(([name, value]) => [make('dt', name), make('dd', value)]),
  );
  drawQrCodes();
  fill(
    'party',
    pc.party.map(({ index, name, level, items }) => {
      const row = make('tr');
      row.append(make('td', `${index} | ${name}`), make('td', level), make('td', items));
      return row;
    }),
  );
  for (const button of document.querySelectorAll<HTMLElement>('[data-fault]'))
    button.setAttribute('aria-pressed', String(button.dataset.fault! in pc.faults));
}

/** The game's code changes with every phone that it lets in. */
function drawQrCodes(): void {
  const figures = Object.entries(pc.qrCodes).map(([name, src]) => {
    const figure = make('figure');
    figure.append(make('img', undefined, { src, alt: `QR code: ${name}` }), make('figcaption', name));
    return figure;
  });
  const shown = byId('qrCodes');
  if (!figures.every((figure, at) => figure.isEqualNode(shown.children.item(at))))
    shown.replaceChildren(...figures);
}

function drawFaults() {
  for (const [group, faults] of Object.entries(FAULTS)) {
    const row = make('div', undefined, { className: 'faults' });
    for (const [name, label, settings = {}] of faults) {
      const button = make('button', label, { type: 'button', title: name });
      button.dataset.fault = name;
      button.addEventListener('click', () =>
        order({ faults: { [name]: name in pc.faults ? null : settings } }),
      );
      row.append(button);
    }
    const box = make('div');
    box.append(make('h3', group), row);
    byId('faultGroups').append(box);
  }
}

/** Leaves the phone page a saved connection, as if it had been paired before. */
function pair(way?: string): void {
  // The simulator's codes mean nothing to the real game, and would replace a pairing with it.
  if (pc.closedDoors.some(({ name }) => name === way)) return;
  localStorage.removeItem(CONNECTION);
  if (way === 'none') return;
  const connection =
    way === 'bridge'
      ? { port: String(pc.gamePort), enrollNonce: pc.enrollNonce }
      : { port: String(pc.gatewayPort), pairingCode: pc.pairingCode, viaGateway: true };
  localStorage.setItem(
    CONNECTION,
    JSON.stringify({ name: 'Simulated PC', address: pc.host, hosts: [], ...connection }),
  );
}

function drawRequests(entries: Pc['log']['entries']): void {
  const chosen = byId<HTMLInputElement>('reads').checked
    ? entries
    : entries.filter(({ method, path }) => method !== 'GET' || !/\/(status|ping|quick_menu)$/.test(path));
  const rows = chosen
    .slice(-25)
    .reverse()
    .map(({ door, method, path, status, body }) => {
      const row = make('li');
      const bad = status === 0 || status >= 400;
      const text = body === undefined ? `${method} ${path}` : `${method} ${path} ${JSON.stringify(body)}`;
      row.append(
        make('span', door, { className: 'muted' }),
        make('span', status || 'lost', { className: bad ? 'bad' : 'ok' }),
        make('span', text, { className: 'what', title: text }),
      );
      return row;
    });
  fill('requests', rows.length ? rows : [make('li', 'None yet.', { className: 'muted' })]);
}

async function refresh() {
  try {
    const [situation, log] = await Promise.all(
      ['/simulator/control', '/simulator/log'].map(async (path) => (await fetch(path)).json()),
    );
    show(situation);
    drawRequests(log);
  } catch {
    byId('state').textContent = 'The simulator does not answer. Start it with npm start.';
  }
}

drawFaults();
byId('clear').addEventListener('click', () => order({ clear: true }));
byId('restart').addEventListener('click', () => order({ restart: true }));
byId('speed').addEventListener('change', () =>
  order({ speed: Number(byId<HTMLSelectElement>('speed').value) }),
);
byId('reads').addEventListener('change', refresh);
for (const link of document.querySelectorAll<HTMLElement>('[data-pair]'))
  link.addEventListener('click', () => pair(link.dataset.pair));
refresh();
setInterval(() => {
  if (!document.hidden) refresh();
}, 2000);
