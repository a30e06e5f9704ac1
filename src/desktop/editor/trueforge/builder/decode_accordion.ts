import { byId } from '../../../../shared/dom/elements';
import { setText } from '../../../../shared/dom/status_text';

/** Shows or hides what the validator says about the code that the Modded builder took apart. */
export function setMiModdedDecodeExpanded(isExpanded: boolean): void {
  byId('mi_moddedDecodeBody').hidden = !isExpanded;
  byId('mi_moddedDecodeToggle').setAttribute('aria-expanded', String(isExpanded));
  setText(byId('mi_moddedDecodeChevron'), isExpanded ? '▼' : '▶');
  setText(byId('mi_moddedDecodeExpandHint'), isExpanded ? ' (Click to collapse)' : ' (Click to expand)');
}

export function wireModdedDecodeAccordion(): void {
  byId('mi_moddedDecodeToggle').addEventListener('click', () =>
    setMiModdedDecodeExpanded(Boolean(byId('mi_moddedDecodeBody').hidden)),
  );
}
