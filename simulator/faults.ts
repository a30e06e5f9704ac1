export interface Fault {
  /** What the fault needs to know: milliseconds, a status, a message. */
  value?: unknown;
  /** How often it strikes; without a number until it is switched off. */
  times?: number;
}

/**
 * Faults that are switched on for tests and for trying things out, each by name.
 * The code that plays a fault asks for it: `if (pc.faults.strike('save.wrong-id')) …`.
 *
 * States, which hold until they are switched off:
 * - `game.off`           no game: its own door is dead, the desktop gateway and the PC's host answer 502
 * - `gateway.off`        the desktop gateway is dead
 * - `game.not-ready`     the game runs, its snapshot is not ready yet
 * - `game.old-mod`       an old game-side mod: fewer status records, no `read_inventory`
 * - `game.no-queue`      the game selects a player at once, instead of with its next tick
 * - `game.terse`         the game leaves out of its answers all that callers can do without
 * - `game.other-names`   the game gives the same answers, with other fields for the same things
 * - `game.strict-nonce`  the game refuses a used nonce even from the phone that used it
 * - `relay.afk-only`     an old desktop app, whose relay is for the AFK lobby alone
 * - `game.large-status`  the status is large (value: bytes, 2 MB by default)
 * - `party.empty`, `party.alone` (only the host), `party.left` (value: the seat that is empty, 1 by default),
 *   `party.swapped` (seats 2 and 3), `party.namesakes` (seats 1 and 2 have one name)
 *
 * Events, which strike requests to the game: any (`game.delay`), those of one route (`game.status.delay`,
 * `game.quick_menu.delay`, `game.action.delay`) or one command (`game.max_all.delay`):
 * - `delay`       answers late (value: milliseconds, 3000 by default)
 * - `error`       answers with an HTTP error (value: its status, 500 by default); nothing is done
 * - `refuse`      answers `ok: false` (value: the message); nothing is done
 * - `queued`      answers that the command waits for its turn, and carries it out later (value: milliseconds, 2000 by
 *                 default)
 * - `lost-reply`  does the work, then the connection breaks
 * - `not-json`    does the work and answers a text that is no JSON
 *
 * Single faults of the game: `spawner.none` (a command spawns nothing), `spawner.unverified` (nobody knows
 * whether it did), `afk.wrong-count` (a part of an uploaded configuration is acknowledged wrongly)
 *
 * Around the game: `internet.off` (no updates, catalogues, library and relay), `update.available` (a newer
 * desktop app), `mods.no-loader`, `mods.missing`, `mods.old` (installing mends them)
 *
 * The others are described where they are played: `host.…` in `host/desktop_app.ts`, `phone.…` in
 * `host/phone_app.ts`, `library.…` in `host/community_methods.ts`, `desktop.…` in `doors/desktop_jobs.ts`, `relay.…`,
 * `serial.…`, `save.…`, `deliveries.…`, `game-data.…` and `mission-templates.…` in `services/`.
 */
export class Faults {
  readonly active = new Map<string, Fault>();

  set(name: string, fault: Fault | null): void {
    if (fault) this.active.set(name, { ...fault });
    else this.active.delete(name);
  }

  clear(): void {
    this.active.clear();
  }

  /** The fault if it strikes now, which uses up one of its times. */
  strike(name: string): Fault | undefined {
    const fault = this.active.get(name);
    if (fault?.times !== undefined && --fault.times <= 0) this.active.delete(name);
    return fault;
  }
}
