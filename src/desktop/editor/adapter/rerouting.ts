import { callPc, type MobileDesktopBridge } from '../../../bridges/phone_bridge';
import { addressOf } from '../../../shared/addresses';
import { publish } from '../../../shared/publish';
import { phoneAround } from '../shell/host_bridge';
import { switchTab } from '../shell/tabs';

// On a phone the editor has no server beside it, so what it asks of its services is carried to the PC.

const SERIALS = '/api.php';
const SAVES = '/sealbox/api.php';
const FORM = 'application/x-www-form-urlencoded';
/** A response with one of these may have no body, not even an empty one. */
const BODILESS = [204, 205, 304];
/** So many characters are encoded at a time. */
const PIECE = 256 * 1024;

/** Switches the editor to its hosted mode when it runs in the desktop tools of a phone. Comes first of all. */
export function adoptPhoneServices(): void {
  const phone = phoneAround();
  if (!phone) return;
  publish({
    QELT_DORV_EDITOR_MODE: true,
    IS_ELECTRON_APP: true,
    ELECTRON_API_URL: location.origin,
    getLocalApiUrl: () => SERIALS,
    SAVE_DESERIALIZE_API_BASE_URL: SERIALS,
    SAVE_DESERIALIZE_API_FALLBACK_URL: SERIALS,
    SERIALIZE_API_BASE_URL: SERIALS,
    SERIALIZE_API_FALLBACK_URL: SERIALS,
    SAVE_API_BASE_URL: SAVES,
    QELT_SELECT_EDITOR_TAB(tabId: string) {
      switchTab(tabId);
      return true;
    },
    fetch: reroutedFetch(phone, location.href, fetch.bind(window)),
  });
}

/** A `fetch` for the page at an address that sends what is meant for a service to the PC. */
export function reroutedFetch(
  phone: Pick<MobileDesktopBridge, 'call'>,
  page: string,
  ownFetch: typeof fetch,
): typeof fetch {
  return async (input, options) => {
    const request = input instanceof Request ? input : undefined;
    const route = routeFor(new URL(request?.url ?? String(input), page), new URL(page));
    if (!route) return ownFetch(input, options);
    const order = { route, ...(await contentOf(request, options)) };
    const { body, status, contentType } = await callPc<{ body: string; status: number; contentType: string }>(
      phone,
      '$editorFetch',
      order,
    );
    return new Response(BODILESS.includes(status) ? null : inPieces(body), {
      status,
      headers: { 'Content-Type': contentType },
    });
  };
}

/** A long body is encoded while it is read: a whole file of game data at once would stop a phone for seconds. */
function inPieces(body: string): BodyInit {
  if (body.length <= PIECE) return body;
  let at = 0;
  const pieces = new ReadableStream<string>({
    pull(reader) {
      if (at >= body.length) return reader.close();
      reader.enqueue(body.slice(at, at + PIECE));
      at += PIECE;
    },
  });
  return pieces.pipeThrough(new TextEncoderStream());
}

function routeFor({ host, pathname, search }: URL, page: URL): string | undefined {
  if (pathname.includes('ravor_data_proxy.php')) return `/VuzedItems/ravor_data_proxy.php${search}`;
  if (pathname.startsWith('/qelt/')) return pathname + search;
  if (pathname.includes('/sealbox/') || pathname.endsWith('sealbox/api.php')) return SAVES + search;
  const primary = new URL(addressOf('deserializer'), page);
  // A service on the page's own host shares it with the page's files.
  const isPrimary = host === primary.host && (host !== page.host || pathname.startsWith(primary.pathname));
  return isPrimary || pathname.endsWith(SERIALS) ? SERIALS : undefined;
}

async function contentOf(request: Request | undefined, options: RequestInit = {}) {
  const method = options.method ?? request?.method ?? 'GET';
  const body = options.body ?? (await request?.text()) ?? '';
  if (body instanceof URLSearchParams || body instanceof FormData)
    return { method, body: formText(body), contentType: FORM };
  const contentType = new Headers(options.headers ?? request?.headers).get('Content-Type');
  return { method, body, contentType: contentType ?? 'application/json' };
}

function formText(form: URLSearchParams | FormData): string {
  const fields = new URLSearchParams();
  for (const [name, value] of form) {
    if (typeof value !== 'string') throw new Error('Use the editor file picker to open save files.');
    fields.append(name, value);
  }
  return String(fields);
}
