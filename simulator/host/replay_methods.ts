import { randomUUID } from 'node:crypto';
import type { SaveReplayStatus } from '../../src/bridges/host_records';
import { type MissionPoint, replayFrom, trackedPoint } from '../game/actions/missions';
import type { Host } from './desktop_app';
import { type HostTable, refused } from './table';

/** The states that a replay passes while the app edits the save and the game loads it, each for so long (ms). */
const SETUP = ['backing_up', 'editing', 'reloading'];
const SETUP_STEP = 2000;

type Bookmarks = (NonNullable<SaveReplayStatus['bookmarks']>[number] & MissionPoint)[];

/** Replays that the app sets up by editing the save. */
export function replayMethods({ pc, documents }: Host): Pick<HostTable, 'saveReplay'> {
  let replay: (MissionPoint & { startedAt: number }) | undefined;
  let takeBack: (() => void) | undefined;
  const replayStatus = () => {
    const backupAvailable = documents.read('replay_backup', false);
    if (!replay) return { ok: true, state: 'idle', active: false, backupAvailable };
    const { mission, checkpoint, startedAt } = replay;
    const state = SETUP[Math.floor((pc.game.clock.now() - startedAt) / SETUP_STEP)] ?? 'ready';
    return { ok: true, state, active: state !== 'ready', mission, checkpoint, backupAvailable };
  };
  const begin = ({ mission, checkpoint }: MissionPoint) => {
    documents.write('replay_backup', true);
    takeBack = replayFrom(pc.game, { mission, checkpoint });
    replay = { mission, checkpoint, startedAt: pc.game.clock.now() };
    return replayStatus();
  };

  return {
    saveReplay(action, payload) {
      const bookmarks = documents.read<Bookmarks>('mission_bookmarks', []);
      const agreed = payload.acknowledge_shared_progress === true;
      switch (action) {
        case 'start':
          if (replayStatus().active)
            return { ...replayStatus(), ok: false, message: 'Stop the running setup first.' };
          return agreed
            ? begin({ mission: String(payload.mission), checkpoint: Number(payload.checkpoint) })
            : refused('Allow changes to shared lobby progress first.');
        case 'advance':
        case 'status':
          return replayStatus();
        case 'stop':
          replay = undefined;
          return replayStatus();
        case 'restore':
          documents.write('replay_backup', false);
          takeBack?.();
          replay = undefined;
          return replayStatus();
        case 'picker':
        case 'backup':
          return { ok: true };
        case 'bookmark_list':
          return { ok: true, bookmarks };
        case 'bookmark_save': {
          const name = String(payload.name ?? '').trim() || 'Unnamed';
          const point = trackedPoint(pc.game);
          if (!point) return refused('No mission is tracked.');
          const saved = {
            id: randomUUID(),
            name,
            ...point,
            world: pc.game.map,
            exactLocation: true,
          };
          const all = [...bookmarks, saved];
          documents.write('mission_bookmarks', all);
          return { ok: true, bookmarks: all };
        }
        case 'bookmark_start': {
          const known = bookmarks.find(({ id }) => id === payload.id);
          return known && agreed ? begin(known) : refused('Choose a saved mission state first.');
        }
        default:
          return refused(`Unknown replay action: ${action}`);
      }
    },
  };
}
