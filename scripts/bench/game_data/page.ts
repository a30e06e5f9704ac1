import { LOAD_LIST, mergePlace } from '../../../src/desktop/editor/gamedata/load/file_set';
import { startMerger } from '../../../src/desktop/editor/gamedata/merge/merger';
import { watchPauses } from '../../pauses';

/** What the benchmark measures within a page, in milliseconds. */
export interface Measured {
  megabytes: number;
  /** Parsing all files on the page, one after another: the least that it can take. */
  parsing: number;
  /** From the files' bytes to the finished record. */
  loading: number;
  /** The longest time in which the page could not react meanwhile. */
  longestPause: number;
}

async function measure(): Promise<Measured> {
  const answers = await Promise.all(
    LOAD_LIST.map(async ({ key, fileName }) => {
      const answer = await fetch(`/VuzedItems/ravor_data_proxy.php?file=${key}`);
      return answer.ok ? { name: fileName, bytes: await answer.arrayBuffer() } : undefined;
    }),
  );
  const files = answers.filter((file) => file !== undefined);
  const megabytes = files.reduce((sum, { bytes }) => sum + bytes.byteLength, 0) / 1e6;

  const parsing = await timed(() => {
    for (const { bytes } of files) JSON.parse(new TextDecoder().decode(bytes));
  });
  // The editor starts its worker while the files are on their way.
  const merger = await startMerger(true);
  const stopWatching = watchPauses();
  const loading = await timed(async () => {
    const reads = files.map(({ name, bytes }, position) =>
      merger.read({ name, bytes, place: mergePlace(name, position, true), online: true }),
    );
    merger.prepare();
    await Promise.all(reads);
    const { record } = await merger.merge();
    if (!record.statistics.totalSubItems) throw new Error('The record is empty.');
  });
  merger.close();
  return { megabytes, parsing, loading, longestPause: stopWatching() };
}

async function timed(work: () => unknown): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

Object.assign(window, { measure });
