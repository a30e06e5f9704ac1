/*
 * Builds the top of a passive's card from what is known about the passive and a title element made
 * by the caller. With a skill or an icon at hand, passiveHead sets the title into a row with them;
 * with neither, it hands over to one of two notes, a short one for the simple view and one with a
 * reason for the advanced view. The title is moved into the result and may gain a class, so each
 * call needs a title of its own.
 */
import { datum, make } from '../../../../shared/dom/elements';
import { richText } from '../stats/rich_text';
import type { PassiveInfo } from './passives';

/** Sets the title of a passive's card beside its skill's icon and text, or above a note that the data lack the skill. */
export function passiveHead(
  info: PassiveInfo,
  partKey: string,
  title: HTMLElement,
  isSimple: boolean,
): HTMLElement {
  const { skill, iconUrl } = info;
  // An icon alone is enough for the normal row, which then leaves the description out.
  if (!skill && !iconUrl) return isSimple ? missingSkill(info, title) : missingSkillInDetail(info, title);
  const description = make(
    'div',
    { class: `dep-item-skill-desc${isSimple ? ' dep-item-skill-desc--simple' : ''}`, 'data-i18n-skip': true },
    richText(skill?.description),
  );
  return make(
    'div',
    { class: `dep-item-skill-row${isSimple ? '' : ' dep-item-skill-row--start'}` },
    iconUrl && skillIcon(iconUrl, `dep-item-skill-icon dep-item-skill-icon--${isSimple ? 'sm' : 'lg'}`),
    make(
      'div',
      { class: 'dep-item-skill-meta' },
      title,
      !isSimple && datum(partKey, 'dep-item-skill-sub'),
      skill?.description && description,
    ),
  );
}

/** A skill's icon, which goes when it can't be loaded. Its name stands beside it, so it needs no text of its own. */
export function skillIcon(src: string, className = 'mi-skill-icon'): HTMLElement {
  const image = make('img', { class: className, loading: 'lazy', alt: '', src });
  image.addEventListener('error', () => image.remove());
  return image;
}

/**
 * For root 254 and number 12 with the labels 'Root:' and 'Sub:' this gives ' (Serial: 254:12) |
 * Root: 254 | Sub: 12', and without a root just ' | Sub: 12'.
 */
function numbersOf({ rootNumber, number }: PassiveInfo, rootLabel: string, partLabel: string): string {
  if (number === null) return '';
  const ofRoot = rootNumber === null ? '' : ` (Serial: ${rootNumber}:${number}) | ${rootLabel} ${rootNumber}`;
  return `${ofRoot} | ${partLabel} ${number}`;
}

function missingSkill(info: PassiveInfo, title: HTMLElement): HTMLElement {
  title.classList.add('dep-item-passive-warn-title');
  const meta = make(
    'div',
    { class: 'dep-item-passive-warn-meta' },
    '⚠ ',
    'Mapping Not Found',
    datum(numbersOf(info, 'Root:', 'Sub:')),
  );
  return make('div', { class: 'dep-item-passive-warn' }, title, meta);
}

function missingSkillInDetail(info: PassiveInfo, title: HTMLElement): HTMLElement {
  // Without a number there is nothing to look the passive up by, so the title stays bare. The
  // simple view shows its warning even then.
  if (info.number === null) return title;
  title.classList.add('dep-item-skill-debug-title');
  const reason =
    info.rootNumber === null ? 'Could not determine root serial' : 'Skill not found in skillMapping';
  const meta = make(
    'div',
    { class: 'dep-item-skill-debug-meta' },
    '⚠ ',
    reason,
    datum(numbersOf(info, 'Root Serial:', 'Sub Serial:')),
  );
  return make('div', { class: 'dep-item-skill-debug' }, title, meta);
}
