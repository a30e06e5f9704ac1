/*
 * Lists the unlocked ids of a profile in two panels and appends missing ones. Both panels share
 * the same drawing, picker and writing code, and differ only in the UnlockKind that they pass to
 * it. Drawing fills the picker with offered ids that the profile still lacks; a press finds the
 * chosen one among the offers again and gives it to unlock. That looks the unlockables up in the
 * profile at that moment and refuses when there are none. The offers come from the loaded game
 * data, so without it there is nothing to pick.
 */
import { byId, fieldText, make } from '../../../../shared/dom/elements';
import { onPress } from '../../../../shared/dom/press';
import { fillSelect } from '../../../../shared/dom/select';
import { setText } from '../../../../shared/dom/status_text';
import { gameManifests } from '../../gamedata/game_data';
import { nameOf, type Row, showRows } from '../controls';
import { failed, type ProfileData } from '../profile_data';
import { changeProfile, type ProfilePanel, redrawProfilePanels } from '../profile_panels';
import {
  addUnlocks,
  bucketsOf,
  findUnlockables,
  isAccountChallengeUnlockSectionKey,
  isOfFamily,
  sectionsOf,
  stillLocked,
  type Unlock,
  type UnlockSection,
} from './unlockables';

const NO_UNLOCKABLES =
  'This profile shows no list of unlockables, so nothing is written. Use the YAML box above.';
const FAMILY_FILTER = 'challenge-unlock-family-filter';

/** One of the two panels that list unlocked ids and offer the missing ones. */
interface UnlockKind {
  /** What the ids of its picker (`…-select`), button and list begin with. */
  readonly name: string;
  readonly statusId: string;
  /**
   * A method and not a list, because the game data and the family filter can change between two
   * draws or presses.
   */
  offered(): Unlock[];
  shows(sectionKey: string): boolean;
}

const COSMETICS: UnlockKind = {
  name: 'cosmetic',
  statusId: 'cosmetics-items-status',
  offered: () => (gameManifests()?.RAVOR_ALL_COSMETICS ?? []).map((id) => ({ id })),
  // Whatever is not a challenge section lands here, so a section with an unfamiliar name is still
  // shown.
  shows: (key) => !isAccountChallengeUnlockSectionKey(key),
};

const CHALLENGE_UNLOCKS: UnlockKind = {
  name: 'shared-progress',
  statusId: 'shared-progress-items-status',
  offered: () =>
    challengeUnlocks().filter(({ sectionKey }) => isOfFamily(sectionKey, fieldText(FAMILY_FILTER))),
  shows: (key) => isAccountChallengeUnlockSectionKey(key) && isOfFamily(key, fieldText(FAMILY_FILTER)),
};

/**
 * Each unlock names its section, which lets addUnlocks make a missing one. Without a catalogue the
 * section is the part before the dot in lower case: "Echo_Challenges.Grab" goes to
 * "echo_challenges".
 */
function challengeUnlocks(): Required<Unlock>[] {
  const { RAVOR_ALL_CHALLENGE_UNLOCKABLES: catalogue = [], RAVOR_ALL_SHARED_PROGRESS: ids = [] } =
    gameManifests() ?? {};
  if (catalogue.length)
    return catalogue.map(({ normalized, sectionKey }) => ({ id: normalized, sectionKey }));
  return ids.map((id) => ({ id, sectionKey: id.split('.')[0]!.toLowerCase() }));
}

/**
 * Both refusals come before anything is written. With three missing ids of which two find a
 * section, the message reads "Unlocked 2." and names 1 as skipped; that still counts as success.
 * Only when all missing ids are skipped does it fail.
 */
function unlock(statusId: string, unlocks: readonly Unlock[], whenNone: string): void {
  changeProfile(statusId, (profile) => {
    const unlockables = findUnlockables(profile);
    if (!unlockables) return failed(NO_UNLOCKABLES);
    if (!unlocks.length) return failed(whenNone);
    const { added, skipped } = addUnlocks(unlockables, unlocks);
    const rest = skipped ? ` Skipped ${skipped}: this profile does not show which section holds them.` : '';
    if (added) return { ok: true, message: `Unlocked ${added}.${rest}` };
    return skipped ? failed(`Nothing was unlocked.${rest}`) : { ok: true, message: 'Already unlocked.' };
  });
}

function sectionRow(first: UnlockSection): Row<UnlockSection> {
  const count = make('span', { class: 'muted help' });
  const lists = make('div', {
    class: 'profile-unlocks',
    tabindex: '0',
    role: 'group',
    'aria-label': first.key,
    'data-i18n-skip': true,
  });
  const list = (ids: readonly string[]) =>
    make('ul', { class: 'help' }, ...ids.map((text) => make('li', { text })));
  // Undefined at first, so that the first call of show also fills in a section without entries,
  // whose joined text would otherwise seem already shown.
  let shown: string | undefined;
  return {
    element: make('details', {}, make('summary', {}, nameOf(first.key), ' ', count), lists),
    show(section) {
      // Unchanged entries keep their elements, so a redraw after an edit elsewhere does not
      // rebuild long lists.
      if (shown === section.entries.join()) return;
      shown = section.entries.join();
      setText(count, `(${section.entries.length})`);
      lists.replaceChildren(
        ...bucketsOf(section).flatMap(({ label, ids }) => [
          ...(label ? [make('strong', { text: label, 'data-i18n-ui': true })] : []),
          list(ids),
        ]),
      );
    },
  };
}

function draw({ name, offered, shows }: UnlockKind, profile: Readonly<ProfileData>): void {
  const unlockables = findUnlockables(profile);
  setText(byId(`${name}-none`), NO_UNLOCKABLES);
  byId(`${name}-none`).hidden = Boolean(unlockables);
  byId(`${name}-picker`).hidden = !unlockables;
  const sections = sectionsOf(unlockables ?? {}).filter(({ key }) => shows(key));
  showRows(byId(`${name}-sections`), sections, ({ key }) => key, sectionRow);
  const locked = stillLocked(unlockables ?? {}, offered());
  // Missing game data is asked about first: it also leaves nothing locked, and would otherwise
  // read as if everything were unlocked.
  const label = !gameManifests()
    ? 'Load the game data first'
    : locked.length
      ? 'Choose one…'
      : 'Nothing left to unlock';
  fillSelect(byId<HTMLSelectElement>(`${name}-select`), [
    { value: '', label, ui: true },
    ...locked.map(({ id }) => ({ value: id, label: id, data: true })),
  ]);
}

function wirePicker({ name, statusId, offered }: UnlockKind): void {
  onPress(byId(`${name}-add-btn`), () => {
    // Matching against the offers brings a challenge's section key along, which the select's value
    // alone lacks. No match gives an empty list, and unlock answers that with the message passed
    // here.
    const picked = offered().filter(({ id }) => id === fieldText(`${name}-select`));
    unlock(statusId, picked, 'Choose what to unlock first.');
  });
}

/** The panel "Cosmetics", and the preset above the panels. */
export const cosmeticsPanel: ProfilePanel = {
  contentId: 'cosmetics-items-content',
  overlayId: 'cosmeticsOverlay',
  wire() {
    wirePicker(COSMETICS);
    // Passes every cosmetic, owned ones too, since addUnlocks leaves out what the profile already
    // has.
    onPress(byId('unlock-all-cosmetics-btn'), () =>
      unlock(
        'profile-preset-status',
        COSMETICS.offered(),
        'Load the game data first: they name the cosmetics.',
      ),
    );
  },
  draw: (profile) => draw(COSMETICS, profile),
};

/** The panel "Shared progression": what challenges unlock for the account. */
export const challengeUnlocksPanel: ProfilePanel = {
  contentId: 'shared-progress-items-content',
  overlayId: 'sharedProgressOverlay',
  wire() {
    wirePicker(CHALLENGE_UNLOCKS);
    // The filter alters what is listed and offered but not the profile, so a redraw is enough.
    byId(FAMILY_FILTER).addEventListener('change', redrawProfilePanels);
  },
  draw: (profile) => draw(CHALLENGE_UNLOCKS, profile),
};
