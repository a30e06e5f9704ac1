/*
 * Shows how many discovery markers the profile holds, in total and for each category, and turns
 * button presses into edits. An edit goes through changeProfile, which runs it on a copy, writes
 * that on success and then redraws, so the click handlers never refresh the rows themselves.
 * Categories and the full token list come from the game data, the held tokens from the profile.
 */
import { byId, make } from '../../../../shared/dom/elements';
import { onPress } from '../../../../shared/dom/press';
import { setLine, setText } from '../../../../shared/dom/status_text';
import { gameManifests } from '../../gamedata/game_data';
import { actionButton, actionRow, type Row, showRows } from '../controls';
import { failed, type ProfileData } from '../profile_data';
import { changeProfile, type ProfilePanel } from '../profile_panels';
import {
  collectGbxDiscoveryPgSharedDlmdTokens,
  profileDataClearAllPgSharedDiscoveryDlmd,
  profileDataMergeRavorDlmdIntoPgShared,
  profileDataRemoveRavorDlmdFromPgShared,
} from './discovery';

const STATUS = 'profile-discovery-status';

interface Category {
  readonly key: string;
  readonly label: string;
  readonly tokens: readonly string[];
  /** How many of them the profile holds. */
  readonly held: number;
}

/** Runs an operation and tells how many points it really added or took. */
function countedChange(profile: ProfileData, change: (profile: ProfileData) => true) {
  // Sizes are compared because the change edits the profile in place and answers only true. Adding
  // five tokens of which three are held gives a gain of 2, "Unlocked 2"; taking three held ones
  // gives -3, "Removed 3". A gain of 0 still counts as success, so the profile is written.
  const before = collectGbxDiscoveryPgSharedDlmdTokens(profile).size;
  change(profile);
  const gain = collectGbxDiscoveryPgSharedDlmdTokens(profile).size - before;
  const news = `${gain > 0 ? 'Unlocked' : 'Removed'} ${Math.abs(gain)} discovery point(s).`;
  return { ok: true, message: gain ? news : 'Nothing had to change.' } as const;
}

/**
 * An empty list means there are no game data to name the points; failing here keeps the profile
 * unwritten.
 */
function unlock(tokens: readonly string[]): void {
  changeProfile(STATUS, (profile) =>
    tokens.length
      ? countedChange(profile, () => profileDataMergeRavorDlmdIntoPgShared(profile, tokens))
      : failed('Load the game data first: they name the discovery points.'),
  );
}

const remove = (change: (profile: ProfileData) => true) =>
  changeProfile(STATUS, (profile) => countedChange(profile, change));

function categoryRow(first: Category): Row<Category> {
  // The buttons read this variable when pressed, so show() can swap in a newer list without
  // rebuilding them.
  let { tokens } = first;
  const state = make('span', { class: 'help' });
  const buttons = [
    actionButton('Add', () => unlock(tokens)),
    actionButton('Remove', () =>
      remove((profile) => profileDataRemoveRavorDlmdFromPgShared(profile, tokens)),
    ),
  ];
  return {
    element: actionRow(make('span', { text: first.label }), state, ...buttons),
    show(category) {
      tokens = category.tokens;
      setLine(
        state,
        `${category.held} / ${tokens.length}`,
        category.held === tokens.length ? 'ok' : undefined,
      );
    },
  };
}

/**
 * Asked for at each press or drawing, so game data that arrive after wiring still count.
 */
const allTokens = () => gameManifests()?.RAVOR_ALL_DISCOVERY_DLMD ?? [];

/** The panel "Shared map discovery". */
export const discoveryPanel: ProfilePanel = {
  contentId: 'shared-discovery-inner',
  overlayId: 'sharedDiscoveryOverlay',
  wire() {
    onPress(byId('profile-discovery-unlock-btn'), () => unlock(allTokens()));
    onPress(byId('profile-discovery-clear-btn'), () => remove(profileDataClearAllPgSharedDiscoveryDlmd));
  },
  draw(profile) {
    const held = collectGbxDiscoveryPgSharedDlmdTokens(profile);
    // Counts only tokens that the group names. The total below also includes held tokens outside
    // every group, so it can exceed the sum of the categories.
    const categories = (gameManifests()?.RAVOR_DISCOVERY_DLMD_GROUPS ?? []).map((group) => ({
      ...group,
      held: group.tokens.filter((token) => held.has(token)).length,
    }));
    setText(byId('profile-shared-dlmd-count'), String(held.size));
    setText(byId('profile-shared-dlmd-ravor-count'), gameManifests() ? String(allTokens().length) : '—');
    showRows(byId('profile-discovery-categories'), categories, ({ key }) => key, categoryRow);
    byId('profile-discovery-none').hidden = categories.length > 0;
  },
};
