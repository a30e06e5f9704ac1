/** The summary of the item in the Modded builder: what it is, and which token each of its lines writes. */
import { originalText } from '../../../../../i18n/page_translator';
import { all, byId, datum, make } from '../../../../../shared/dom/elements';
import { latestNumberIn } from '../../../../../shared/dom/number_fields';
import { groupBy } from '../../../../../shared/group_by';
import { gameData, onGameData } from '../../../gamedata/game_data';
import { applicationMode, onApplicationMode } from '../../../gamedata/load/modes';
import type { GameDataRecord, RootDefinition } from '../../../gamedata/record';
import { builtText, moddedBuilder } from '../../instances';
import { getDisplayNameForPartOrFallback } from '../../names/part_names';
import { rootNameOf } from '../../names/root_names';
import { getMiPartTypeDisplayLabel } from '../../names/slot_titles';
import { onOutputChanged } from '../../output/final_output';
import { resolvePartEntryForSerialOutput } from '../../text/part_tokens';
import { onValidated } from '../../validator/hand_off';
import { candidateOf } from '../catalogue/candidate';
import { supplementalPart } from '../catalogue/supplemental';
import { linesOf } from '../editing';
import { inCardOrder, slotOf } from '../line_edits';
import { formatModdedBreakdownTokensForLine, type MiPartLine } from '../part_lines';
import { parseMiMissingPartRef, plainKeyOf } from '../part_refs';
import { chosenRoot, makerSelect, typeSelect } from '../simple/simple_builder';

const NARROW_SCREEN = '(max-width: 767px)';

const emptyState = (text: string) => make('p', { class: 'mi-breakdown-empty', text, 'data-i18n-ui': true });

function header(): HTMLElement {
  const type = typeSelect().selectedOptions[0];
  const facts = [
    ['Manufacturer:', datum(makerSelect().value || '—')],
    ['Type:', make('span', { text: type?.value ? originalText(type) : '—' })],
    ['Level:', datum(latestNumberIn(byId('mi_outputLevel')))],
    ['Seed:', datum(latestNumberIn(byId('mi_outputSeed')))],
  ] as const;
  const lines = facts.map(([label, value]) => make('div', {}, make('span', { text: label }), ' ', value));
  return make('div', { class: 'mi-breakdown-meta' }, ...lines);
}

function labelOf(data: GameDataRecord, root: RootDefinition, partKey: string): string {
  const unknown = parseMiMissingPartRef(partKey)?.rawToken;
  const entry = unknown ? null : resolvePartEntryForSerialOutput(data, root, partKey);
  if (unknown) return supplementalPart(data, unknown)?.name ?? unknown;
  if (!entry) return plainKeyOf(partKey);
  const { name } = candidateOf(data, entry);
  return (name === entry.key && getDisplayNameForPartOrFallback(entry, data.invNamePartDisplayNames)) || name;
}

function row(data: GameDataRecord, root: RootDefinition, line: MiPartLine): HTMLElement {
  return make(
    'div',
    { class: 'breakdown-part-row' },
    datum(
      `✓ ${labelOf(data, root, line.partKey)}${line.qty > 1 ? ` ×${line.qty}` : ''}`,
      'breakdown-part-label',
    ),
    datum(formatModdedBreakdownTokensForLine(data, root, line), 'breakdown-part-token'),
  );
}

function summary(): HTMLElement[] {
  const [data, root] = [gameData(), chosenRoot()];
  if (!data || !root) return [header(), emptyState('Select type and manufacturer to begin.')];
  const bySlot = groupBy(linesOf(root.key), slotOf);
  if (applicationMode() === 'simple') bySlot.delete('endgame');
  const groups = inCardOrder(data, root, bySlot.keys()).map((slot) =>
    make(
      'div',
      { class: 'breakdown-group' },
      make('p', { class: 'breakdown-group-title' }, ...getMiPartTypeDisplayLabel(slot)),
      ...bySlot.get(slot)!.map((line) => row(data, root, line)),
    ),
  );
  const name = datum(rootNameOf(root), 'mi-breakdown-item-name');
  return [name, header(), ...(groups.length ? groups : [emptyState('No parts selected yet.')])];
}

/** Shows the item as it is now. */
export function updateMiItemPartsBreakdown(): void {
  const line = builtText(moddedBuilder);
  const preview = line.includes('|') ? line : '';
  byId('mi_itemPartsBreakdownContent').replaceChildren(...summary());
  byId('mi_itemPartsBreakdownSerialWrap').hidden = !preview;
  byId('mi_itemPartsBreakdownSerialPreview').textContent = preview;
}

/** A copy of the parser's findings, only to be read: the controls of the original would do nothing here. */
function copyDecodeDetails(): void {
  if (!byId<HTMLDetailsElement>('mi_itemPartsBreakdownDetails').open) return;
  const result = byId('mi_serialValidationResult');
  const copy = make('div', {}, ...[...result.childNodes].map((node) => node.cloneNode(true)));
  for (const control of all('button, input, select, textarea', copy)) control.remove();
  for (const element of all('[id]', copy)) element.removeAttribute('id');
  byId('mi_itemPartsBreakdownAdvanced').replaceChildren(
    !result.hidden && copy.textContent.trim()
      ? copy
      : emptyState('Parse a serial or build parts to see decode details.'),
  );
}

/** Lets the summary follow the item. On narrow screens it starts closed. */
export function wireBreakdown(): void {
  const narrow = matchMedia(NARROW_SCREEN);
  const fitScreen = () => {
    byId<HTMLDetailsElement>('mi_itemPartsBreakdownCollapse').open = !narrow.matches;
  };
  fitScreen();
  narrow.addEventListener('change', fitScreen);
  updateMiItemPartsBreakdown();
  onOutputChanged((instance) => instance === moddedBuilder && updateMiItemPartsBreakdown());
  onApplicationMode(updateMiItemPartsBreakdown);
  onGameData(updateMiItemPartsBreakdown);
  onValidated(copyDecodeDetails);
  byId('mi_itemPartsBreakdownDetails').addEventListener('toggle', copyDecodeDetails);
}
