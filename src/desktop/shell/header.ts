import { callHost } from '../../bridges/desktop_contract';
import { byId } from '../../shared/dom/elements';
import { setText } from '../../shared/dom/status_text';
import { shellState } from './state';

/** Binds the header's own controls. */
export function wireHeader(layout: { enabled: boolean; open(tab: string): void }): void {
  byId('updateBtn').addEventListener('click', () => layout.open('updates'));
  wireSupportPanel(!layout.enabled);
}

/** Asks the PC which versions of the app and its game mod there are, and shows the app's. */
export async function loadVersions(): Promise<void> {
  const versions = await callHost('getVersionInfo', '');
  if (versions.ok) shellState.versionInfo = versions;
  setText(byId('appVersionLine'), versions.appVersion ? `v${versions.appVersion}` : '');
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
