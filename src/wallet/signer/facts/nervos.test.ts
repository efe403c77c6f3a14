import { expect, test } from 'vitest';
import { generateKpxInput, generateTx } from '@/chains/nervos/builder';
import { addressToScript, scriptToShortAddress } from '@/chains/nervos/scripts';
import { startWalletStore } from '@/store/wallets/testStore';
import { findPayments, formatPayment } from './facts';
import { readTestFacts } from './testFacts';

const [sender, receiver] = ['11', '22'].map((digits) =>
  scriptToShortAddress({ args: `0x${digits.repeat(20)}` }),
) as [string, string];

function build(change: (transaction: ReturnType<typeof generateTx>) => void = () => {}) {
  const cell = {
    capacity: '50000000000',
    lock: addressToScript(sender),
    txHash: `0x${'ab'.repeat(32)}`,
    index: 0,
    derivedPath: '0/0',
  };
  const outputs = [{ address: receiver, capacity: '20000000000' }];
  const inputTx = generateTx([cell], outputs, sender, 500, 1000);
  change(inputTx);
  const input = generateKpxInput(inputTx);
  const common = { chainType: 'NERVOS', address: sender, changeAddress: sender, network: 'MAINNET' };
  return { ...common, to: receiver, amount: '1', fee: '1', input, inputTx };
}

const type = { codeHash: `0x${'5e'.repeat(32)}`, hashType: 'type', args: `0x${'7a'.repeat(32)}` };
const describe = (request: object) =>
  findPayments(readTestFacts(request)).map((payment) => [formatPayment(payment), payment.to]);

test('a token that lies in an output is named beside the coins', () => {
  startWalletStore();
  expect(describe(build())).toEqual([['200 CKB', receiver]]);
  const withToken = build(({ outputs, outputsData }) => {
    if (outputs[0]) outputs[0].type = type;
    outputsData[0] = `0x0001${'00'.repeat(14)}`;
  });
  expect(describe(withToken)).toEqual([
    ['256 0x7a7a7a7...7a7a7a7a', receiver],
    ['200 CKB', receiver],
  ]);
});

test('a hash that stands for another transaction is refused', () => {
  const { inputTx } = build(({ outputs }) => {
    if (outputs[0]) outputs[0].capacity = '30000000000';
  });
  expect(() => readTestFacts({ ...build(), inputTx })).toThrow('invalid_tx');
});

const DAO = {
  ...{ codeHash: '0x82d76d1b75fe2fd9a27dfbaa65a039221a380d76c926f378d3f81cf3e7e13f2e', hashType: 'type' },
  args: '0x',
};
type Cells = ReturnType<typeof build>['inputTx'];
const read = (change: (transaction: Cells) => void) => {
  startWalletStore();
  return readTestFacts(build(change));
};

test('a deposit in the NervosDAO is no token, and only the chain knows what comes back of one', () => {
  const deposit = read(({ outputs, outputsData }) => {
    if (outputs[0]) Object.assign(outputs[0], { lock: addressToScript(sender), type: DAO });
    outputsData[0] = `0x${'00'.repeat(8)}`;
  });
  expect(deposit.deeds).toMatchObject([
    { kind: 'action', name: 'NervosDAO', rows: [['payment_amount', '200 CKB']] },
    { kind: 'payment', amount: '20000000000', to: sender },
  ]);
  const withdrawal = read(({ inputs, outputs }) => {
    if (inputs[0]) inputs[0].type = DAO;
    if (outputs[0]) outputs[0].capacity = '90000000000';
  });
  expect(withdrawal.fee).toBeUndefined();
});

test('tokens that no output carries on are named', () => {
  const facts = read(({ inputs }) => {
    if (inputs[0]) inputs[0].type = type;
  });
  expect(facts.deeds[1]).toMatchObject({ kind: 'action', rows: [['token', '0x7a7a7a7...7a7a7a7a']] });
});

test('the own key under another kind of lock is not the own address', () => {
  const facts = read(({ outputs }) => {
    if (outputs[1]) outputs[1].lock = { ...addressToScript(sender), hashType: 'data' };
  });
  expect(findPayments(facts).map(({ to }) => to)).toEqual([receiver, expect.not.stringMatching(sender)]);
});

test('what goes to the owner of another spent cell is a payment', () => {
  const facts = read(({ inputs, outputs }) => {
    const [cell] = inputs;
    const index = '0x1';
    if (cell)
      inputs.push({
        ...cell,
        previousOutput: { ...cell.previousOutput, index },
        lock: addressToScript(receiver),
      });
    if (outputs[1]) outputs[1].lock = addressToScript(receiver);
  });
  expect(findPayments(facts).map(({ to }) => to)).toEqual([receiver, receiver]);
});
