/*
 * Runs sequences of game readings through the pure functions that follow a chosen player, and
 * compares where each sequence ends. Parties are written as short texts such as `0|Amy 1|Ben`,
 * seat before name, which `party` turns into players. Each step takes the state that the last one
 * returned, so the order of readings in a table row is part of the case. The second group starts
 * from states built once from one another, which can be shared because no step changes its
 * argument. The last test checks separately when a reading counts as stale.
 */
import { describe, expect, it } from 'vitest';
import { choosePlayer, followNamed, followPlayer, NOBODY, NOBODY_NAMED, namePlayer } from './chosen_player';
import { watchFreshness } from './game/reading_age';

/**
 * An empty text gives an empty party, as for a game that is off: without the filter, its one empty
 * part would become a nameless player with index 0.
 */
const party = (text: string) =>
  text
    .split(' ')
    .filter(Boolean)
    .map((value) => {
      const [index, name] = value.split('|');
      return { index: Number(index), name };
    });

const FULL = '0|Amy 1|Ben 2|Cat';

describe('a chosen player', () => {
  it.each<[what: string, chosen: string, parties: string[], reached: string[]]>([
    ['is followed to another seat', '2|Cat', ['0|Amy 1|Cat'], ['1|Cat']],
    ['is nobody else while he is away', '1|Ben', ['0|Amy 1|Cat', FULL], ['', '1|Ben']],
    ['gets another seat when he is back', '1|Ben', ['0|Amy 1|Cat', '0|Amy 1|Cat 2|Ben'], ['', '2|Ben']],
    ['outlasts a game that is off', '1|Ben', ['', '0|Amy', FULL], ['', '', '1|Ben']],
    ['may have a bar in his name', '1|B|n', ['0|Amy'], ['']],
    ['may be nobody', '', ['', FULL], ['', '']],
  ])('%s', (_, value, parties, reached) => {
    // Chosen once from the full party and then carried along, so a later reading meets the party
    // and the `away` mark that earlier ones left.
    let chosen = choosePlayer(value, party(FULL));
    const values = parties.map((now) => {
      chosen = followPlayer(chosen, party(now));
      return chosen.away ? '' : chosen.value;
    });
    expect(values).toEqual(reached);
  });

  it('is told from a namesake by the seat, but not once one of them has left', () => {
    const [both, one] = [party('0|Amy 1|Sam 2|Sam'), party('0|Amy 1|Sam')];
    const chosen = choosePlayer('2|Sam', both);
    expect(followPlayer(chosen, both)).toEqual(chosen);
    // The choice keeps the party with both Sams while he is away. So even with a single Sam left
    // in seat 1, nothing tells which of the two he is, and he stays away.
    const left = followPlayer(chosen, one);
    expect([left, followPlayer(left, one), followPlayer(left, both)].map(({ away }) => away)).toEqual([
      true,
      true,
      true,
    ]);
  });
});

/** A reading of the game: who plays, and whom it selects; an unknown selection is a question mark. */
type Seen = readonly [players: string, selected: string, commandsWaiting?: number];

describe('the named player', () => {
  /** Amy is selected in the game when Ben is picked here. */
  const before = followNamed(NOBODY_NAMED, party(FULL), '0|Amy');
  // The pick is awaited, while Amy stays the expected selection from the reading before.
  const picked = namePlayer(before, choosePlayer('1|Ben', party(FULL)));
  // The game now selects Ben himself, so the pick is made and he alone is expected from here on.
  const confirmed = followNamed(picked, party(FULL), '1|Ben');
  const refused = { ...picked, pick: 'refused' } as const;
  // The empty party marks a choice kept from an earlier visit. It lets the first selection of the
  // game replace him, where a player seen on this page would stay.
  const lastVisit = { ...NOBODY_NAMED, chosen: { value: '1|Ben', party: [], away: true } };

  // Two unexpected readings in a row are needed for a change: from Ben, Cat and Cat lead to Cat,
  // but Cat and Amy do not lead to Amy. A reading with waiting commands also forgets the likely
  // player, so Cat before and Cat after the wait do not count as two in a row.
  it.each<[what: string, start: typeof before, readings: Seen[], named: string, pick?: string]>([
    ['at first is whom the game selects', NOBODY_NAMED, [[FULL, '2|Cat']], '2|Cat'],
    ['is not the one of the last visit, but whom the game selects', lastVisit, [[FULL, '0|Amy']], '0|Amy'],
    ['is the one of the last visit while the game selects nobody', lastVisit, [[FULL, '']], '1|Ben'],
    [
      'stays while the game has not made the pick',
      picked,
      [
        [FULL, '0|Amy'],
        [FULL, '0|Amy'],
      ],
      '1|Ben',
      'awaited',
    ],
    [
      'stays when the game has refused him',
      refused,
      [
        [FULL, '0|Amy'],
        [FULL, '0|Amy'],
      ],
      '1|Ben',
      'refused',
    ],
    ['counts as soon as the game has made the pick', refused, [[FULL, '1|Ben']], '1|Ben'],
    [
      'is whom somebody has picked elsewhere',
      confirmed,
      [
        [FULL, '2|Cat'],
        [FULL, '2|Cat'],
      ],
      '2|Cat',
    ],
    [
      'stays while another page serves the whole party',
      confirmed,
      [
        [FULL, '0|Amy'],
        [FULL, '1|Ben'],
        [FULL, '2|Cat'],
        [FULL, '0|Amy'],
      ],
      '1|Ben',
    ],
    [
      'stays while another page waits for a paused game with each player',
      confirmed,
      [
        [FULL, '2|Cat'],
        [FULL, '2|Cat', 1],
        [FULL, '2|Cat', 1],
        [FULL, '2|Cat'],
        [FULL, '1|Ben'],
      ],
      '1|Ben',
    ],
    [
      'stays through readings that can’t tell',
      confirmed,
      [
        [FULL, '?'],
        [FULL, '?'],
      ],
      '1|Ben',
    ],
    [
      'is not whom the game selects in his place',
      confirmed,
      [
        ['0|Amy 1|Cat', '0|Amy'],
        ['0|Amy 1|Cat', '0|Amy'],
      ],
      '(1|Ben)',
    ],
    [
      'is not whom it selects after it had selected nobody',
      confirmed,
      [
        ['0|Amy', ''],
        ['0|Amy', '0|Amy'],
        ['0|Amy', '0|Amy'],
      ],
      '(1|Ben)',
    ],
    [
      'is the same after a restart of the game, which selects the host',
      confirmed,
      [
        ['', ''],
        [FULL, '0|Amy'],
        [FULL, '0|Amy'],
      ],
      '1|Ben',
    ],
    [
      'may be picked elsewhere after a restart',
      confirmed,
      [
        ['', ''],
        [FULL, '0|Amy'],
        [FULL, '2|Cat'],
        [FULL, '2|Cat'],
      ],
      '2|Cat',
    ],
  ])('%s', (_, start, readings, named, pick = 'made') => {
    const end = readings.reduce(
      (now, [players, selected, waiting]) =>
        followNamed(now, party(players), selected === '?' ? undefined : selected, waiting),
      start,
    );
    const { value, away } = end.chosen;
    // Parentheses mark a player who is away but still chosen.
    expect([away ? `(${value})` : value, end.pick]).toEqual([named, pick]);
  });

  it('stays nobody when the user has chosen so', () => {
    const nobody = namePlayer(confirmed, NOBODY);
    // Ben is still expected from before, so his selection is no new pick.
    expect(followNamed(nobody, party(FULL), '1|Ben').chosen).toBe(NOBODY);
  });
});

it('measures the age of a reading on the own clock', () => {
  const isFresh = watchFreshness();
  // The game's clock is an hour ahead, and then it stops.
  const ages = [0, 4000, 13_999, 14_000].map((now) => isFresh(now ? 3604 : 3600, now));
  // The game's time last changes at 4000, so the reading is 9999 ms old at 13,999 and still fresh,
  // and stale at 10,000 ms. Without a time it is not fresh either.
  expect([...ages, isFresh(undefined, 14_001)]).toEqual([true, true, true, false, false]);
});
