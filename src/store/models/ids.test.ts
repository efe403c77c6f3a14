import { expect, test } from 'vitest';
import { dispatch } from '@/store/storeAccessor';
import { polygon, startWalletStore } from '@/store/wallets/testStore';
import { createWallet, switchCurrentWallet } from '@/store/wallets/walletActions';
import { genAllowancePendingId, genAssetTokenId, genNextTxId, genTxId, genWalletId, hyphen } from './ids';

const CHECKSUMMED = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';
const LOWER = CHECKSUMMED.toLowerCase();

startWalletStore([polygon]);
dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: LOWER }, network: polygon }));
dispatch(switchCurrentWallet(`ETHEREUM-${CHECKSUMMED}`));

const tx = { chainId: 1, txHash: '0xh', contractAddress: '0xc', actionIndex: 7 };

test.each([
  ['parts that are 0 or false', hyphen('a', 0, '', null, undefined, false, 'b'), 'a-0-false-b'],
  ['wallet, lower case', genWalletId('ETHEREUM', LOWER), `ETHEREUM-${CHECKSUMMED}`],
  ['wallet, checksum', genWalletId('ETHEREUM', CHECKSUMMED), `ETHEREUM-${CHECKSUMMED}`],
  ['wallet of another chain', genWalletId('BITCOIN', 'mAbC'), 'BITCOIN-mAbC'],
  [
    'token on the current network',
    genAssetTokenId({ chainType: 'ETHEREUM', walletAddress: LOWER, tokenAddress: LOWER }),
    `ETHEREUM-137-${CHECKSUMMED}-${CHECKSUMMED}`,
  ],
  [
    'token without chain id',
    genAssetTokenId({ chainId: null, chainType: 'EOS', walletAddress: 'alice', tokenAddress: 'eosio.token' }),
    'EOS-alice-eosio.token',
  ],
  ['Ethereum send', genTxId({ ...tx, chainType: 'ETHEREUM', direction: 'SEND' }), 'ETHEREUM-1-0xh-0xc-SEND'],
  [
    'Ethereum receive',
    genTxId({ ...tx, chainType: 'ETHEREUM', direction: 'RECEIVE' }),
    'ETHEREUM-1-0xh-7-0xc-RECEIVE',
  ],
  ['EOS send', genTxId({ ...tx, chainType: 'EOS', direction: 'SEND' }), 'EOS-1-0xh-7-0xc-SEND'],
  ['Tron send', genTxId({ ...tx, chainType: 'TRON', direction: 'SEND' }), 'TRON-1-0xh-0xc-SEND'],
  [
    'newer transaction',
    genNextTxId({ caip2: 'eip155:1', walletAddress: '0xw', txHash: '0xh', tokenAddress: '0xt' }),
    'eip155:1:0xw-0xt-0xh',
  ],
  ['allowance', genAllowancePendingId('0xA', 'ZeroX', '0xB'), '0xa-zerox-0xb'],
])('%s', (_name, id, expected) => {
  expect(id).toBe(expected);
});
