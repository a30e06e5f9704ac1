import { byId } from '../../../shared/dom/elements';
import { fillSelect } from '../../../shared/dom/select';
import { readStoredText, writeStoredText } from '../../../shared/platform/storage';
import { showParticles, wireParticleRest } from './particles';
import { THEMES, type Theme, themeOf } from './theme_table';

const CHOICE_KEY = 'selectedTheme';

const selector = () => byId<HTMLSelectElement>('themeSelector');
const unlockKey = ({ id }: Theme) => `${id}-unlocked`;
const isShown = ({ id }: Theme) => document.body.classList.contains(id);

/** Applies the theme of the last visit and binds the choice. */
export function wireThemes(): void {
  changeTheme(themeOf(readStoredText(CHOICE_KEY)));
  selector().addEventListener('change', () => changeTheme(themeOf(selector().value)));
  wireParticleRest();
}

/** Shows a theme and remembers it. */
export function changeTheme(theme: Theme): void {
  for (const other of THEMES) document.body.classList.toggle(other.id, other === theme);
  offerThemes();
  showParticles(theme.particles.split(' ').filter(Boolean));
  writeStoredText(CHOICE_KEY, theme.id);
}

/** A theme that is in use stays in the list until it is left, even when it was locked again. */
function offerThemes(): void {
  const offered = THEMES.filter((theme) => !theme.hidden || isUnlocked(theme) || isShown(theme));
  const choices = offered.map(({ id, label, hidden = false }) => ({
    value: id,
    label,
    data: hidden,
    ui: !hidden,
  }));
  fillSelect(selector(), choices, THEMES.find(isShown)?.id);
}

/** Whether the user has found this hidden theme. */
export const isUnlocked = (theme: Theme) => readStoredText(unlockKey(theme)) === 'true';

/** Offers a hidden theme from now on, and shows it. */
export function unlockTheme(theme: Theme): void {
  writeStoredText(unlockKey(theme), 'true');
  changeTheme(theme);
}

/** Hides all hidden themes again. */
export function lockThemes(): void {
  for (const theme of THEMES) writeStoredText(unlockKey(theme), null);
  offerThemes();
}
