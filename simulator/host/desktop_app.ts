import { rmSync } from 'node:fs';
import { type HostEvents, type HostMethod, QeltDesktopContract } from '../../src/bridges/desktop_contract';
import type { Catalog } from '../../src/bridges/host_records';
import type { Fault } from '../faults';
import type { Pc } from '../pc';
import { mergedCatalogue } from './catalogue';
import { bundledFile } from './data_files';
import { Documents } from './documents';
import { PcFiles } from './files';
import { hostMethods } from './methods';
import { canceled, type HostTable, Question, refused } from './table';

interface SentEvent {
  number: number;
  channel: string;
  payload: unknown;
}

/** What a call led to. A question is put to the user, and the call repeated with the choice. */
type Outcome = { answer: unknown } | { error: string } | { question: Question };

const KEPT_EVENTS = 200;

/**
 * The desktop app of the simulated PC: answers the contract's methods and sends its events. Its answers are as plain
 * as a real app's may be: what an answer can go without is left out, and pages find their own words.
 *
 * Faults, for every method (`host.refuse`) or one (`host.saveSerialBookmarks.refuse`):
 * `delay` (value: ms), `hang`, `reject` (value: message), `refuse` (value: message), `cancel`,
 * `lost-reply` (does the work, then rejects; value: message), `answer` (answers its value, or nothing at all, and does
 * nothing), `with` (the answer also has the fields of its value).
 * For one method only: `absent`, of which phones notice nothing.
 * State: `host.game-ok` (the `ok` of `bridgeRequest` also tells whether the game agreed).
 */
export class Host {
  readonly documents: Documents;
  readonly files: PcFiles;
  private readonly methods: HostTable;
  private readonly events: SentEvent[] = [];
  private readonly listeners = new Set<() => void>();
  private sent = 0;

  constructor(readonly pc: Pc) {
    const { documents, files } = foldersOf(pc);
    this.documents = new Documents(documents);
    this.files = new PcFiles(files);
    this.methods = hostMethods(this);
  }

  /** The merged catalogue of item codes, from the built-in data files. */
  catalogue(): Catalog {
    const { refreshed } = this.documents.read('catalogue', { refreshed: false });
    return mergedCatalogue(bundledFile, refreshed);
  }

  /** The methods that this host knows; an older app knows fewer. */
  offered(): HostMethod[] {
    const { active } = this.pc.faults;
    return (Object.keys(this.methods) as HostMethod[]).filter((name) => !active.has(`host.${name}.absent`));
  }

  /** Whether this call is to stay without an answer. */
  hangs(name: string): boolean {
    return Boolean(this.pc.faults.strike(`host.${name}.hang`) ?? this.pc.faults.strike('host.hang'));
  }

  async call(name: string, args: readonly unknown[], choice?: string): Promise<Outcome> {
    const fault = (kind: string) =>
      this.pc.faults.strike(`host.${name}.${kind}`) ?? this.pc.faults.strike(`host.${kind}`);
    const delay = fault('delay');
    if (delay) await new Promise((resolve) => setTimeout(resolve, Number(delay.value ?? 3000)));
    if (this.hangs(name)) await new Promise(() => {});
    const rejection = fault('reject');
    if (rejection) return { error: String(rejection.value ?? 'The desktop app failed.') };
    const refusal = fault('refuse');
    if (refusal) return { answer: refused(String(refusal.value ?? 'The PC refused this.')) };
    const instead = fault('answer');
    if (instead) return { answer: instead.value };
    if (!Object.hasOwn(this.methods, name)) return { error: `Unknown method: ${name}` };
    const method = this.methods[name as HostMethod] as (...args: readonly unknown[]) => unknown;
    try {
      let answer = await method(...args);
      if (answer instanceof Question) {
        if (fault('cancel')) return { answer: canceled };
        if (choice === undefined) return { question: answer };
        answer = await answer.answered(choice);
      }
      const lost = fault('lost-reply');
      if (lost) return { error: String(lost.value ?? 'The connection to the desktop app broke off.') };
      return { answer: withFields(answer, fault('with')) };
    } catch (error) {
      return { error: (error as Error).message };
    }
  }

  send<E extends keyof HostEvents>(event: E, payload: HostEvents[E]): void {
    this.events.push({ number: ++this.sent, channel: QeltDesktopContract.events[event], payload });
    if (this.events.length > KEPT_EVENTS) this.events.shift();
    for (const wake of this.listeners) wake();
  }

  /** Events after this number, at once or as soon as there is one; none when nothing comes for a while. */
  async eventsAfter(number: number, patience: number): Promise<SentEvent[]> {
    if (!this.sentAfter(number).length) {
      await new Promise<void>((resolve) => {
        const wake = () => {
          this.listeners.delete(wake);
          clearTimeout(timer);
          resolve();
        };
        const timer = setTimeout(wake, patience);
        this.listeners.add(wake);
      });
    }
    return this.sentAfter(number);
  }

  sentAfter(number: number): SentEvent[] {
    return this.events.filter((event) => event.number > number);
  }

  /** Where the next event will follow. */
  get lastEvent(): number {
    return this.sent;
  }
}

const withFields = (answer: unknown, fault: Fault | undefined) =>
  fault ? { ...Object(answer), ...Object(fault.value) } : answer;

const foldersOf = ({ folder }: Pc) => ({ documents: `${folder}/documents`, files: `${folder}/files` });

const hosts = new WeakMap<Pc, Host>();

/** The PC's desktop app, the same one for its own window and for phones. */
export function hostOf(pc: Pc): Host {
  let host = hosts.get(pc);
  if (!host) {
    host = new Host(pc);
    hosts.set(pc, host);
  }
  return host;
}

/** Takes the desktop app back to its first start, with none of the user's documents and files. */
export function resetHost(pc: Pc): void {
  for (const folder of Object.values(foldersOf(pc))) rmSync(folder, { recursive: true, force: true });
  hosts.delete(pc);
}
