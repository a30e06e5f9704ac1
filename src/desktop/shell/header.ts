import { workspace } from './workspace';

/** Keeps the support links open where the header has room for them: in wide windows of the classic layout. */
export function wireSupportPanel(): void {
  const panel = document.querySelector<HTMLDetailsElement>('.support-panel');
  const narrow = matchMedia('(max-width: 1180px)');
  const update = () => {
    if (panel) panel.open = !workspace.enabled && !narrow.matches;
  };
  narrow.addEventListener('change', update);
  update();
}
