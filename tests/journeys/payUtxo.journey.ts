/*
 * Runs payOnChain over chains whose money lies in separate coins or cells, and over Filecoin,
 * which keeps accounts. A balance on the former is a sum over a list in the local services' state,
 * told apart by who can spend each piece. coinChain builds the entries of the Bitcoin-like chains,
 * and the token entry reuses it because its fee is paid in Bitcoin. The spoil functions take a
 * piece away or move a nonce on, so that a payment is refused.
 */
import { bytesToHex } from '@noble/hashes/utils.js';
import { payBitcoin, payOmni, readOmniBalance } from '../../local/services/bitcoin';
import { payFilecoin } from '../../local/services/filecoin';
import { payNervos } from '../../local/services/nervos';
import type { State } from '../../local/services/state';
import { toCashAddress } from '../../src/base/addresses/cashAddress';
import { scriptToShortAddress, addressToScript as toLock } from '../../src/chains/nervos/scripts';
import { addressToScript, type BitcoinLike } from '../../src/native/keyStore/chains/bitcoinAddress';
import { type PaidChain, payOnChain, stranger } from './chains';
import { journey } from './phone';

const RECEIVER = 'mipcBbFg9gMiCh81Kj8tqqdgoZub1ZJRfn';
const RATE = { level: 'FASTEST', field: 'Fee rate', typed: '7' };

const sum = (coins: { amount: number }[]) => coins.reduce((total, { amount }) => total + BigInt(amount), 0n);

const coinChain = (chainType: BitcoinLike, symbol: string, receiver = RECEIVER): PaidChain => ({
  chainType,
  symbol,
  decimal: 8,
  receiver,
  // The three coins make 0.75000001. The first amount of 0.45000001 is more than the largest of
  // them, so at least two must be joined, and 0.76 is more than all together.
  give: (state, payer) => {
    for (const amount of [40_000_000, 30_000_000, 5_000_001]) payBitcoin(state, chainType, payer, amount);
  },
  // All coins that aren't the receiver's are the wallet's: its change goes to further addresses of its own.
  read({ bitcoin: { coins } }) {
    // Coins carry a script and no address, so the receiver's address is turned into its script to
    // be compared.
    const script = bytesToHex(addressToScript(chainType, 'TESTNET', receiver));
    return {
      payer: sum(coins.filter((coin) => coin.script !== script)),
      receiver: sum(coins.filter((coin) => coin.script === script)),
    };
  },
  amount: '0.45000001',
  secondAmount: '0.01',
  tooMuch: { amount: '0.76', problem: `Not enough ${symbol}.` },
  stranger,
  fee: RATE,
  // Another device of the user has spent the coin.
  spoil({ bitcoin }) {
    // Removes the head of the shared list, so the refusal comes only if the payment spends that
    // very coin.
    bitcoin.coins.shift();
    return 'server: bad-txns-inputs-missingorspent';
  },
  rest: 0n,
});

/** Can't be divided. */
const TICKET = { propertyId: 41, symbol: 'TICKET', decimal: 0 };

/**
 * Fee rate and spoil stay those of Bitcoin, since a token payment spends Bitcoin coins as well.
 */
const omni: PaidChain = {
  ...coinChain('BITCOIN', 'TICKET'),
  decimal: 0,
  give(state, payer) {
    // The change goes to other addresses, from which no tokens can be sent.
    for (let count = 0; count < 5; count += 1) payBitcoin(state, 'BITCOIN', payer, 100_000);
    // Of 12 tickets, 7 and then 2 are sent, which leaves 3; 13 are too many.
    payOmni(state, payer, TICKET, 12n);
  },
  // Counts tickets only. The Bitcoin that pays the fee is summed apart, through feeCoin.
  read: (state: State, payer, receiver) => ({
    payer: readOmniBalance(state, payer, TICKET),
    receiver: readOmniBalance(state, receiver, TICKET),
  }),
  feeCoin: { symbol: 'BTC', decimal: 8, sum: ({ bitcoin }) => sum(bitcoin.coins) },
  amount: '7',
  secondAmount: '2',
  tooMuch: { amount: '13', problem: 'Not enough TICKET.' },
};

const CKB_RECEIVER = scriptToShortAddress({ args: `0x${'12'.repeat(20)}` }, false);
const FIL_RECEIVER = 't1abjxfbp274xpdqcpuaykwkfb43omjotacm2p3za';

const chains: PaidChain[] = [
  coinChain('BITCOIN', 'BTC'),
  coinChain('LITECOIN', 'LTC'),
  {
    ...coinChain('BITCOINCASH', 'BCH', toCashAddress(RECEIVER)),
    stranger: { ...stranger, problem: 'The Bitcoin Cash address is not valid.' },
  },
  omni,
  {
    chainType: 'NERVOS',
    symbol: 'CKB',
    decimal: 8,
    receiver: CKB_RECEIVER,
    give: (state, payer) => {
      // These amounts are in whole CKB and make 650.00000001, so 651 can't be paid.
      for (const amount of [150, 200.00000001, 300]) payNervos(state, payer, amount);
    },
    read({ nervos: { cells } }, payer, receiver) {
      // A cell belongs to an address when the args of their locks are equal; no other part of the
      // lock is compared.
      const sumOf = (address: string) =>
        cells
          .filter(({ lock }) => lock.args === toLock(address).args)
          .reduce((total, { capacity }) => total + capacity, 0n);
      return { payer: sumOf(payer), receiver: sumOf(receiver) };
    },
    amount: '211.5',
    secondAmount: '61',
    tooMuch: { amount: '651', problem: 'Not enough CKB.' },
    stranger,
    fee: { ...RATE, typed: '0.00001234' },
    spoil: ({ nervos }) => {
      // Sorts a copy, because sort works in place and would reorder the shared cells. The
      // difference of two bigints is made a number, as a comparator must return one.
      const [smallest] = [...nervos.cells].sort((one, other) => Number(one.capacity - other.capacity));
      nervos.cells = nervos.cells.filter((cell) => cell !== smallest);
      return 'A previous CKB transaction is not confirmed yet. Please try again later.';
    },
    rest: 0n,
  },
  {
    chainType: 'FILECOIN',
    symbol: 'FIL',
    decimal: 18,
    receiver: FIL_RECEIVER,
    // These are 5 FIL, and tooMuch types the same 5, so only the miner fee is lacking. The last
    // digit of 1.500000000000000001 is a single unit, which a floating-point number would lose.
    give: (state, payer) => payFilecoin(state, payer, 5n * 10n ** 18n),
    read: ({ filecoin: { accounts } }, payer, receiver) => ({
      payer: accounts.get(payer)?.balance ?? 0n,
      receiver: accounts.get(receiver)?.balance ?? 0n,
    }),
    amount: '1.500000000000000001',
    secondAmount: '0.5',
    tooMuch: { amount: '5', problem: 'Not enough balance for the amount and the miner fee.' },
    stranger,
    fee: { ...RATE, typed: '0.000000345' },
    // The balance stays as it is, so the refusal can only be due to the nonce.
    spoil: ({ filecoin }, payer) => {
      const account = filecoin.accounts.get(payer);
      if (account) account.nonce += 1;
      return 'server: Another transaction with this number (nonce) is already confirmed. Please try again.';
    },
    isFeeLimit: true,
  },
];

journey.for(chains)('$symbol', async (chain, { phone }) => payOnChain(phone, chain));
