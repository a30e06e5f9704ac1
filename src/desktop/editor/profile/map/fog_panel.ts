/*
 * Lists the fog state of the profile's levels, offers the levels that the game data name but the
 * profile lacks, and takes a pasted fog section. Its edits run through changeProfile, whose redraw
 * moves a newly added level from the missing list to the present one. The outcomes share one
 * status line.
 */
import { byId, make } from '../../../../shared/dom/elements';
import { onPress } from '../../../../shared/dom/press';
import { setLine } from '../../../../shared/dom/status_text';
import { gameManifests } from '../../gamedata/game_data';
import { actionButton, actionRow, nameOf, type Row, showRows } from '../controls';
import { changeProfile, type ProfilePanel, saying } from '../profile_panels';
import {
  type FogMode,
  fogLevels,
  profileDataClearFogOnAllPcSharedLevels,
  profileDataMergePcSharedFromYamlFragment,
  profileDataSetFullClearMapFogOnAllPcSharedLevels,
  profileDataSetPcSharedLevelFoddataMode,
} from './fog';

const STATUS = 'profile-fog-status';

/**
 * Serves both as the state shown in a row and as the start of the message after a press, as in
 * "Full clear: World_P".
 */
const MODES: Record<FogMode, string> = {
  empty: 'Fog reset',
  placeholder: 'Full clear',
  custom: 'Custom',
};

const modeButton = (text: string, level: string, mode: FogMode) =>
  actionButton(text, () =>
    changeProfile(STATUS, (profile) =>
      saying(profileDataSetPcSharedLevelFoddataMode(profile, level, mode), `${MODES[mode]}: ${level}`),
    ),
  );

/**
 * The level is fixed for the row's lifetime, since rows are keyed by it; only the mode is
 * refreshed.
 */
function levelRow({ level }: { level: string }): Row<{ level: string; mode: FogMode }> {
  const state = make('span', { class: 'help' });
  const buttons = [modeButton('Full clear', level, 'placeholder'), modeButton('Reset', level, 'empty')];
  return {
    element: actionRow(nameOf(level), state, ...buttons),
    show: ({ mode }) => setLine(state, MODES[mode], mode === 'placeholder' ? 'ok' : undefined),
  };
}

function missingRow(level: string): Row<string> {
  const buttons = [
    modeButton('Add full clear', level, 'placeholder'),
    modeButton('Add reset', level, 'empty'),
  ];
  // The empty span stands where a level row has its state. A missing level has none, so show() has
  // nothing to refresh.
  return { element: actionRow(nameOf(level), make('span'), ...buttons), show() {} };
}

function bindAllLevels(
  id: string,
  change: typeof profileDataClearFogOnAllPcSharedLevels,
  news: (count: number) => string,
): void {
  onPress(byId(id), () =>
    changeProfile(STATUS, (profile) => {
      // Only a success carries a count, so a failure such as a profile without rows must be passed
      // on before the message is built.
      const result = change(profile);
      return result.ok ? saying(result, news(result.count)) : result;
    }),
  );
}

function mergePaste(): void {
  const field = byId<HTMLTextAreaElement>('profile-fog-paste');
  const isMerged = changeProfile(STATUS, (profile) =>
    saying(profileDataMergePcSharedFromYamlFragment(profile, field.value), 'Merged the pasted fog.'),
  );
  // A refused paste stays in the field, so the user can mend it and try again.
  if (isMerged) field.value = '';
}

/** The panel "Shared map fog". */
export const fogPanel: ProfilePanel = {
  contentId: 'shared-pc-shared-inner',
  overlayId: 'pcSharedOverlay',
  wire() {
    bindAllLevels(
      'profile-fog-reveal-btn',
      profileDataSetFullClearMapFogOnAllPcSharedLevels,
      (count) => `Revealed the map of ${count} level(s).`,
    );
    bindAllLevels(
      'profile-fog-reset-btn',
      profileDataClearFogOnAllPcSharedLevels,
      (count) => `Reset the fog of ${count} level(s).`,
    );
    onPress(byId('profile-fog-merge-btn'), mergePaste);
  },
  draw(profile) {
    // Folds a legacy copy in on a wrapper of its own, which leaves the drawn profile unchanged as
    // draw() requires.
    const levels = fogLevels(profile);
    const worlds = gameManifests()?.RAVOR_DISCOVERY_WORLD_MAP_NAMES ?? [];
    // Names must match exactly. Without game data the list is empty, and the heading below is
    // hidden.
    const missing = worlds.filter((world) => !levels.some(({ level }) => level === world));
    showRows(byId('profile-fog-levels'), levels, ({ level }) => level, levelRow);
    showRows(byId('profile-fog-missing'), missing, (level) => level, missingRow);
    byId('profile-fog-none').hidden = levels.length > 0;
    byId('profile-fog-missing-heading').hidden = !missing.length;
  },
};
