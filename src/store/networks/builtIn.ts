import type { ChainType } from '@/base/chainTypes';
import { DOMAINS } from '@/platform/gateway';
import { setting } from '@/platform/settings';
import type { NetworkBlockExplorer, NetworkBlockExplorerTemplate, NetworkRecord } from '@/store/models/types';
import { Network, NetworkCategory, StandardType } from './types';

export type BuiltInNetwork = Pick<
  NetworkRecord,
  | 'chainName'
  | 'network'
  | 'rpcUrlObjs'
  | 'blockExplorers'
  | 'nativeCurrency'
  | 'iconUrls'
  | 'caip2'
  | 'chainType'
  | 'category'
  | 'omni'
>;

type Category = NetworkRecord['category'];
type Coin = [symbol: string, decimals: number];

const { Layer1, Layer2, EVM } = NetworkCategory;

const main = DOMAINS.main.ident;
const developmentDomain = setting('DEVELOPMENT_DOMAIN', 'velmora-dev.example');
const productionDomain = setting('PRODUCTION_DOMAIN', 'velmora-prod.example');
const providerProject = setting('GOERLI_PROJECT_ID', '00000000000000000000000000000000');

const maker = (chain: string) => `https://${chain}-mainnet.${main}`;
const makerExchange = (chain: string) => `https://${chain}-testnet.${DOMAINS.exchange.ident}`;
const makerDevelopment = (chain: string) => `https://${chain}-testnet.${developmentDomain}`;

const template = (block: string, tx: string, address: string): NetworkBlockExplorerTemplate => ({
  block: `$explorer_url/${block}$block_height`,
  tx: `$explorer_url/${tx}$tx_hash`,
  address: `$explorer_url/${address}$address`,
});

const templates = {
  avascan: template('blockchain/c/block/', 'blockchain/c/tx/', 'blockchain/c/address/'),
  transaction: template('block/', 'transaction/', 'address/'),
  plain: template('', '', ''),
  filecoin: template('tipset/chain?height=', 'tipset/message-detail?cid=', 'address/general?address='),
  subscan: template('block/', 'extrinsic/', 'account/'),
  eos: template('block/', 'tx/', 'account/'),
  mintscan: template('cosmos/blocks/', 'cosmos/txs/', 'cosmos/account/'),
  stargate: template('#/block/', 'cosmos/#/tx?txHash=', '#/address/'),
  omni: template('block/', 'tx/', 'address/'),
  litecoinTestnet: template('blockId/', 'tx/', 'address/'),
  bitcoinCashTestnet: template('bch-testnet/block/', 'bch-testnet/tx/', 'bch-testnet/address/'),
  tronscan: template('#/block/', '#/transaction/', '#/address/'),
};

/** An explorer at the places of EIP-3091, or of its own template. */
const explorer = (name: string, url: string, own?: keyof typeof templates): NetworkBlockExplorer =>
  own
    ? { name, url, standard: StandardType.NONE, template: templates[own] }
    : { name, url, standard: StandardType.EIP3091 };

interface Place {
  rpc: string | string[];
  explorer: NetworkBlockExplorer;
  icon: string;
}

const makeNetwork =
  (network: NetworkRecord['network']) =>
  (
    chainName: string,
    chainType: ChainType,
    caip2: string,
    category: Category,
    [symbol, decimals]: Coin,
    place: Place,
  ): BuiltInNetwork => ({
    chainName,
    network,
    rpcUrlObjs: [place.rpc].flat().map((url) => ({ url })),
    blockExplorers: [place.explorer],
    nativeCurrency: { symbol, decimals },
    iconUrls: [`https://images.${main}/app-mainnet-production/networks/${place.icon}.png`],
    caip2,
    chainType,
    category,
  });

const makeEvm =
  (network: NetworkRecord['network']) =>
  (chainId: number, chainName: string, category: Category, symbol: string, place: Place) =>
    makeNetwork(network)(chainName, 'ETHEREUM', `eip155:${chainId}`, category, [symbol, 18], place);

const makeOther =
  (network: NetworkRecord['network']) =>
  (chainName: string, chainType: ChainType, caip2: string, coin: Coin, place: Place) =>
    makeNetwork(network)(chainName, chainType, caip2, NetworkCategory.NONE, coin, place);

const evm = makeEvm(Network.mainnet);
const evmTestnet = makeEvm(Network.testnet);
const other = makeOther(Network.mainnet);
const otherTestnet = makeOther(Network.testnet);

/** The networks of a fresh installation; later starts take them from the database. */
export const networks: BuiltInNetwork[] = [
  evm(1, 'Ethereum', Layer1, 'ETH', {
    rpc: maker('eth'),
    explorer: explorer('etherscan', 'https://etherscan.io'),
    icon: 'eth-mainnet',
  }),
  evmTestnet(5, 'Ethereum Goerli Testnet', Layer1, 'ETH', {
    rpc: `https://goerli.infura.io/v3/${providerProject}`,
    explorer: explorer('etherscan', 'https://goerli.etherscan.io'),
    icon: 'eth-testnet',
  }),
  evm(42161, 'Arbitrum', Layer2, 'ETH', {
    rpc: [maker('arbitrum'), 'https://arb1.arbitrum.io/rpc'],
    explorer: explorer('Arbitrum One Explorer', 'https://arbiscan.io'),
    icon: 'arb-bg',
  }),
  evm(10, 'Optimism', Layer2, 'ETH', {
    rpc: 'https://mainnet.optimism.io',
    explorer: explorer('The Optimistic Ethereum Explorer', 'https://optimistic.etherscan.io'),
    icon: 'op-bg',
  }),
  evm(56, 'BNB Smart Chain', EVM, 'BNB', {
    rpc: 'https://bsc-dataseed.bnbchain.org',
    explorer: explorer('BNB Smart Chain Explorer', 'https://bscscan.com'),
    icon: 'bsc-bg',
  }),
  evmTestnet(97, 'BNB Smart Chain Testnet', EVM, 'BNB', {
    rpc: 'https://bsc-testnet-dataseed.bnbchain.org',
    explorer: explorer('BNB Smart Chain Testnet Explorer', 'https://testnet.bscscan.com'),
    icon: 'bsc-testnet-bg',
  }),
  evm(128, 'Huobi ECO Chain', EVM, 'HT', {
    rpc: 'https://http-mainnet.hecochain.com',
    explorer: explorer('Heco Chain Explorer', 'https://hecoinfo.com'),
    icon: 'heco-bg',
  }),
  evmTestnet(256, 'Huobi ECO Chain Testnet', EVM, 'HT', {
    rpc: 'https://http-testnet.hecochain.com',
    explorer: explorer('Heco Chain Testnet Explorer', 'https://testnet.hecoinfo.com'),
    icon: 'heco-testnet-bg',
  }),
  evm(137, 'Polygon', EVM, 'POL', {
    rpc: 'https://polygon-rpc.com',
    explorer: explorer('Polygon PoS Chain Explorer', 'https://polygonscan.com'),
    icon: 'matic-bg',
  }),
  evmTestnet(80001, 'Polygon Mumbai Testnet', EVM, 'POL', {
    rpc: 'https://rpc-mumbai.maticvigil.com',
    explorer: explorer('Polygon PoS Chain Testnet Explorer', 'https://mumbai.polygonscan.com'),
    icon: 'matic-testnet-bg',
  }),
  evm(250, 'Fantom', EVM, 'FTM', {
    rpc: 'https://rpcapi.fantom.network',
    explorer: explorer('Fantom Blockchain Explorer', 'https://ftmscan.com'),
    icon: 'ftm-bg',
  }),
  evmTestnet(4002, 'Fantom Testnet', EVM, 'FTM', {
    rpc: 'https://rpc.testnet.fantom.network',
    explorer: explorer('Fantom Blockchain Testnet Explorer', 'https://testnet.ftmscan.com'),
    icon: 'ftm-testnet-bg',
  }),
  evm(100, 'Gnosis Chain', EVM, 'xDAI', {
    rpc: 'https://rpc.gnosischain.com',
    explorer: explorer('BlockScout', 'https://gnosis.blockscout.com'),
    icon: 'gnosis-bg',
  }),
  evm(42220, 'Celo', EVM, 'CELO', {
    rpc: 'https://forno.celo.org',
    explorer: explorer('BlockScout', 'https://explorer.celo.org/mainnet'),
    icon: 'celo-bg',
  }),
  evmTestnet(44787, 'Celo Alfajores Testnet', EVM, 'CELO', {
    rpc: 'https://alfajores-forno.celo-testnet.org',
    explorer: explorer('BlockScout Testnet', 'https://explorer.celo.org/alfajores'),
    icon: 'celo-testnet-bg',
  }),
  evm(43114, 'Avalanche', EVM, 'AVAX', {
    rpc: 'https://api.avax.network/ext/bc/C/rpc',
    explorer: explorer('AVASCAN', 'https://avascan.info', 'avascan'),
    icon: 'ava-bg',
  }),
  evmTestnet(43113, 'Avalanche Fuji Testnet', EVM, 'AVAX', {
    rpc: 'https://api.avax-test.network/ext/bc/C/rpc',
    explorer: explorer('AVASCAN', 'https://testnet.avascan.info', 'avascan'),
    icon: 'ava-testnet-bg',
  }),
  evm(25, 'Cronos', EVM, 'CRO', {
    rpc: 'https://evm.cronos.org',
    explorer: explorer('Cronos Chain Explorer', 'https://cronoscan.com'),
    icon: 'cronos-bg',
  }),
  evmTestnet(338, 'Cronos Testnet', EVM, 'CRO', {
    rpc: 'https://evm-t3.cronos.org',
    explorer: explorer('Cronos Testnet Explorer', 'https://testnet.cronoscan.com'),
    icon: 'cronos-testnet-bg',
  }),
  evm(1313161554, 'Aurora', EVM, 'aETH', {
    rpc: 'https://mainnet.aurora.dev',
    explorer: explorer('Aurora Explorer', 'https://explorer.mainnet.aurora.dev'),
    icon: 'aur-bg',
  }),
  evmTestnet(1313161555, 'Aurora Testnet', EVM, 'aETH', {
    rpc: 'https://testnet.aurora.dev',
    explorer: explorer('Aurora Testnet Explorer', 'https://explorer.testnet.aurora.dev'),
    icon: 'aur-testnet-bg',
  }),
  evm(10000, 'SmartBCH', EVM, 'BCH', {
    rpc: 'https://smartbch.greyh.at',
    explorer: explorer('SmartScan', 'https://www.smartscan.cash', 'transaction'),
    icon: 'smartbch-bg',
  }),
  other('Tezos', 'TEZOS', 'tezos:NetXdQprcVkpaWU', ['XTZ', 6], {
    rpc: maker('tezos'),
    explorer: explorer('Tezos Block Explorer', 'https://tzkt.io', 'plain'),
    icon: 'xtz-bg',
  }),
  other('Filecoin', 'FILECOIN', 'fil:f', ['FIL', 18], {
    rpc: `https://filecoin.${productionDomain}/rpc/v0`,
    explorer: explorer('Filecoin Explorer', 'https://filscan.io', 'filecoin'),
    icon: 'fil-bg',
  }),
  other('Polkadot', 'POLKADOT', 'polkadot:91b171bb158e2d3848fa23a9f1c25182', ['DOT', 10], {
    rpc: maker('polkadot'),
    explorer: explorer('Subscan', 'https://assethub-polkadot.subscan.io', 'subscan'),
    icon: 'polkadot-bg',
  }),
  other('Kusama', 'KUSAMA', 'polkadot:b0a8d493285c2df73290dfb7e61f870f', ['KSM', 12], {
    rpc: maker('kusama'),
    explorer: explorer('Subscan', 'https://assethub-kusama.subscan.io', 'subscan'),
    icon: 'ksm-bg',
  }),
  // Amounts of EOS are held in whole units.
  other('EOS', 'EOS', 'eosio:aca376f206b8fc25a6ed44dbdc66547c', ['EOS', 0], {
    rpc: maker('eos'),
    explorer: explorer('EOSX', 'https://www.eosx.io', 'eos'),
    icon: 'EOS-bg',
  }),
  other('Cosmos', 'COSMOS', 'cosmos:cosmoshub-4', ['ATOM', 6], {
    rpc: maker('cosmos'),
    explorer: explorer('Mintscan', 'https://www.mintscan.io', 'mintscan'),
    icon: 'cosmos-bg',
  }),
  otherTestnet('Cosmos Testnet', 'COSMOS', 'cosmos:theta-testnet-001', ['ATOM', 6], {
    rpc: makerDevelopment('cosmos'),
    explorer: explorer('Stargate', 'https://explorer.theta-testnet.polypore.xyz', 'stargate'),
    icon: 'cosmos-testnet-bg',
  }),
  {
    ...other('Bitcoin', 'BITCOIN', 'bip122:000000000019d6689c085ae165831e93', ['BTC', 8], {
      rpc: maker('bitcoin'),
      explorer: explorer('Blockchair', 'https://blockchair.com/bitcoin', 'transaction'),
      icon: 'btc-bg',
    }),
    omni: {
      rpcUrls: [maker('omni')],
      blockExplorers: [explorer('Omni Explorer', 'https://omniexplorer.info', 'omni')],
    },
  },
  otherTestnet('Bitcoin Testnet', 'BITCOIN', 'bip122:000000000933ea01ad0ee984209779ba', ['BTC', 8], {
    rpc: makerDevelopment('bitcoin'),
    explorer: explorer('Blockchair', 'https://blockchair.com/bitcoin/testnet', 'transaction'),
    icon: 'btc-testnet-bg',
  }),
  other('Litecoin', 'LITECOIN', 'bip122:12a765e31ffd4059bada1e25190f6e98', ['LTC', 8], {
    rpc: maker('litecoin'),
    explorer: explorer('Blockchair', 'https://blockchair.com/litecoin', 'transaction'),
    icon: 'ltc-bg',
  }),
  otherTestnet('Litecoin Testnet', 'LITECOIN', 'bip122:4966625a4b2851d9fdee139e56211a0d', ['LTC', 8], {
    rpc: makerExchange('litecoin'),
    explorer: explorer('blockexplorer.one', 'https://blockexplorer.one/litecoin/testnet', 'litecoinTestnet'),
    icon: 'ltc-testnet-bg',
  }),
  other('Bitcoin Cash', 'BITCOINCASH', 'bch:000000000019d6689c085ae165831e93', ['BCH', 8], {
    rpc: maker('bitcoincash'),
    explorer: explorer('Blockchair', 'https://blockchair.com/bitcoin-cash', 'transaction'),
    icon: 'bch-bg',
  }),
  otherTestnet('Bitcoin Cash Testnet', 'BITCOINCASH', 'bch:000000000933ea01ad0ee984209779ba', ['BCH', 8], {
    rpc: makerExchange('bitcoincash'),
    explorer: explorer('blockchain.com', 'https://www.blockchain.com', 'bitcoinCashTestnet'),
    icon: 'bch-testnet-bg',
  }),
  other('Nervos', 'NERVOS', 'ckb:92b197aa1fba0f63633922c61c92375c', ['CKB', 8], {
    rpc: maker('nervos'),
    explorer: explorer('CKB Explorer', 'https://explorer.nervos.org', 'transaction'),
    icon: 'ckb-bg',
  }),
  otherTestnet('Nervos Aggron Testnet', 'NERVOS', 'ckb:10639e0895502b5688a6be8cf69460d7', ['CKB', 8], {
    rpc: makerDevelopment('nervos'),
    explorer: explorer('CKB Explorer', 'https://pudge.explorer.nervos.org', 'transaction'),
    icon: 'ckb-testnet-bg',
  }),
  other('Tron', 'TRON', 'tip174:00000000000000001ebf88508a03865c', ['TRX', 6], {
    rpc: maker('tron'),
    explorer: explorer('TRONSCAN', 'https://tronscan.org', 'tronscan'),
    icon: 'tron-bg',
  }),
  evmTestnet(420, 'Optimism Goerli Testnet', Layer2, 'ETH', {
    rpc: 'https://goerli.optimism.io',
    explorer: explorer('Optimism Goerli Network Explorer', 'https://goerli-optimism.etherscan.io'),
    icon: 'op-testnet-bg',
  }),
  evmTestnet(421613, 'Nitro Goerli Rollup Testnet', Layer2, 'GoerliETH', {
    rpc: 'https://goerli-rollup.arbitrum.io/rpc',
    explorer: explorer('Arbitrum Goerli Rollup Chain Explorer', 'https://goerli.arbiscan.io'),
    icon: 'arb-testnet-bg',
  }),
  evmTestnet(280, 'zkSync Alpha Testnet', Layer2, 'ETH', {
    rpc: 'https://zksync2-testnet.zksync.dev',
    explorer: explorer('zkSync Explorer', 'https://goerli.explorer.zksync.io'),
    icon: 'zksync-testnet-bg',
  }),
  evm(1666600000, 'Harmony', EVM, 'ONE', {
    rpc: 'https://api.harmony.one',
    explorer: explorer('Harmony Explorer', 'https://explorer.harmony.one'),
    icon: 'harmony-bg',
  }),
  evm(8217, 'Klaytn', Layer2, 'KAIA', {
    rpc: 'https://public-en.node.kaia.io',
    explorer: explorer('Klaytn Scope', 'https://scope.klaytn.com'),
    icon: 'klaytn-bg',
  }),
];

const byCaip2 = new Map(networks.map((network) => [network.caip2, network]));

/** How a network is called and whether its coins are worth something; nothing for a network that others list. */
export function getBuiltInNames(caip2: string): Pick<BuiltInNetwork, 'chainName' | 'network'> | undefined {
  const known = byCaip2.get(caip2);
  return known && { chainName: known.chainName, network: known.network };
}

/** What the coin of a network is called; nothing for a network that others list. */
export const getBuiltInSymbol = (caip2: string | null): string | undefined =>
  byCaip2.get(caip2 ?? '')?.nativeCurrency?.symbol;
