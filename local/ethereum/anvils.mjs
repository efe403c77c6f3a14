// Runs one Ethereum node for each chain id in the arguments and prints a line {chainId, port} for each that
// is ready. An id can name the family of its network, as in "10:optimism". The nodes end with this process, and this process ends when its standard input closes: so none
// outlives the program that started them, however that one ended.
import { spawn } from 'node:child_process';
import { createRequire } from 'node:module';
import { createInterface } from 'node:readline';

const architecture = process.arch === 'x64' ? 'amd64' : process.arch;
const binary = process.platform === 'win32' ? 'anvil.exe' : 'anvil';
const program = createRequire(import.meta.url).resolve(
  `@foundry-rs/anvil-${process.platform}-${architecture}/bin/${binary}`,
);

let exitCode = 0;
let running = 0;

const nodes = process.argv.slice(2).map((argument) => {
  const [chainId, family = 'ethereum'] = argument.split(':');
  // With epochs of one block, the block before the latest one is safe.
  const options = ['--port', '0', '--chain-id', chainId, '--network', family, '--slots-in-an-epoch', '1'];
  // A killed node would leave its old states on the disk.
  options.push('--max-persisted-states', '0');
  const node = spawn(program, options, { stdio: ['ignore', 'pipe', 'inherit'] });
  running += 1;
  createInterface(node.stdout).on('line', (line) => {
    const port = /^Listening on .*:(\d+)$/.exec(line)?.[1];
    if (port) process.stdout.write(`${JSON.stringify({ chainId: Number(chainId), port: Number(port) })}\n`);
  });
  node.on('exit', (code) => {
    exitCode ||= code ?? 0;
    running -= 1;
    if (running === 0) process.exit(exitCode);
    stop();
  });
  return node;
});

function stop() {
  for (const node of nodes) node.kill('SIGKILL');
}

process.stdin.on('close', stop).resume();
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, stop);
