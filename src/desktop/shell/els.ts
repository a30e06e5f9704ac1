import { byId } from '../../shared/dom/elements';

/** The elements that views read from the registry, by id, each with its tag. A feature adds its own lines. */
const TAGS = {
  qeltBulkTitle: 'h2',
  qeltBulkLabel: 'span',
  qeltBulkBar: 'div',
  qeltBulkMessage: 'p',
  qeltBulkMeta: 'p',
  qeltBulkProgress: 'section',
  serialDeliveryPlayers: 'div',
} as const satisfies Record<string, keyof HTMLElementTagNameMap>;

/** Further names of some elements, with where to look for them. The page may lack these. */
const SECOND_NAMES = {
  qeltBulkPanel: '#qeltBulkProgress',
  serialDeliveryPanel: '#qeltBulkProgress',
  serialDeliveryBar: '#qeltBulkBar',
  serialDeliveryLabel: '#qeltBulkLabel',
  serialDeliveryMessage: '#qeltBulkMessage',
  serialDeliveryMeta: '#qeltBulkMeta',
  ryxSubmitCardHost: '#ryxSubmitCardPreview, #ryxSubmitCardHost',
  devResultFold: '#tab-dev-spawner .dev-result-fold',
};

type Elements = { readonly [Id in keyof typeof TAGS]: HTMLElementTagNameMap[(typeof TAGS)[Id]] } & {
  readonly [Name in keyof typeof SECOND_NAMES]: HTMLElement | null;
};

/** The page's fixed controls, found once. */
export const els = {} as Elements;

/** Fills the registry. Comes after the task layout, which takes some elements off the page. */
export function wireElements(): void {
  for (const [id, tag] of Object.entries(TAGS)) {
    const element = byId(id);
    if (element.localName !== tag) throw new Error(`The element "${id}" is no <${tag}>.`);
    Object.assign(els, { [id]: element });
  }
  for (const [name, selector] of Object.entries(SECOND_NAMES))
    Object.assign(els, { [name]: document.querySelector(selector) });
}
