export type Work = () => unknown;

export async function timeOf(work: Work): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? 0;

type Measure = () => Promise<number>;

/** How many times longer the first takes. Both run in turn, so that a busy machine slows them alike. */
export async function ratioOf(first: Measure, second: Measure, rounds: number): Promise<number> {
  const times: [number[], number[]] = [[], []];
  for (let round = 0; round < rounds + 3; round += 1) {
    const pair = [await first(), await second()] as const;
    // The first rounds warm up the compiler.
    if (round < 3) continue;
    times[0].push(pair[0]);
    times[1].push(pair[1]);
  }
  return median(times[0]) / median(times[1]);
}
