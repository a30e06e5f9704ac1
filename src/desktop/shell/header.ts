import { byId } from '../../shared/dom/elements';

/** Binds the header's own controls. */
export function wireHeader(layout: { enabled: boolean; open(tab: string): void }): void {
  byId('updateBtn').addEventListener('click', () => layout.open('updates'));
  wireSupportPanel(!layout.enabled);
}

/** Keeps the support links open where the header has room for them: in wide windows of the classic layout. */
function wireSupportPanel(classic: boolean): void {
  const panel = document.querySelector<HTMLDetailsElement>('.support-panel');
  const narrow = matchMedia('(max-width: 1180px)');
  const update = () => {
    if (panel) panel.open = classic && !narrow.matches;
  };
  narrow.addEventListener('change', update);
  update();
}
