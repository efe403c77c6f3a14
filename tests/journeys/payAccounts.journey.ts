/*
 * Runs the shared journey payOnChain over chains that keep a balance per account. An entry says
 * how the payer gets money, how both balances are read back, which amounts are typed and which
 * message a refused payment must show. The functions of an entry work on the same state of the
 * local services: give adds to it, read looks at it and spoil changes it so that a payment no
 * longer fits.
 */
import { bytesToHex } from '@noble/hashes/utils.js';
import { payCosmos } from '../../local/services/cosmos';
import type { State } from '../../local/services/state';
import { paySubstrate, reserveSubstrate } from '../../local/services/substrate';
import { payTezos } from '../../local/services/tezos';
import { payTron } from '../../local/services/tron';
import { decodeSS58 } from '../../src/base/addresses/addressCodecs';
import { type PaidChain, payOnChain, stranger } from './chains';
import { EOS_PAYER, EOS_RECEIVER, makeEosWallet, readEos } from './eos';
import { journey } from './phone';

const TRON_RECEIVER = 'TLBaRhANQoJFTqre9Nf1mjuwNWjCJeYqUL';
const TEZOS_RECEIVER = 'tz1VSUr8wwNhLAzempoch5d6hLRiTh8Cjcjb';

function substrateChain(
  chainType: 'KUSAMA' | 'POLKADOT',
  symbol: string,
  decimal: number,
  receiver: string,
  /** What must stay beside a reserve. */
  rest = 0n,
): PaidChain {
  // The key is the chain and the decoded address bytes in hex, since the same bytes are written as
  // a different address on each SS58 network.
  const find = ({ substrate }: State, address: string) =>
    substrate.accounts.get(`${chainType} ${bytesToHex(decodeSS58(address))}`);
  return {
    chainType,
    symbol,
    decimal,
    receiver,
    // Pays in 20 whole coins, for KSM 20 * 10^12 = 20000000000000 units. The 20 of tooMuch is thus
    // the whole balance, with nothing over for the fee.
    give(state, payer) {
      paySubstrate(state, chainType, payer, 20n * 10n ** BigInt(decimal));
      // One further unit is paid in and then reserved. KSM has a rest and so covers an account
      // with a reserve, while DOT, with the default of 0n, goes without.
      if (rest) {
        paySubstrate(state, chainType, payer, 1n);
        reserveSubstrate(state, chainType, payer, 1n);
      }
    },
    read: (state, payer) => ({
      payer: find(state, payer)?.free ?? 0n,
      receiver: find(state, receiver)?.free ?? 0n,
    }),
    amount: '2.5',
    secondAmount: '1.25',
    tooMuch: { amount: '20', problem: `Not enough ${symbol}.` },
    stranger,
    fee: { field: 'Tip', typed: '0.125' },
    // Moves the nonce on as if another payment had come first, so one that was prepared with the
    // earlier nonce is outdated.
    spoil(state, payer) {
      const account = find(state, payer);
      if (account) account.nonce += 1;
      return 'server: (1010)Transaction is outdated';
    },
    rest,
  };
}

const tron: PaidChain = {
  chainType: 'TRON',
  symbol: 'TRX',
  decimal: 6,
  receiver: TRON_RECEIVER,
  give(state, payer) {
    // With six decimals the 50,000,000 units are 50 TRX, just less than the 50.1 of tooMuch.
    payTron(state, payer, 50_000_000, 9_000_000n, 9_000n);
    // One unit gives the receiver an account before the payment reaches it.
    payTron(state, TRON_RECEIVER, 1);
  },
  read: ({ tron: { accounts } }, payer, receiver) => ({
    payer: BigInt(accounts.get(payer)?.balance ?? 0),
    receiver: BigInt(accounts.get(receiver)?.balance ?? 0),
  }),
  amount: '1.500001',
  secondAmount: '2',
  tooMuch: { amount: '50.1', problem: 'Not enough TRX.' },
  stranger,
  // A Tron transaction refers to a recent block; once the branch has moved on, that reference
  // doesn't match any more.
  spoil: (state) => {
    state.tron.branch += 1;
    return 'server: TAPOS ERROR : Tapos check error.';
  },
  // For the third payment of a day, whose bytes are no longer free.
  isFeeUnnamed: true,
  rest: 0n,
};

/**
 * Takes give, spoil and the receiver from the TRX entry, and reads the token's balance from the
 * given field of the same accounts. The amount 1.501 has three decimals so that it suits both
 * tokens: 1501000 units of USDT and 1501 of BITS.
 */
const tronToken = (symbol: string, decimal: number, field: 'dollars' | 'bits'): PaidChain => ({
  ...tron,
  symbol,
  decimal,
  // Energy, which the form doesn't count in coins, is all that they can cost.
  feeCoin: { symbol: 'TRX', decimal: 6, sum: () => 0n },
  read: ({ tron: { accounts } }, payer, receiver) => ({
    payer: accounts.get(payer)?.[field] ?? 0n,
    receiver: accounts.get(receiver)?.[field] ?? 0n,
  }),
  tooMuch: { amount: '9.001', problem: `Not enough ${symbol}.` },
  amount: '1.501',
});

const chains: PaidChain[] = [
  {
    chainType: 'COSMOS',
    symbol: 'muon',
    wallet: 'ATOM',
    decimal: 6,
    receiver: 'cosmos1qypqxpq9qcrsszg2pvxq6rs0zqg3yyc5lzv7xu',
    // These are 5 muon at six decimals, so the 6 of tooMuch can't be paid.
    give: (state, payer) => payCosmos(state, payer, 5_000_000n, 'umuon'),
    read({ cosmos }, payer, receiver) {
      const readCoins = (address: string) => cosmos.accounts.get(address)?.coins.get('umuon') ?? 0n;
      return { payer: readCoins(payer), receiver: readCoins(receiver) };
    },
    amount: '1.500001',
    tooMuch: { amount: '6', problem: 'Not enough muon.' },
    stranger,
    fee: { level: 'FASTEST', field: 'GasPrice', typed: '0.00000005' },
    // The message expects 2 and got 1, so it fits only if the account's sequence stands at 1
    // before this step.
    spoil({ cosmos }, payer) {
      const account = cosmos.accounts.get(payer);
      if (account) account.sequence += 1;
      return 'server: account sequence mismatch, expected 2, got 1: incorrect account sequence';
    },
    rest: 0n,
  },
  {
    chainType: 'TEZOS',
    symbol: 'XTZ',
    decimal: 6,
    receiver: TEZOS_RECEIVER,
    // The payer gets 5 XTZ, exactly what tooMuch types: the amount alone would fit, and only the
    // miner fee makes it too much.
    give(state, payer) {
      payTezos(state, payer, 5_000_000);
      payTezos(state, TEZOS_RECEIVER, 1);
    },
    read: ({ tezos: { accounts } }, payer, receiver) => ({
      payer: BigInt(accounts.get(payer)?.balance ?? 0),
      receiver: BigInt(accounts.get(receiver)?.balance ?? 0),
    }),
    amount: '1.500001',
    tooMuch: { amount: '5', problem: 'Not enough balance for the amount and the miner fee.' },
    stranger,
    spoil({ tezos }, payer) {
      const account = tezos.accounts.get(payer);
      if (account) account.counter += 1;
      return 'server: Your last transaction is not confirmed yet. Please try again later.';
    },
    rest: 0n,
  },
  {
    chainType: 'EOS',
    symbol: 'EOS',
    wallet: 'Alice',
    decimal: 4,
    receiver: EOS_RECEIVER,
    makeWallet: makeEosWallet,
    tip: 'Manage your EOS resources here.',
    // Nothing is paid in here, and the payer argument of read isn't used: both balances are those
    // of two fixed accounts.
    give: () => {},
    read: (state) => ({ payer: readEos(state, EOS_PAYER), receiver: readEos(state, EOS_RECEIVER) }),
    amount: '1.5001',
    secondAmount: '2',
    tooMuch: { amount: '10.1', problem: 'Not enough EOS.' },
    stranger: { address: 'carol1234512', problem: 'Recipient Address: Account name does not exist' },
    spoil: () => '',
    isRecordWhole: true,
    rest: 0n,
  },
  tron,
  tronToken('USDT', 6, 'dollars'),
  tronToken('BITS', 3, 'bits'),
  substrateChain('KUSAMA', 'KSM', 12, 'HNZata7iMYWmk5RvZRTiAsSDhV8366zq2YGb3tLH5Upf74F', 400_000_000n),
  substrateChain('POLKADOT', 'DOT', 10, '15oF4uVJwmo4TdGW7VfQxNLavjCXviqxT9S1MgbjMNHr6Sp5'),
];

// Each chain is a test with a phone and local network of its own, so a state that was spoiled for
// one can't disturb the next.
journey.for(chains)('$symbol', async (chain, { phone }) => payOnChain(phone, chain));
