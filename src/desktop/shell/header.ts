import { callHost } from '../../bridges/desktop_contract';
import { byId } from '../../shared/dom/elements';
import { setText } from '../../shared/dom/status_text';
import { workspace } from '../workspace/workspace';
import { state } from './state';

/** Binds the header's own controls. */
export function wireHeader(): void {
  byId('updateBtn').addEventListener('click', () => workspace.open('updates'));
  wireSupportPanel();
}

/** Asks the PC which versions of the app and its game mod there are, and shows the app's. */
export async function loadVersions(): Promise<void> {
  const versions = await callHost('getVersionInfo', '');
  if (versions.ok) state.versionInfo = versions;
  setText(byId('appVersionLine'), versions.appVersion ? `v${versions.appVersion}` : '');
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
