import { expect, test } from 'vitest';
import { gameDataOf, SAMPLE, sampleData } from '../../rules/fixture';
import { validateSerialCore } from '../validate_serial';
import { lineWithoutPart, lineWithPart } from './line_edits';

const detailsOf = (line: string, data = sampleData) =>
  validateSerialCore(data, line, { includePartDetails: true }).details!;

/** Flags, two seeds and a skin, which no edit may touch. */
const item = (parts: string, type = 9) =>
  `${type}, 0, 1, 50| 9, 1| 10, 1| 2, 7, 8|| ${parts}| "c", "Mat_Snow"|`;

test.each([
  ['{2} {7} {13} {1:3}', 'part_body', '{2} {5} {7} {13} {1:3}'],
  ['{2} {5} {7} {13}', 'part_fire', '{2} {5} {7} {13} {1:3}'],
  ['{2} {9:[5 13]} {1:3}', 'part_barrel_01', '{2} {9:[5]} {7} {9:[13]} {1:3}'],
])('%s takes %s in its place, and is then sound', (parts, key, filled) => {
  const details = detailsOf(item(parts));
  const offered = details.missingRequiredSlots.flatMap(({ candidates }) => candidates);
  const line = lineWithPart(sampleData, details, offered.find(({ partKey }) => partKey === key)!.entry);
  expect(line).toBe(item(filled));
  expect(detailsOf(line).isModded).toBe(false);
});

test.each([
  ['{2} {99} {5} {99}', 4, '{2} {99} {5}'],
  ['{2} {9:[5 13]}', 2, '{2} {9:[13]}'],
  ['{2} {5}', 1, '{5}'],
])('%s loses its part %i and nothing else', (parts, index, left) => {
  const details = detailsOf(item(parts));
  expect(lineWithoutPart(details, details.validatedParts!.find((part) => part.index === index)!)).toBe(
    item(left),
  );
});

test("a Torgue weapon is offered the generic weapon's elements, and is sound with or without one", () => {
  const data = gameDataOf({ ...SAMPLE, tor_sg: { ...SAMPLE.jak_sg!, number: 10, maker: 'TOR' } });
  const plain = detailsOf(item('{2} {5} {7} {13}', 10), data);
  const elements = plain.extraOptionalSlots.find(({ slotName }) => slotName === 'body_ele')!.candidates;
  expect(elements.map(({ partKey }) => partKey)).toEqual(['part_fire', 'part_cryo']);
  const burning = detailsOf(lineWithPart(data, plain, elements[0]!.entry), data);
  expect([plain.isModded, burning.isModded]).toEqual([false, false]);
});
