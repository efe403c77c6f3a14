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

export const DEFAULT_SYSTEM_CURRENCY = 'USD';
export const DEFAULT_SYSTEM_CURRENCIES = [{ unit: DEFAULT_SYSTEM_CURRENCY, symbol: '$' }];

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
export const TRANSFER_FROM_METHOD_ID = '0x23b872dd';
export const SET_APPROVAL_FOR_ALL_METHOD_ID = '0xa22cb465';
export const SAFE_TRANSFER_FROM_METHOD_ID = '0x42842e0e';
export const ERC1155_TRANSFER_METHOD_ID = '0xf242432a';
/** The same with data for the receiver. */
export const SAFE_TRANSFER_WITH_DATA_METHOD_ID = '0xb88d4fde';
export const ERC1155_BATCH_TRANSFER_METHOD_ID = '0x2eb2c2d6';
export const TRANSFER_AND_CALL_METHOD_ID = '0x4000aea0';
export const APPROVE_AND_CALL_METHOD_ID = '0xcae9ca51';
export const TRANSFER_FROM_AND_CALL_METHOD_ID = '0xc1d34b89';
/** The same three without data for the receiver. */
export const PLAIN_TRANSFER_AND_CALL_METHOD_ID = '0x1296ee62';
export const PLAIN_APPROVE_AND_CALL_METHOD_ID = '0x3177029f';
export const PLAIN_TRANSFER_FROM_AND_CALL_METHOD_ID = '0xd8fbe994';
export const ERC777_SEND_METHOD_ID = '0x9bd9bbc6';
/** So DAI also calls "transfer" and "transferFrom". */
export const PUSH_METHOD_ID = '0xb753a98c';
export const MOVE_METHOD_ID = '0xbb35783b';
export const AUTHORIZE_OPERATOR_METHOD_ID = '0x959b8c3f';
export const PERMIT2_APPROVE_METHOD_ID = '0x87517c45';
/** Lets somebody borrow from Aave at the account's expense. */
export const APPROVE_DELEGATION_METHOD_ID = '0xc04a8a10';
/** So Morpho and Compound let somebody manage all that an account holds there. */
export const SET_AUTHORIZATION_METHOD_ID = '0xeecea000';
export const ALLOW_METHOD_ID = '0x110496e5';
/** Whoever owns a contract of the account, such as DeFi Saver's, has what lies in it. */
export const SET_OWNER_METHOD_ID = '0x13af4035';
/** So any contract gets another owner. */
export const TRANSFER_OWNERSHIP_METHOD_ID = '0xf2fde38b';
/** So Lido's stETH also calls "transfer", in shares. */
export const TRANSFER_SHARES_METHOD_ID = '0x8fcb4e5b';
/** Aave's, and those of vaults: somebody can be named who gets what is taken out. */
export const AAVE_WITHDRAW_METHOD_ID = '0x69328dec';
export const VAULT_WITHDRAW_METHOD_ID = '0xb460af94';
export const VAULT_REDEEM_METHOD_ID = '0xba087652';
export const MULTICALL_METHOD_ID = '0xac9650d8';
/** So a Safe, an account of several owners, gets another one, and a contract that needs none of them. */
export const ADD_OWNER_METHOD_ID = '0x0d582f13';
export const SWAP_OWNER_METHOD_ID = '0xe318b52b';
export const ENABLE_MODULE_METHOD_ID = '0x610b5925';
export const SET_FALLBACK_HANDLER_METHOD_ID = '0xf08a0323';
/** So one of its owners has it do something, or agrees with a hash. */
export const EXECUTE_METHOD_ID = '0x6a761202';
export const APPROVE_HASH_METHOD_ID = '0xd4d9bdcd';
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
