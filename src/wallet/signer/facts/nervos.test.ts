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
