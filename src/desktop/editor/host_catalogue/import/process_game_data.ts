import { make, maybeById } from '../../../../shared/dom/elements';
import { publish } from '../../../../shared/publish';
import { classicCatalogue, fillClassicCatalogue } from '../catalogue';
import { buildCatalogue, isFlattened } from './build_catalogue';
import type { Supplements } from './supplements';

/** A host hands over the export and the supplements under their names on the window. */
const host = () => window as Supplements & { gameData?: unknown };

/**
 * Makes the page's catalogue from an export.
 * Throws when the export is missing or unreadable; the catalogue then stays as it was.
 */
export function processGameData(data: unknown = classicCatalogue.gameData ?? host().gameData): void {
  try {
    fillClassicCatalogue(buildCatalogue(data, host()));
  } catch (error) {
    console.error('processGameData error:', error);
    if (error instanceof Error) console.error('Error stack:', error.stack);
    throw error;
  }
  const { gameData } = classicCatalogue;
  if (gameData && isFlattened(gameData)) publish({ classModSkills: gameData.class_mod_skills || null });
  const text = '✅ Data loaded successfully! You can now use the editor below.';
  maybeById('dataHelpText')?.replaceChildren(make('small', { class: 'ok', text }));
}
