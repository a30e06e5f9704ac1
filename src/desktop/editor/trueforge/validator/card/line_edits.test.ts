/*
 * Runs the two line edits on sample data and compares the resulting text character by character.
 * Each case validates a line first, because the edits work from the validator's details, and where
 * a part was added the new line is validated again to see whether it became modded.
 */
import { expect, test } from 'vitest';
import { gameDataOf, SAMPLE, sampleData } from '../../rules/fixture';
import { validateSerialCore } from '../validate_serial';
import { lineWithoutPart, lineWithPart } from './line_edits';

/**
 * Part details are asked for because the removal cases look up their part in validatedParts.
 */
const detailsOf = (line: string, data = sampleData) =>
  validateSerialCore(data, line, { includePartDetails: true }).details!;

/** Flags, two seeds and a skin, which no edit may touch. */
const item = (parts: string, type = 9) =>
  `${type}, 0, 1, 50| 9, 1| 10, 1| 2, 7, 8|| ${parts}| "c", "Mat_Snow"|`;

// In the third case the barrel belongs between two members of one bracketed group, so `{9:[5 13]}`
// is split into `{9:[5]}` and `{9:[13]}` around `{7}`.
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

// The number is the part's place counted from 1, with group members counted singly: place 2 in
// `{2} {9:[5 13]}` is the 5. In the first case `{99}` occurs twice and only the one at place 4 may
// go.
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

test.each([
  ['tor_sg', 'TOR', 'body_ele', 'part_fire part_cryo', false],
  ['dad_sg', 'Daedalus', 'body_ele', 'part_fire part_cryo', false],
  ['tor_sg', 'TOR', 'firmware', 'part_firmware_airstrike part_firmware_gadget_ahoy', true],
  ['dad_sg', 'Daedalus', 'firmware', 'part_firmware_airstrike part_firmware_gadget_ahoy', true],
])(
  "%s by %s is offered the generic weapon's %s, and told what becomes of it",
  (key, maker, slot, keys, isModded) => {
    // Copies a sample weapon under another key, number and maker, so the cases differ only in what
    // is drawn from the generic parts.
    const data = gameDataOf({ ...SAMPLE, [key]: { ...SAMPLE.jak_sg!, number: 10, maker } });
    const plain = detailsOf(item('{2} {5} {7} {13}', 10), data);
    const { candidates, makesModded } = plain.extraOptionalSlots.find(({ slotName }) => slotName === slot)!;
    expect(candidates.map(({ partKey }) => partKey).join(' ')).toBe(keys);
    const filled = detailsOf(lineWithPart(data, plain, candidates[0]!.entry), data);
    expect([plain.isModded, makesModded, filled.isModded]).toEqual([false, isModded, isModded]);
  },
);
