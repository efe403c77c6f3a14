import { type ChainType, chainTypes } from '@/base/chainTypes';

export * from '@/base/buildConfig';

/** Time-out of a backend request in milliseconds. */
export const TIMEOUT = 10000;
export const REQUEST_SILENT = false;
/** Version of the script bundle: the third field of the client version string. */
export const CODEPUSH_VERSION = '77';

export const ETHEREUM_BLOCK_GAS_LIMIT = 20000000;
export const ETHEREUM_DEFAULT_GAS_LIMIT = 21000;
export const NFT_DEFAULT_GAS = '220000';

export const IOS_SIMULATOR_PUSH_TOKEN = 'iOS Simulator';
export const ANDROID_EMULATOR_PUSH_TOKEN = 'Android Simulator';

export const HIDDEN_AMOUNT = '****';
export const AMOUNT_MAX_DECIMAL_PLACES = 4;
export const PRICE_MAX_DECIMAL_PLACES = 6;

/** Selector of balanceOf, without "0x". */
export const HEX_OF_BALANCE_OF = '70a08231';
export const TRANSFER_METHOD = 'transfer(address,uint256)';
export const TRANSFER_METHOD_ID = '0xa9059cbb';
export const APPROVE_METHOD_ID = '0x095ea7b3';
export const INCREASE_ALLOWANCE_METHOD_ID = '0x39509351';
export const DECREASE_ALLOWANCE_METHOD_ID = '0xa457c2d7';
export const INCREASE_APPROVAL_METHOD_ID = '0xd73dd623';
export const DECREASE_APPROVAL_METHOD_ID = '0x66188463';
export const UNLIMITED_APPROVE_VALUE = `0x${'f'.repeat(64)}`;
export const SAFE_TRANSFER_FROM_METHOD = 'safeTransferFrom(address,address,uint256)';
export const SAFE_TRANSFER_FROM_METHOD_ID = '0x42842e0e';
export const CRYPTO_PUNKS_TRANSFER_METHOD = 'transferPunk(address,uint256)';
export const CRYPTO_PUNKS_TRANSFER_METHOD_ID = '0x8b72a2ec';

/** Begins the address of an Omni-layer token. */
export const OMNI_ID = 'omni';

/** Stand for a chain's native asset wherever a token address is expected. */
export const ADDRESS_ETH = '0x0000000000000000000000000000000000000000';
export const ADDRESS_BTC = '0x1111111111111111111111111111111111111111';
export const ADDRESS_LTC = 'ADDRESS_LTC';
export const ADDRESS_BCH = 'ADDRESS_BCH';
export const ADDRESS_TRON = '_';
export const ADDRESS_EOS = 'EOS@eosio.token';
export const ADDRESS_ATOM = 'uatom';
export const ADDRESS_ATOM_TESTNET = 'umuon';
export const ADDRESS_CKB = 'ADDRESS_CKB';
export const ADDRESS_KUSAMA = 'ADDRESS_KUSAMA';
export const ADDRESS_POLKADOT = 'ADDRESS_POLKADOT';
export const ADDRESS_FILECOIN = 'ADDRESS_FILECOIN';
export const ADDRESS_TEZOS = 'ADDRESS_TEZOS';

export type NativeToken = {
  chainType: ChainType;
  address: string;
  symbol: string;
  decimal: number;
  name: string;
  unit: string;
  logo: string;
  mode: 'system';
  visible: 'OPEN';
  isMain?: true;
  defaultGas?: number;
};

const native = (
  chainType: ChainType,
  symbol: string,
  address: string,
  decimal: number,
  icon: string,
  more: Partial<NativeToken> = { isMain: true },
): NativeToken => ({
  chainType,
  name: symbol,
  symbol,
  address,
  unit: symbol.toLowerCase(),
  decimal,
  logo: `icon.${icon}`,
  mode: 'system',
  visible: 'OPEN',
  ...more,
});

/** The native token of each chain family; staking keys (ETHEREUM2) hold none. */
export const DEFAULT_TOKEN_LIST: Record<Exclude<ChainType, 'ETHEREUM2'>, NativeToken> = {
  ETHEREUM: native(chainTypes.ETHEREUM, 'ETH', ADDRESS_ETH, 18, 'ethLogo', {
    isMain: true,
    unit: 'ether',
    defaultGas: ETHEREUM_DEFAULT_GAS_LIMIT,
  }),
  BITCOIN: native(chainTypes.BITCOIN, 'BTC', ADDRESS_BTC, 8, 'btcLogo'),
  LITECOIN: native(chainTypes.LITECOIN, 'LTC', ADDRESS_LTC, 8, 'ltcLogo'),
  BITCOINCASH: native(chainTypes.BITCOINCASH, 'BCH', ADDRESS_BCH, 8, 'bchLogo'),
  TRON: native(chainTypes.TRON, 'TRX', ADDRESS_TRON, 6, 'tronLogo'),
  EOS: native(chainTypes.EOS, 'EOS', ADDRESS_EOS, 0, 'eosLogo'),
  COSMOS: native(chainTypes.COSMOS, 'ATOM', ADDRESS_ATOM, 6, 'cosmosLogo'),
  NERVOS: native(chainTypes.NERVOS, 'CKB', ADDRESS_CKB, 8, 'ckbLogo', {}),
  KUSAMA: native(chainTypes.KUSAMA, 'KSM', ADDRESS_KUSAMA, 12, 'kusamaLogo', {}),
  POLKADOT: native(chainTypes.POLKADOT, 'DOT', ADDRESS_POLKADOT, 10, 'polkadotLogo', {}),
  FILECOIN: native(chainTypes.FILECOIN, 'FIL', ADDRESS_FILECOIN, 18, 'filecoinLogo', {}),
  TEZOS: native(chainTypes.TEZOS, 'XTZ', ADDRESS_TEZOS, 6, 'tezosLogo'),
};

/** The whole token list of a wallet on the Cosmos testnet. */
export const ATOM_TESTNET = native(chainTypes.COSMOS, 'muon', ADDRESS_ATOM_TESTNET, 6, 'cosmosLogo', {});
