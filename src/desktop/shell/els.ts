import { all } from '../../shared/dom/elements';

/** Further names of some elements: other parts of the page know the progress bar by them. */
const SECOND_NAMES: Readonly<Record<string, string>> = {
  qeltBulkPanel: '#qeltBulkProgress',
  serialDeliveryPanel: '#qeltBulkProgress',
  serialDeliveryBar: '#qeltBulkBar',
  serialDeliveryLabel: '#qeltBulkLabel',
  serialDeliveryMessage: '#qeltBulkMessage',
  serialDeliveryMeta: '#qeltBulkMeta',
  ryxSubmitCardHost: '#ryxSubmitCardPreview, #ryxSubmitCardHost',
  devResultFold: '#tab-dev-spawner .dev-result-fold',
};

/**
 * The page's fixed controls by their ids, found once. A control that this page lacks is undefined; the functions
 * that write lines, outputs and fields pass it over.
 */
export const els: Record<string, HTMLElement | undefined> = {};

/** Fills the registry. Comes after the task layout, which takes some elements off the page. */
export function wireElements(): void {
  for (const element of all('[id]')) els[element.id] = element;
  for (const [name, selector] of Object.entries(SECOND_NAMES)) {
    els[name] = document.querySelector<HTMLElement>(selector) ?? undefined;
  }
}
