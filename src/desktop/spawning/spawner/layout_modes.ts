import { all, byId } from '../../../shared/dom/elements';
import { markPressed } from '../../../shared/dom/press';
import { setText } from '../../../shared/dom/status_text';
import { readStoredText, writeStoredText } from '../../../shared/platform/storage';
import { publish } from '../../../shared/publish';
import { setDevSpawnerLayoutMode } from '../../panel_layout/panel_layout';
import { workspace } from '../../workspace/workspace';

/** The spawner is a fixed page, or panels that the user arranges. The same controls move between the two. */
type Mode = 'fixed' | 'docked';

const KEY = 'qelt.devSpawner.layoutMode';

const LABELS: Record<string, Record<Mode, string>> = {
  devMyFavoriteRemoveBtn: { docked: 'Remove Selected', fixed: 'Unstar' },
  devSpawnerSpawnAiBtn: { docked: 'Spawn Selected Actor', fixed: 'Spawn Selected' },
  devPrevActorPageBtn: { docked: 'Prev Page', fixed: 'Prev' },
  devNextActorPageBtn: { docked: 'Next Page', fixed: 'Next' },
};

const tab = () => byId('tab-dev-spawner');
const modeButtons = () => all('[data-dev-layout-mode]', tab());

const followers: (() => void)[] = [];

/** How the tab is laid out now. */
export const devSpawnerLayoutMode = () => tab().dataset.qeltDevLayout;

/** Has something done after each change of the layout. */
export function whenLayoutChanged(follow: () => void): void {
  followers.push(follow);
}

/** Lays the tab out as the user last chose, and binds the switch. Comes before the tab's controls are bound. */
export function wireDevSpawnerLayout(): void {
  applyDevSpawnerLayoutMode(readStoredText(KEY));
  publish({ qeltSetDevSpawnerLayoutMode: applyDevSpawnerLayoutMode });
  for (const button of modeButtons())
    button.addEventListener('click', () => {
      const mode = button.dataset.devLayoutMode;
      if (mode !== devSpawnerLayoutMode()) applyDevSpawnerLayoutMode(mode);
    });
}

function applyDevSpawnerLayoutMode(wanted: unknown): Mode {
  // The task layout has no panels, and leaves the choice for the classic one as it is.
  const mode = wanted === 'docked' && !workspace.enabled ? 'docked' : 'fixed';
  if (!workspace.enabled) writeStoredText(KEY, mode);
  mountDevSpawnerParts(mode);
  syncDevSpawnerLayoutToggle(mode);
  setDevSpawnerLayoutMode(mode);
  for (const [id, labels] of Object.entries(LABELS)) setText(byId(id), labels[mode]);
  for (const follow of followers) follow();
  return mode;
}

function mountDevSpawnerParts(mode: Mode): void {
  // A grid takes the panels out of their shell, so theirs are all the places outside the fixed one.
  const hosts = all('[data-dev-host]', tab()).filter(
    (host) => Boolean(host.closest('[data-dev-shell="fixed"]')) === (mode === 'fixed'),
  );
  for (const part of all('[data-dev-part]', tab())) {
    const host = hosts.find(({ dataset }) => dataset.devHost === part.dataset.devPart);
    if (host && part.parentElement !== host) host.append(part);
  }
}

function syncDevSpawnerLayoutToggle(mode: Mode): void {
  for (const button of modeButtons()) markPressed(button, button.dataset.devLayoutMode === mode);
  for (const shell of all('[data-dev-shell]', tab()))
    shell.classList.toggle('hidden', shell.dataset.devShell !== mode);
}
