import { type Catalog, callHost } from '../../../bridges/desktop_contract';
import { addressOf } from '../../../shared/addresses';
import { byId } from '../../../shared/dom/elements';
import { prepareInTurns } from '../../../shared/game/catalogue_search';
import { inTurns } from '../../../shared/turns';
import { clearCatalog } from '../../cards/card_pictures';
import { state } from '../../state';
import { showNoCards } from './catalogue_cards';
import { clearBl4Detail } from './catalogue_detail';
import { populateBl4Filters } from './catalogue_filters';
import { renderBl4Codes } from './catalogue_list';
import { countsOf } from './catalogue_model';
import { readCatalogRows } from './catalogue_reader';
import { activeBl4Entry, setRows } from './catalogue_rows';
import { setBl4Status } from './catalogue_status';

let bl4CatalogLoadPromise: Promise<boolean> | undefined;
/** Whether the catalogue was asked for, whatever came of it. */
let wanted = false;

/** Loads the catalogue once. Answers false when it is worth another try. */
export async function loadBl4Catalog(): Promise<boolean> {
  wanted = true;
  if (state.bl4CatalogLoaded) return true;
  bl4CatalogLoadPromise ??= load().finally(() => {
    bl4CatalogLoadPromise = undefined;
  });
  return bl4CatalogLoadPromise;
}

/**
 * Loads the catalogue anew after its files were refreshed, and answers false when that failed. One that nobody has
 * opened yet stays unread.
 */
export const reloadBl4Catalog = async () => !wanted || load();

async function load(): Promise<boolean> {
  setBl4Status('Loading BL4 Codes catalog from local resources and cached RYX data...');
  const reply = await callHost('loadBl4Catalog');
  if (!reply.ok || !Array.isArray(reply.entries)) {
    renderBl4Codes();
    const isMissing = !reply.ok && reply.failure === 'missing';
    const problem = isMissing ? 'The BL4 catalog is not available in this app build.' : reply.message;
    setBl4Status(problem || 'BL4 Codes catalog could not be loaded.', 'bad');
    return isMissing;
  }
  const { merged, lootlemon, custom, ryx, duplicatesCollapsed } = countsOf(reply);
  await acceptBl4CatalogResult(
    reply,
    `Loaded ${merged} unique local BL4 code(s): ${lootlemon} Lootlemon, ${custom} Custom Static, ${ryx} RYX; ${duplicatesCollapsed} exact duplicate serial(s) collapsed.`,
  );
  state.bl4CatalogLoaded = true;
  byId<HTMLButtonElement>('bl4ReloadBtn').disabled = true;
  return true;
}

/** Has the host fetch the outside catalogue anew. A failure keeps the rows that stand. */
export async function refreshBl4RyxCatalog(): Promise<void> {
  setBl4Status(`Refreshing RYX from ${addressOf('catalogueHost')} and updating the local cache...`);
  const reply = await callHost('refreshRyxCatalog');
  if (!reply.ok) {
    const problems = {
      missing: 'RYX refresh is not available in this app build.',
      refused: reply.message || 'RYX refresh failed.',
      unsent: `RYX refresh failed: ${reply.message}`,
      unanswered: `RYX refresh failed: ${reply.message}`,
    };
    return setBl4Status(problems[reply.failure], 'bad');
  }
  if (!Array.isArray(reply.entries)) return setBl4Status('RYX refresh failed.', 'bad');
  // Codes that had no picture may have one now.
  clearCatalog();
  const { merged, ryx, duplicatesCollapsed } = countsOf(reply);
  await acceptBl4CatalogResult(
    reply,
    `Refreshed ${reply.refreshed || ryx} RYX code(s). Loaded ${merged} unique BL4 code(s); ${duplicatesCollapsed} exact duplicate serial(s) collapsed.`,
  );
}

/** Of two results, the one that came last stays. */
let accepted = 0;

async function acceptBl4CatalogResult(result: Catalog, counted: string): Promise<void> {
  const number = ++accepted;
  const rows = await inTurns(readCatalogRows(result.entries));
  await prepareInTurns(rows);
  if (number !== accepted) return;
  const serial = activeBl4Entry()?.serial;
  setRows(rows);
  state.bl4SelectedIds.clear();
  if (!serial || activeBl4Entry()?.serial !== serial) clearBl4Detail();
  showNoCards('');
  populateBl4Filters(result.filters);
  renderBl4Codes({ resetPage: true });
  const warnings = Array.isArray(result.warnings) ? result.warnings : [];
  setBl4Status([counted, ...warnings].join(' '), warnings.length ? 'warning' : 'ok');
}
