import { type BuiltInNetwork, networks } from '@/store/networks/builtIn';

/** Where a network's node and explorer lie below the base address. */
const pathOf = (caip2: string) => caip2.replace(':', '-');
export const nodeUrlOf = (url: string, caip2: string) => `${url}/nodes/${pathOf(caip2)}`;

const isRunning = ({ caip2 }: BuiltInNetwork) =>
  ['eip155:1', 'eip155:5', 'eip155:56', 'eip155:10'].includes(caip2);

const makeExplorer = (url: string, caip2: string): BuiltInNetwork['blockExplorers'] => [
  { name: 'Local explorer', url: `${url}/explorer/${pathOf(caip2)}`, standard: 'EIP3091' },
];

/** Several networks pay in ether: their names tell them apart. */
function getLogoName({ chainName, nativeCurrency }: BuiltInNetwork): string | undefined {
  const [name] = chainName.split(' ');
  return ['Arbitrum', 'Optimism', 'zkSync'].includes(name ?? '') ? name : nativeCurrency?.symbol;
}

/** The networks as the wallet server lists them: no node and no picture lies outside the local network. */
export const getNetworks = (url: string): BuiltInNetwork[] =>
  networks.map((network) => ({
    ...network,
    rpcUrlObjs: [{ url: nodeUrlOf(url, network.caip2) }],
    iconUrls: [`${url}/images/${getLogoName(network)}.svg`],
    ...(isRunning(network) && { blockExplorers: makeExplorer(url, network.caip2) }),
    ...(network.omni && { omni: { ...network.omni, rpcUrls: [nodeUrlOf(url, 'omni')] } }),
  }));

/** The native coin of a network, by its CAIP-2 id. */
export const getNativeSymbol = (caip2: string): string | undefined =>
  networks.find((network) => network.caip2 === caip2)?.nativeCurrency?.symbol;
