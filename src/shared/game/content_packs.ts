/** Parts, as "type id:part id", by the content pack that brought them. Nobody can get the "Non-obtainable" ones. */
const PACK_PARTS: Record<string, string> = {
  'Non-obtainable':
    '1:1 1:2 1:3 1:4 1:50 1:61 2:55 3:1 3:71 3:73 4:73 4:74 13:19 13:74 14:38 17:53 20:68 21:64 27:70 27:77',
  'Stone Demon': '6:78 13:83',
  'Vault of the Damned': '2:80 7:54 15:77',
  'Bounty Pack 2': '4:85 7:56 9:100 12:79 14:79 17:83 18:100 21:81 22:92 23:56 287:11 298:12',
  'Bounty Pack 3':
    '3:85 4:87 8:82 10:81 12:83 13:87 16:91 20:70 22:94 25:87 26:82 27:83 254:546 255:547 256:547 259:549 ' +
    '265:9 274:9 275:38 278:17 287:14 289:29 293:12 300:14 311:13 404:546',
  'Bounty Pack 4':
    '2:83 2:84 5:92 5:93 5:94 5:99 7:59 7:65 15:79 15:80 18:104 18:105 24:82 24:83 25:83 25:84 269:8 269:9 ' +
    '270:11 270:12 273:44 273:45 321:11 321:12',
  'Gilded Glory': '13:85 21:83 273:38 278:15',
  Harmonica: '254:542 255:543 256:543 259:545 402:544 402:546 404:542',
  'Story Pack 1':
    '2:79 2:81 2:82 4:82 4:83 6:56 6:57 7:21 7:57 7:58 10:60 10:61 12:59 12:60 12:75 12:76 12:77 15:78 16:87 ' +
    '16:88 18:101 18:102 18:103 19:58 19:59 20:1 20:2 21:84 21:85 21:86 21:87 21:88 24:77 24:78 24:80 24:81 ' +
    '254:539 254:540 255:540 255:541 256:540 256:541 259:542 259:543 266:8 266:115 266:116 266:117 266:118 ' +
    '266:119 267:14 267:15 267:16 267:17 267:18 267:20 273:42 273:43 279:11 279:12 285:8 285:9 289:27 289:28 ' +
    '291:11 291:12 312:11 312:12',
};

/** Which content pack an item part belongs to. Parts of the base game are not listed. */
export const QeltRyxDlcContract = {
  /** When the table was last compared with the outside catalogue. */
  checked_at: '2026-09-21',
  parts: Object.fromEntries(
    Object.entries(PACK_PARTS).flatMap(([pack, parts]) => parts.split(' ').map((part) => [part, pack])),
  ) as Readonly<Record<string, string>>,
};
