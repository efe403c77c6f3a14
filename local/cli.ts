import { type ChildProcess, spawn } from 'node:child_process';
import { createRequire } from 'node:module';
import { parseArgs } from 'node:util';
import { type LocalNetwork, startLocalNetwork, TEST_PHRASE } from './network';
import { giveTestMoney } from './testMoney';
import { buildWebApp, EXPO_SETTINGS, PROJECT } from './webBuild';

const { values } = parseArgs({
  options: {
    dev: { type: 'boolean', default: false },
    port: { type: 'string', default: process.env.PORT ?? '4600' },
  },
});

const port = Number(values.port);
const devPort = port + 1;

function say(text: string): void {
  process.stdout.write(`${text}\n`);
}

/** The bundler with live reload; its pages find the backend by the address of the local network. */
function startDevServer(networkUrl: string): ChildProcess {
  const expo = createRequire(import.meta.url).resolve('expo/bin/cli');
  return spawn(process.execPath, [expo, 'start', '--port', String(devPort)], {
    cwd: PROJECT,
    env: { ...process.env, ...EXPO_SETTINGS, EXPO_PUBLIC_LOCAL_NETWORK: networkUrl },
    stdio: 'inherit',
  });
}

function closeOnSignal(network: LocalNetwork, devServer: ChildProcess | undefined): void {
  let isClosing = false;
  const close = () => {
    if (isClosing) return;
    isClosing = true;
    devServer?.kill();
    network.close().then(() => process.exit(0));
  };
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, close);
  devServer?.on('exit', close);
}

async function main(): Promise<void> {
  const network = await startLocalNetwork({
    port,
    ...(values.dev && { devServer: `http://localhost:${devPort}` }),
  });
  await giveTestMoney(network.state);
  if (!values.dev) buildWebApp();
  say(`
  Velmora runs at  ${network.url}

  A hardware wallet lies at  ${network.url}/device

  Recover an identity from this phrase to find money in it:
  ${TEST_PHRASE}
`);
  closeOnSignal(network, values.dev ? startDevServer(network.url) : undefined);
}

main().catch((error: NodeJS.ErrnoException) => {
  const isTaken = error.code === 'EADDRINUSE';
  console.error(
    isTaken
      ? `Port ${port} is taken: end the program that uses it, or choose another with PORT=...`
      : error.message,
  );
  process.exit(1);
});
