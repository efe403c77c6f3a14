import { type ScryptJob, scryptHere } from './scrypt';

addEventListener('message', async ({ data }: MessageEvent<ScryptJob>) => {
  postMessage(await scryptHere(data));
});
