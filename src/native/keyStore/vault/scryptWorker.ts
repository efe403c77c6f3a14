import { type ScryptJob, scryptHere } from './scrypt';

// A failure of the job is answered too: the page would wait for ever.
addEventListener('message', async ({ data }: MessageEvent<ScryptJob>) => {
  postMessage(await scryptHere(data).catch(() => undefined));
});
