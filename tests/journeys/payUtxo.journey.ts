import { bytesToHex } from '@noble/hashes/utils';
import { payBitcoin } from '../../local/services/bitcoin';
import type { State } from '../../local/services/state';
import { addressToScript, type BitcoinLike } from '../../src/native/keyStore/chains/bitcoinAddress';
import { type PaidChain, payOnChain, stranger } from './chains';
import { journey } from './phone';

const sum = (coins: { amount: number }[]) => coins.reduce((total, { amount }) => total + BigInt(amount), 0n);

/** All coins that aren't the receiver's are the wallet's: its change goes to addresses of its own. */
const readCoins =
  (chainType: BitcoinLike) =>
  ({ bitcoin: { coins } }: State, _payer: string, receiver: string) => {
    const script = bytesToHex(addressToScript(chainType, 'TESTNET', receiver));
    return {
      payer: sum(coins.filter((coin) => coin.script !== script)),
      receiver: sum(coins.filter((coin) => coin.script === script)),
    };
  };

const coinChain = (chainType: BitcoinLike, symbol: string, receiver: string): PaidChain => ({
  chainType,
  symbol,
  decimal: 8,
  receiver,
  give: (state, payer) => {
    for (const amount of [40_000_000, 30_000_000, 5_000_001]) payBitcoin(state, chainType, payer, amount);
  },
  read: readCoins(chainType),
  amount: '0.45000001',
  tooMuch: { amount: '0.76', problem: `Not enough ${symbol}.` },
  stranger,
  spoil: () => '',
  rest: 0n,
});

const chains: PaidChain[] = [
  coinChain('BITCOIN', 'BTC', 'mipcBbFg9gMiCh81Kj8tqqdgoZub1ZJRfn'),
  coinChain('LITECOIN', 'LTC', 'mipcBbFg9gMiCh81Kj8tqqdgoZub1ZJRfn'),
];

journey.for(chains)('$symbol', async (chain, { phone }) => payOnChain(phone, chain));
