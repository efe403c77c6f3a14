import { expect, test } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import type { Asset, Deed } from '@/wallet/signer/facts/facts';
import { describeDeed } from './describeDeed';

const [HOLDER, CONTRACT] = ['0x70997970C51812dc3A010C7d01b50e0d17dc79C8', `0x${'2'.repeat(40)}`];
const usdc: Asset = { symbol: 'USDC', decimal: 6, contract: CONTRACT };
const told: Asset = { ...usdc, toldBy: 'asker' };
const all = (2n ** 256n - 1n).toString();

test.each<[string, Deed, string[]]>([
  [
    'an allowance without end names the token',
    { kind: 'right', holder: HOLDER, asset: usdc, amount: all },
    ['unlimited USDC', HOLDER],
  ],
  [
    'so does one that ends',
    { kind: 'right', holder: HOLDER, asset: usdc, amount: '0', isEnd: true },
    ['0 USDC', HOLDER],
  ],
  [
    'an allowance for whoever comes first names nobody',
    { kind: 'right', holder: ADDRESS_ETH, asset: usdc, amount: all },
    ['unlimited USDC', 'unknown'],
  ],
  [
    'a piece of a collection that is for nobody any more',
    { kind: 'right', holder: ADDRESS_ETH, asset: { symbol: 'CATS', decimal: null }, amount: '42' },
    ['CATS #42', ADDRESS_ETH],
  ],
  [
    "a token that only the asker's side names stands there with its contract and its base units",
    { kind: 'payment', asset: told, amount: '1000000', to: HOLDER },
    ['1 USDC', `${CONTRACT}\n1000000`, HOLDER],
  ],
  [
    'the piece of a collection has no base units',
    { kind: 'payment', asset: { ...told, decimal: null }, amount: '1', tokenId: '7', to: HOLDER },
    ['USDC #7', CONTRACT, HOLDER],
  ],
  [
    'what is bought can be a token that calls itself like another one',
    {
      kind: 'trade',
      contract: HOLDER,
      sold: [{ asset: usdc, amount: '1000000' }],
      bought: [{ asset: { ...usdc, toldBy: 'contract' }, amount: '2000000' }],
      to: HOLDER,
    },
    ['1 USDC', '2 USDC', CONTRACT, HOLDER],
  ],
])('%s', (_name, deed, values) => {
  expect(describeDeed(deed, 'ETHEREUM').map(({ value }) => value)).toEqual(values);
});
