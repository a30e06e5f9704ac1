import { all } from '../../shared/dom/elements';

/** Further names of some elements, with where to look for them. */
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

const found: Record<string, HTMLElement | undefined> = {};

/**
 * The page's fixed controls by id or second name, found once. One that the page lacks is nothing here, which
 * status lines and output boxes put up with; `byId` is for an element that must be there.
 */
export const els: Readonly<typeof found> = found;

/** Fills the registry. Comes after the task layout, which takes some elements off the page. */
export function wireElements(): void {
  for (const element of all('[id]')) found[element.id] = element;
  for (const [name, selector] of Object.entries(SECOND_NAMES)) found[name] = all(selector)[0];
}
