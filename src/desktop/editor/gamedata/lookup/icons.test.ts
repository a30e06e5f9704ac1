/*
 * Checks how skill names and asset paths become picture addresses, for served folders and for
 * folders on disk.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { assetPathToUiresourcesUrl, getSkillImageUrl } from './icons';

afterEach(() => vi.unstubAllGlobals());

// Vex adds the number 1, while Loveless has none and gets no suffix; the double blank becomes one
// underscore.
it.each([
  ['Hot Streak (Vex)', 'Vex', '/skill_imagesT/hot_streak_1.png'],
  ["Don't  Blink!", 'Loveless', '/skill_imagesT/dont_blink!.png'],
  ['', 'Vex', undefined],
])('the skill %s of %s has the picture %s', (skill, character, url) => {
  expect(getSkillImageUrl(skill, character)).toBe(url);
});

// Only a name repeated in full is shortened, so "big_foo.foo" stays whole.
it.each([
  ["Asset'/Game/uiresources/skill_icons/augments/foo.foo'", 'skill_icons/augments/foo.png'],
  ['/Game/UIResources/_shared/big_foo.foo', '_shared/big_foo.foo.png'],
  ['/Game/textures/foo.foo', undefined],
])('the asset %s is the icon %s', (asset, icon) => {
  expect(assetPathToUiresourcesUrl(asset)).toBe(icon && `/uiresources/${icon}`);
});

it('icons on the host’s disk are found in its folders', () => {
  vi.stubGlobal('ELECTRON_UIRESOURCES_BASE', 'file:///app/uiresources');
  expect(assetPathToUiresourcesUrl('uiresources/skill_icons/augments/foo.foo')).toBe(
    'file:///app/uiresources/skill_icons/Augments/foo.png',
  );
});
