import { expect, test } from 'vitest';
import { findOtherItems } from './other_items';
import { readSaveOutline } from './outline';

const SAVE = `state:
  inventory:
    items:
      backpack:
        slot_0:
          serial: '@UgCard'
        slot_1: {serial: '@UgOneLine', flags: 1}
      unknown_items:
        slot_0:
          serial: '@UgUnknown'
  pending_rewards:
  - serial: '@UgReward'
  stash:
  # - '@UgComment'
  - '@Ug#bank/1'
  - serial: "@Ugvault" # was @UgNote
gift: '@UgLoose'`;

test('items without a card are found under their keys, but no rewards and nothing in comments', () => {
  expect(findOtherItems(SAVE, readSaveOutline(SAVE).items)).toEqual([
    { location: 'Backpack', serial: '@UgOneLine' },
    { location: 'Bank', serial: '@Ug#bank/1' },
    { location: 'Bank', serial: '@Ugvault' },
    { location: 'Unknown', serial: '@UgLoose' },
  ]);
});
