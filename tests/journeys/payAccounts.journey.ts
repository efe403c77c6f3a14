import { bytesToHex } from '@noble/hashes/utils';
import { payCosmos } from '../../local/services/cosmos';
import type { State } from '../../local/services/state';
import { paySubstrate } from '../../local/services/substrate';
import { payTezos } from '../../local/services/tezos';
import { payTron } from '../../local/services/tron';
import { decodeSS58 } from '../../src/base/addresses/addressCodecs';
import { type PaidChain, payOnChain, stranger } from './chains';
import { journey } from './phone';

const substrateChain = (
  chainType: 'KUSAMA' | 'POLKADOT',
  symbol: string,
  decimal: number,
  receiver: string,
): PaidChain => {
  const readFree = ({ substrate }: State, address: string) =>
    substrate.accounts.get(`${chainType} ${bytesToHex(decodeSS58(address))}`)?.free ?? 0n;
  return {
    chainType,
    symbol,
    decimal,
    receiver,
    give: (state, payer) => paySubstrate(state, chainType, payer, 20n * 10n ** BigInt(decimal)),
    read: (state, payer, to) => ({ payer: readFree(state, payer), receiver: readFree(state, to) }),
    amount: '1.25',
    tooMuch: { amount: '20', problem: `Not enough ${symbol}.` },
    stranger,
    spoil: () => '',
    rest: 0n,
  };
};

const chains: PaidChain[] = [
  {
    chainType: 'COSMOS',
    symbol: 'muon',
    decimal: 6,
    receiver: 'cosmos1qypqxpq9qcrsszg2pvxq6rs0zqg3yyc5lzv7xu',
    give: (state, payer) => payCosmos(state, payer, 5_000_000n, 'umuon'),
    read({ cosmos }, payer, receiver) {
      const readCoins = (address: string) => cosmos.accounts.get(address)?.coins.get('umuon') ?? 0n;
      return { payer: readCoins(payer), receiver: readCoins(receiver) };
    },
    amount: '1.500001',
    tooMuch: { amount: '6', problem: 'Not enough muon.' },
    stranger,
    spoil: () => '',
    rest: 0n,
  },
  {
    chainType: 'TEZOS',
    symbol: 'XTZ',
    decimal: 6,
    receiver: 'tz1VSUr8wwNhLAzempoch5d6hLRiTh8Cjcjb',
    give(state, payer) {
      payTezos(state, payer, 5_000_000);
      payTezos(state, 'tz1VSUr8wwNhLAzempoch5d6hLRiTh8Cjcjb', 1);
    },
    read({ tezos }, payer, receiver) {
      const readBalance = (address: string) => BigInt(tezos.accounts.get(address)?.balance ?? 0);
      return { payer: readBalance(payer), receiver: readBalance(receiver) };
    },
    amount: '1.500001',
    tooMuch: { amount: '5', problem: 'Not enough funds.' },
    stranger,
    spoil: () => '',
    rest: 0n,
  },
  {
    chainType: 'TRON',
    symbol: 'TRX',
    decimal: 6,
    receiver: 'TLBaRhANQoJFTqre9Nf1mjuwNWjCJeYqUL',
    give(state, payer) {
      payTron(state, payer, 5_000_000);
      payTron(state, 'TLBaRhANQoJFTqre9Nf1mjuwNWjCJeYqUL', 1);
    },
    read({ tron }, payer, receiver) {
      const readBalance = (address: string) => BigInt(tron.accounts.get(address)?.balance ?? 0);
      return { payer: readBalance(payer), receiver: readBalance(receiver) };
    },
    amount: '1.500001',
    tooMuch: { amount: '5.1', problem: 'Not enough TRX.' },
    stranger,
    spoil: () => '',
    rest: 0n,
  },
  substrateChain('KUSAMA', 'KSM', 12, 'HNZata7iMYWmk5RvZRTiAsSDhV8366zq2YGb3tLH5Upf74F'),
  substrateChain('POLKADOT', 'DOT', 10, '15oF4uVJwmo4TdGW7VfQxNLavjCXviqxT9S1MgbjMNHr6Sp5'),
];

journey.for(chains)('$symbol', async (chain, { phone }) => payOnChain(phone, chain));
