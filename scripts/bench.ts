import { readdirSync } from 'node:fs';
import { resolve } from 'node:path';
import { runnerImport } from 'vite';

/** One measured value. A benchmark fails when it is above its limit. */
export interface Figure {
  name: string;
  value: number;
  unit: string;
  limit?: number;
}

interface Benchmark {
  title: string;
  run(): Promise<Figure[]>;
}

/** The middle one of some values. */
export const middleOf = (values: readonly number[]) => values.toSorted((a, b) => a - b)[values.length >> 1]!;

/** The middle of some runs' times in ms, after one run to warm up. */
export async function timeOf(work: () => unknown, runs = 7): Promise<number> {
  const times: number[] = [];
  for (let run = -1; run < runs; run++) {
    const start = performance.now();
    await work();
    if (run >= 0) times.push(performance.now() - start);
  }
  return middleOf(times);
}

function line({ name, value, unit, limit }: Figure): string {
  const verdict =
    limit === undefined ? '' : value <= limit ? `  (at most ${limit})` : `  TOO SLOW, at most ${limit}`;
  return `  ${name.padEnd(58)} ${value.toFixed(value < 10 ? 2 : 0).padStart(8)} ${unit}${verdict}`;
}

/** Runs the benchmarks, or only those whose file name holds one of the given words. */
export async function main(words: string[]): Promise<void> {
  const folder = resolve(import.meta.dirname, 'bench');
  const files = readdirSync(folder).filter((file) => file.endsWith('.ts'));
  const chosen = files.filter((file) => !words.length || words.some((word) => file.includes(word)));
  for (const file of chosen.sort()) {
    const { module } = await runnerImport<Benchmark>(resolve(folder, file), {
      configFile: false,
      logLevel: 'error',
    });
    console.log(`\n${module.title}`);
    for (const figure of await module.run()) {
      console.log(line(figure));
      if (figure.limit !== undefined && figure.value > figure.limit) process.exitCode = 1;
    }
  }
}
