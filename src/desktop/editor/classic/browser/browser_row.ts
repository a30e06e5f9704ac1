/*
 * Builds the button that stands for one catalogue record in the part browser. browserRow puts
 * icon, name and rarity badge on top, lets detailLines add the facts beneath, and colours the
 * finished row by rarity. A click calls the given pick, so the row itself knows nothing of what
 * picking does.
 */
import { make } from '../../../../shared/dom/elements';
import type { ClassicPartRecord } from '../../host_catalogue/catalogue';
import { afterColon } from '../../host_catalogue/records';
import { type Fact, factsOf } from '../parts/part_facts';
import { colourByRarity, dataText, factLines, rarityBadge, skillIcon } from '../parts/record_view';

/** The row by which a record is picked. */
export function browserRow(record: ClassicPartRecord, pick: () => void): HTMLElement {
  const icon = skillIcon(record);
  const name = make(
    'div',
    { class: `part-option-name${icon ? ' part-option-skill-image' : ''}` },
    icon,
    dataText('b', record.name || 'Unknown Part'),
    rarityBadge(record),
  );
  const row = make('button', { type: 'button', class: 'part-option' }, name, ...detailLines(record));
  colourByRarity(row, record);
  row.addEventListener('click', pick);
  return row;
}

function detailLines(record: ClassicPartRecord): HTMLElement[] {
  // A record without skillIds gets an empty object, since Object.entries would throw on undefined.
  const { id, fullId, skillIds = {} } = record;
  const lines = (...facts: Fact[]) => factLines(facts, 'part-option-details');
  const small = (...facts: Fact[]) => factLines(facts, 'part-option-details small');
  // A key "a" with id 5 and branch "x" reads "a: 5 (x)"; a missing id or branch leaves its place
  // blank.
  const tiers = Object.entries(skillIds).map(
    ([key, tier]) => `${key}: ${tier?.id ?? ''} (${tier?.branch ?? ''})`,
  );
  return [
    ...lines(
      ['ID:', afterColon(id) ?? id],
      ...factsOf(record, 'typeId', 'partType', 'effects', 'stats', 'legendaryName', 'perkName'),
      ...factsOf(record, 'manufacturer', 'weaponType', 'category', 'context', 'rarity'),
    ),
    ...small(
      ['Full ID:', fullId !== id && fullId],
      ...factsOf(record, 'string', 'spawnCode', 'type', 'compNumericId', 'legendaryComp'),
    ),
    ...lines(...factsOf(record, 'skillName', 'treeName', 'description')),
    ...small(...factsOf(record, 'limiter', 'colors')),
    ...lines(['Skill IDs:', tiers.join(', ')]),
  ];
}
