/*
 * Checks how a Tron payment is loaded when the account's history lists it, lacks it or fails. The
 * fallback is tested with a transaction whose hash really belongs to its bytes, because the loader
 * hashes those bytes and compares. The notice is wrong about sender, coin and amount on purpose,
 * so a value copied from it would show up in the expectations.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { ADDRESS_TRON } from '@/base/constants';
import { chainClients } from '@/chains/chainClients';
import { makeTronTransaction } from '@/chains/providers/tronTransactions';
import { createTronWebByProvider } from '@/chains/providers/tronWeb';
import { startWalletStore } from '@/store/wallets/testStore';
import { loadTx, type TxParams } from './loadTx';

const { TRON } = chainClients;
const [ALICE, BOB] = ['TLBaRhANQoJFTqre9Nf1mjuwNWjCJeYqUL', 'TWer2Ygk5TEheHp3TPuYeqxmB6SsGZmaL6'];
const { toHex } = createTronWebByProvider('').address;
/**
 * Tron's raw contracts hold addresses as hex, while the wallet and the expected results use the
 * base58 form.
 */
const parties = { owner_address: toHex(ALICE), to_address: toHex(BOB) };
const reference = {
  ref_block_bytes: '0001',
  ref_block_hash: '00'.repeat(8),
  expiration: 2_000,
  timestamp: 1_000,
};
const sent = makeTronTransaction('TransferContract', { ...parties, amount: 25_000_000 }, reference);

const notice: TxParams = {
  chainType: 'TRON',
  chainId: 195,
  address: BOB,
  txHash: sent.txID,
  direction: 'RECEIVE',
  sender: BOB,
  receiver: BOB,
  symbol: 'USDT',
  amount: '10000',
};

// By default the history is empty and the node knows the payment without a confirmed result, which
// means pending. Tests override just the answer they are about.
beforeEach(() => {
  startWalletStore();
  vi.spyOn(TRON, 'getTransactions').mockResolvedValue([]);
  vi.spyOn(TRON, 'getTransaction').mockResolvedValue(sent);
  vi.spyOn(TRON, 'getConfirmedTransaction').mockResolvedValue({});
});

test.each([
  [undefined, 'PENDING'],
  ['SUCCESS', 'SUCCESS'],
  ['OUT_OF_ENERGY', 'FAILED'],
])(
  'of a payment that no history lists the signed bytes tell; with the result %s it is %s',
  async (contractRet, status) => {
    vi.spyOn(TRON, 'getConfirmedTransaction').mockResolvedValue(
      contractRet ? { ret: [{ contractRet }] } : {},
    );
    // The amount is 25000000 with 6 decimals, so 25 TRX, and the raw timestamp of 1000
    // milliseconds becomes 1 second.
    expect(await loadTx(notice)).toMatchObject({
      ...{
        counterparty: ALICE,
        amount: '25000000',
        decimal: 6,
        symbol: 'TRX',
        contractAddress: ADDRESS_TRON,
      },
      ...{ direction: 'RECEIVE', timestamp: 1, status },
    });
    // Seen from the payer, the same bytes must name the payee as the counterparty.
    expect(await loadTx({ ...notice, address: ALICE, direction: 'SEND' })).toMatchObject({
      counterparty: BOB,
    });
  },
);

test('the node is asked also where no history answers', async () => {
  vi.spyOn(TRON, 'getTransactions').mockRejectedValue(new Error('offline'));
  expect(await loadTx(notice)).toMatchObject({ counterparty: ALICE, amount: '25000000' });
});

// In the second case one more byte changes the hash, so the bytes no longer belong to the txID. In
// the third the bytes are genuine, but the account asked for is not the payee.
test.each<[string, object, object]>([
  ['the node does not know it', {}, {}],
  ['the node tells of another one', { ...sent, raw_data_hex: `${sent.raw_data_hex}00` }, {}],
  ['it pays somebody else', sent, { address: ALICE }],
])('a notice alone shows nothing: %s', async (_, told, fields) => {
  vi.spyOn(TRON, 'getTransaction').mockResolvedValue(told);
  await expect(loadTx({ ...notice, ...fields })).rejects.toThrow('tx_detail_fetch_data_fail');
});

test('a received token that the wallet does not hold is told by its address', async () => {
  const contractAddress = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';
  // The history's record has no unit, so the loader puts the contract's address in place of a
  // symbol.
  const told = {
    txHash: sent.txID,
    direction: 'RECEIVE',
    amount: '5',
    contractAddress,
    status: 'SUCCESS',
  } as const;
  vi.spyOn(TRON, 'getTransactions').mockResolvedValue({ txs: [told] });
  expect(await loadTx({ ...notice, contractAddress })).toMatchObject({
    symbol: contractAddress,
    amount: '5',
  });
});
