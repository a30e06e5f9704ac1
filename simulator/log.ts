/** One request that reached a door, as tests read it back. */
export interface LoggedRequest {
  /** Which door: "site", "bridge", "gateway". */
  door: string;
  method: string;
  path: string;
  status: number;
  /** The body when it was JSON of a readable size. */
  body?: unknown;
}

const KEPT = 500;

/** The latest requests to all doors, oldest first. */
export class RequestLog {
  readonly entries: LoggedRequest[] = [];

  add(entry: LoggedRequest): void {
    this.entries.push(entry);
    if (this.entries.length > KEPT) this.entries.shift();
  }

  clear(): void {
    this.entries.length = 0;
  }
}
