/** Runs scripts in V8 with only the globals that the phones' engine has; speaks to the process around it by pipes. */
import { readFileSync, readSync, writeSync } from 'node:fs';
import { createContext, Script } from 'node:vm';
import { withSettings } from '../journeys/settings';

const [TO_HOST, FROM_HOST] = [3, 4];
const LINE_END = 10;
const buffer = Buffer.alloc(1 << 20);

/** A pipe that isn't ready is asked again. */
function insist(run: () => number): number {
  while (true) {
    try {
      return run();
    } catch (error) {
      if (!(error instanceof Error && 'code' in error && error.code === 'EAGAIN')) throw error;
    }
  }
}

function hostCall(text: string): string {
  const data = Buffer.from(`${text}\n`);
  for (let at = 0; at < data.length; ) at += insist(() => writeSync(TO_HOST, data, at));
  const parts: Buffer[] = [];
  while (true) {
    const size = insist(() => readSync(FROM_HOST, buffer, 0, buffer.length, null));
    if (size === 0) process.exit();
    parts.push(Buffer.from(buffer.subarray(0, size)));
    if (buffer[size - 1] === LINE_END) return Buffer.concat(parts).toString();
  }
}

/** Phones run animations and gestures in an engine of their own. Answers its global object. */
function makeEngine(): unknown {
  const other = createContext();
  new Script(readFileSync('hermes.js', 'utf8')).runInContext(other);
  return new Script('globalThis').runInContext(other);
}

const begun = performance.now();
const context = createContext(
  { __hostCall: hostCall, __hostNow: () => performance.now() - begun, __makeEngine: makeEngine },
  { microtaskMode: 'afterEvaluate' },
);
const settings = JSON.parse(process.env.APP_SETTINGS ?? '{}');
for (const file of process.argv.slice(2)) {
  try {
    new Script(withSettings(readFileSync(file, 'utf8'), settings), { filename: file }).runInContext(context);
  } catch (error) {
    hostCall(JSON.stringify(['fault', `${file} does not start: ${error}`, Object(error).stack]));
  }
}
const turn = new Script('__turn()');
while (true) turn.runInContext(context);
