import { byId } from '../../shared/dom/elements';
import { workspace } from './workspace';

/** Binds the header's own controls. */
export function wireHeader(): void {
  byId('updateBtn').addEventListener('click', () => workspace.open('updates'));
  wireSupportPanel();
}

/** Keeps the support links open where the header has room for them: in wide windows of the classic layout. */
function wireSupportPanel(): void {
  const panel = document.querySelector<HTMLDetailsElement>('.support-panel');
  const narrow = matchMedia('(max-width: 1180px)');
  const update = () => {
    if (panel) panel.open = !workspace.enabled && !narrow.matches;
  };
  narrow.addEventListener('change', update);
  update();
}
