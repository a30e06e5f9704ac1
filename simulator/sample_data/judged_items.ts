/** What the editor should say of an item: judged as one of the game, and as a modded one. */
interface JudgedItem {
  readonly line: string;
  readonly asGame: Verdict;
  readonly asModded: Verdict;
}

type Verdict = 'PASS_ALL' | 'FAIL_ORDER' | 'FAIL_TAG_DEPS' | 'HARD_FAIL' | 'MODDED_BUILD';

const judged = (asGame: Verdict, asModded: Verdict, lines: readonly string[]): JudgedItem[] =>
  lines.map((line) => ({ line, asGame, asModded }));

/** Items of the sample game: every kind of gear and every class as they drop, and what players make of them. */
export const JUDGED_ITEMS: readonly JudgedItem[] = [
  ...judged('PASS_ALL', 'PASS_ALL', [
    '18, 0, 1, 50| 2, 1067|| {6} {8} {11} {12} {15} {21} {22} {44} {49} {65}|',
    '6, 0, 1, 12| 2, 1358|| {3} {8} {12} {14} {31} {40} {50} {55} {62}| "c", 70|',
    '8, 0, 1, 30| 2, 1649|| {4} {8} {9} {13} {22} {41} {51} {56} {65}|',
    '14, 0, 1, 50| 9, 1| 2, 1940|| {6} {8} {10} {12} {15} {21} {24} {42} {52} {58} {59} {62}|',
    '25, 0, 1, 60| 2, 2231|| {2} {8} {13} {43} {53} {65}| "c", "Cosmetics_Weapon_Mat43_Snowfall"|',
    '12, 0, 1, 50| 2, 2522|| {8} {9} {12} {13} {18} {20} {28} {42} {51} {64} {1:[24 28]}|',
    '289, 0, 1, 50| 2, 2813|| {12} {13} {20}|',
    '291, 0, 1, 50| 2, 3104|| {4} {19}|',
    '321, 0, 1, 50| 2, 3395|| {12} {34} {246:24}|',
    '285, 0, 1, 50| 2, 3686|| {3} {14} {243:[9 23 30 33 39 45 51 73]}|',
    '264, 0, 1, 50| 2, 3977|| {12} {15} {21} {247:7}|',
    '254, 0, 1, 50| 2, 4268|| {217} {221} {66} {203}|',
    '255, 0, 1, 50| 2, 4559|| {217} {221} {1} {2} {201}|',
    '256, 0, 1, 50| 2, 4850|| {217} {221} {91} {197}|',
    '259, 0, 1, 50| 2, 5141|| {217} {221} {11} {194}|',
    '402, 0, 1, 50| 2, 5432|| {217} {221} {116} {191}|',
    '404, 0, 1, 50| 2, 5723|| {217} {221} {36} {188}|',
  ]),
  ...judged('FAIL_ORDER', 'MODDED_BUILD', [
    '18, 0, 1, 50| 2, 1068|| {8} {6} {15} {11} {12} {21} {22} {44} {49} {65}| "c", 70|',
    '254, 0, 1, 50| 2, 4269|| {217} {66} {67} {221} {203}|',
  ]),
  // An accessory of another barrel; the third point of a skill without the first two.
  ...judged('FAIL_TAG_DEPS', 'MODDED_BUILD', [
    '18, 0, 1, 50| 2, 1069|| {6} {8} {11} {12} {15} {21} {22} {27} {44} {49} {65}|',
    '254, 0, 1, 50| 2, 4270|| {217} {221} {66} {73} {203}|',
  ]),
  // A part of another maker's weapon.
  ...judged('HARD_FAIL', 'MODDED_BUILD', [
    '18, 0, 1, 50| 2, 1070|| {6} {8} {11} {12} {15} {21} {22} {44} {49} {65} {3:20}|',
  ]),
  // A part that nobody knows, one part twice, and no composition.
  ...judged('HARD_FAIL', 'HARD_FAIL', [
    '18, 0, 1, 50| 2, 1071|| {6} {8} {11} {12} {15} {21} {22} {44} {49} {65} {999}|',
    '18, 0, 1, 50| 2, 1072|| {6} {8} {11} {12} {15} {21} {22} {44} {44} {49} {65}|',
    '291, 0, 1, 50| 2, 3105|| {19}|',
  ]),
];
