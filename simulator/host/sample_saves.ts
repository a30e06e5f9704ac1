import { sampleProfile } from '../sample_data/profiles';
import { SAMPLE_STEAM_ID, SAVE_SIZES, sampleSave } from '../sample_data/saves';
import { encryptSave } from '../services/save_format';

const EPIC_ID = 'a1b2c3d4e5f6789012345678901234ab';

/** Character saves, a profile and a text export, as the game and other tools leave them on a PC. */
export function sampleSaves(home: string): [path: string, bytes: Buffer][] {
  const saves = `${home}Documents\\My Games\\Bl4\\Saved\\SaveGames`;
  const vex = sampleSave();
  const rafa = sampleSave(SAVE_SIZES.large, { name: 'Rafa', class: 'Char_ExoSoldier', level: 34 });
  const mo = sampleSave(SAVE_SIZES.small, { name: 'Mo', class: 'Char_Paladin', level: 60 });
  return [
    [`${saves}\\${SAMPLE_STEAM_ID}\\Profiles\\client\\1.sav`, encryptSave(vex, SAMPLE_STEAM_ID)],
    [`${saves}\\${SAMPLE_STEAM_ID}\\Profiles\\client\\2.sav`, encryptSave(rafa, SAMPLE_STEAM_ID)],
    [
      `${saves}\\${SAMPLE_STEAM_ID}\\Profiles\\client\\profile.sav`,
      encryptSave(sampleProfile(), SAMPLE_STEAM_ID),
    ],
    // A friend's save: its folder doesn't tell whose it is.
    [`${home}Downloads\\friend.sav`, encryptSave(mo, EPIC_ID)],
    [`${home}Downloads\\vex.yaml`, Buffer.from(vex)],
  ];
}
