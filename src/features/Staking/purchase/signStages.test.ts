import { beforeEach, describe, expect, it, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { dispatch } from '@/store/storeAccessor';
import { selectAllTxs } from '@/store/transactions/txSelectors';
import { ALICE, mainnet, startWalletStore } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { Toast } from '@/ui/toast/Toast';
import { findPayments } from '@/wallet/signer/facts/facts';
import { readFactsOffline } from '@/wallet/signer/facts/readFacts';
import { makeValidator } from '../../../../local/services/staking';
import { stakingProviderClient as provider } from '../stakingProviderClient';
import { MAINNET_CONTRACT_ADDRESS } from './depositData';
import { type DepositRequest, sealDeposit } from './depositSigning';
import { genSignFlowStages } from './signStages';

const HASH = `0x${'12'.repeat(32)}`;

const node = vi.hoisted(() => ({ send: vi.fn(), isHeld: false as boolean | undefined, nonce: 7 }));
const askToPayAgain = vi.hoisted(() => vi.fn());
vi.mock('@/features/Transfer/transferRules', () => ({ askToPayAgain }));
vi.mock('@/chains/ethereum/client', async (load) => ({
  ...(await load<object>()),
  createEthereumClient: () => ({
    sendRawTransaction: node.send,
    getNonce: async () => node.nonce,
    async getTransaction(hash: string) {
      if (node.isHeld === undefined) throw new Error('offline');
      return node.isHeld ? { hash } : null;
    },
  }),
}));
vi.mock('./eth2Wallet', () => ({
  getAssetToken: () => ({ address: ADDRESS_ETH, symbol: 'ETH', balance: `2000${'0'.repeat(18)}` }),
}));
vi.mock('./depositSigning', async (load) => ({
  ...(await load<object>()),
  sign: async ({ shown }: DepositRequest) => ({
    payment: findPayments(readFactsOffline(shown))[0],
    ...{
      sign: 'abcd',
      hash: `0x${'12'.repeat(32)}`,
      type: 2,
      nonce: 7,
      gas: '100000',
      fee: '3000000000000000',
    },
    ...{ maxFeePerGas: '30000000000', maxPriorityFeePerGas: '2000000000' },
  }),
}));

const credential = `00${'aa'.repeat(31)}`;
const [one, two, three] = [makeValidator(credential), makeValidator(credential), makeValidator(credential)];
const foreign = makeValidator(`00${'bb'.repeat(31)}`);

const bill = { amount: '1024', address: ALICE, fee: '0.003' };
const stages = genSignFlowStages({
  ...{ ...bill, password: 'secret', validatorCount: 2, payingDays: 360 },
  ...{ deposit: sealDeposit(bill, 1), chainId: 1, hasBalance: async () => true },
});
const run = (stage: number, previous: unknown) => stages[stage]?.handler({ quit: () => {} }, previous);

describe('waits for validators', () => {
  const order = { orderId: '7', withdrawCredential: credential };

  it.each([
    ['all are there', [[], [one], [one, two]], undefined],
    ['there are too many', [[one, two, three]], 'invalid_response'],
    ['one is named twice', [[one, one]], 'invalid_response'],
    ['one belongs to somebody else', [[one, foreign]], 'withdrawal_credentials_dosent_match'],
  ])('until %s', async (_case, answers, problem) => {
    vi.useFakeTimers();
    const ask = vi.spyOn(provider, 'queryOrderById').mockReset();
    for (const assignedValidators of answers) ask.mockResolvedValueOnce({ orderId: '7', assignedValidators });
    const waiting = run(2, order);
    const outcome = problem
      ? expect(waiting).rejects.toThrow(problem)
      : expect(waiting).resolves.toEqual({ orderId: '7', assignedValidators: [one, two] });
    await vi.advanceTimersByTimeAsync(5000);
    await outcome;
    expect(ask).toHaveBeenCalledTimes(answers.length);
    vi.useRealTimers();
  });
});

describe('sends the deposit', () => {
  const opened: unknown[] = [];
  const warnings = vi.spyOn(Toast, 'show');

  beforeEach(() => {
    startWalletStore();
    dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: ALICE }, network: mainnet }));
    opened.length = 0;
    warnings.mockReset();
    vi.spyOn(NavigationService, 'pop').mockReturnValue();
    vi.spyOn(NavigationService, 'navigateWithoutThrottle').mockImplementation((to) => void opened.push(to));
    // A provider that has gone silent must not make a paid deposit look like a failed one.
    for (const name of ['getBalance', 'getAPY', 'getValidatorsByOrderId'] as const) {
      vi.spyOn(provider, name).mockRejectedValue(new Error('silent'));
    }
  });

  const refuse = (message: string) => async () => {
    throw new Error(message);
  };

  it.each([
    ['takes it', async () => HASH, false, 1, 0],
    ['has it since an earlier try', refuse('already known'), false, 1, 0],
    ['has mined it since an earlier try', refuse('nonce too low'), true, 1, 0],
    ['refuses it', refuse('max fee per gas less than block base fee'), false, 0, 1],
    ['gives no answer', refuse('Network Error'), undefined, 1, 1],
  ])('to a node that %s', async (_case, answer, isHeld, recordCount, warningCount) => {
    const isUnpaid = recordCount === 0;
    const report = vi.spyOn(provider, 'createTx').mockReset().mockRejectedValue(new Error('silent'));
    node.isHeld = isHeld;
    const recordsAtSending: number[] = [];
    node.send.mockReset().mockImplementation(() => {
      recordsAtSending.push(selectAllTxs().length);
      return answer();
    });
    await run(3, { orderId: '7', assignedValidators: [one, two] });

    expect(recordsAtSending[0]).toBe(1);
    const records = selectAllTxs();
    expect(records).toHaveLength(recordCount);
    for (const record of records) {
      expect(record).toMatchObject({
        txHash: HASH,
        status: 'PENDING',
        nonce: 7,
        amount: `1024${'0'.repeat(18)}`,
      });
      expect(record.rawTx).toBeUndefined();
    }
    expect(warnings).toHaveBeenCalledTimes(warningCount);
    expect(report).toHaveBeenCalledWith(
      expect.objectContaining({
        ...{ orderId: '7', amount: `1024${'0'.repeat(18)}`, txHash: HASH },
        ...{ fromAddress: ALICE, toAddress: MAINNET_CONTRACT_ADDRESS, maxFeePerGas: 30_000_000_000 },
      }),
    );
    expect(opened).toMatchObject([
      { screen: 'StakingETH2' },
      {
        screen: 'OrderDetail',
        passProps: { order: { id: '7', hash: HASH, amount: '1024' }, validators: [], isUnpaid },
      },
    ]);
  });

  it('asks before it pays again what a node has refused, when the nonce is taken nonetheless', async () => {
    const order = { orderId: '7', assignedValidators: [one, two] };
    Object.assign(node, { isHeld: false, nonce: 7 });
    node.send.mockReset().mockRejectedValue(new Error('max fee per gas less than block base fee'));
    await run(3, order);
    await run(3, order);
    expect(askToPayAgain).not.toHaveBeenCalled();

    node.nonce = 8;
    node.send.mockReset().mockResolvedValue(HASH);
    askToPayAgain.mockResolvedValueOnce(false);
    await expect(run(3, order)).rejects.toThrow(/canceled/i);
    expect(node.send).not.toHaveBeenCalled();

    askToPayAgain.mockResolvedValueOnce(true);
    await run(3, order);
    await run(3, order);
    expect(askToPayAgain).toHaveBeenCalledTimes(2);
    expect(node.send).toHaveBeenCalledTimes(2);
  });
});
