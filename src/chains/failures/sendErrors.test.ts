import { expect, test, vi } from 'vitest';
import { captureMessage } from '@/base/errorReporter';
import { showEnglish } from '@/i18n/testTexts';
import { t } from '@/i18n/translate';
import {
  handleMsg,
  matchBtcSendMsg,
  matchCosmosSendMsg,
  matchEthSendMsg,
  matchFilecoinSendMsg,
  matchNervosSendMsg,
  matchSubstrateSendMsg,
  matchTronSendMsg,
  reportTransactionErrorToSentry,
} from './sendErrors';

vi.mock('@/base/errorReporter', () => {
  const capture = vi.fn();
  return { captureMessage: capture, ErrorReporter: { captureMessage: capture } };
});
vi.mock('@/store/storeAccessor', () => ({ storeAccessor: { getState: () => ({}) }, dispatch: vi.fn() }));

const known = (message: string) => ({ isUnknown: false, message });
const unknown = (message: string) => ({ isUnknown: true, message });

test.each([
  ['insufficient funds for gas * price + value: balance 0, tx cost 21000', 'insufficient_funds'],
  ['replacement transaction underpriced', 'replacement_transaction_underpriced'],
  ['transaction underpriced: tip needed 1, tip permitted 0', 'gas_price_too_low'],
  ['max fee per gas less than block base fee: maxFeePerGas: 1, baseFee: 2', 'gas_price_too_low'],
  ['FeeTooLow, MaxFeePerGas too low. MaxFeePerGas: 1, BaseFee: 2', 'gas_price_too_low'],
  [
    'provided fee < minimum global fee (1basecro < 2basecro). Please increase the gas price.',
    'gas_price_too_low',
  ],
  ['transaction gas price below minimum: gas tip cap 1, minimum needed 25000000000', 'gas_price_too_low'],
  ['Upfront cost exceeds account balance', 'insufficient_funds'],
  ['ReplacementNotAllowed', 'replacement_transaction_underpriced'],
  ['OldNonce, Current nonce: 7, nonce of rejected tx: 5.', 'nonce_too_low'],
  ['exceeds block gas limit', 'exceeds_block_gas_limit'],
  ['intrinsic gas too low: gas 20000, minimum needed 21000', 'gas_too_low'],
  ['Nonce too low: next nonce 7, tx nonce 5', 'nonce_too_low'],
  ['txpool is full', 'too_many_transactions_in_the_queue'],
  ['invalid chain id for signer: have 1 want 137', 'invalid_chain_id'],
  ['execution reverted: TRANSFER_FAILED', 'invalid_transaction'],
])('an Ethereum node refuses with "%s"', (text, message) => {
  expect(matchEthSendMsg(new Error(text))).toEqual(known(message));
});

test.each(['already known', 'AlreadyKnown', 'known transaction: 0xab', 'Transaction already imported'])(
  'an Ethereum node that says "%s" has the transaction',
  (text) => {
    const message = 'transaction_was_already_imported';
    expect(matchEthSendMsg({ message: text })).toEqual({ ...known(message), imported: true });
  },
);

const status = (code: number | string) => `request_failed_with_status_$code ${code}`;

test.each([
  ['CONNECTION TIMEOUT: timeout of 60000 ms reached', 'connection_timeout'],
  ['timeout of 60000ms exceeded', 'timeout'],
  ['Network Error', 'transaction_network_error'],
  ['<html>502 Bad Gateway</html>', status(502)],
  ['Request failed with status code 429', status(429)],
  ['Request failed with status code', status('')],
  ['<title>504 Gateway Time-out</title>', status(504)],
  ['Gateway Timeout', status(504)],
  ['Internal Server Error', status(500)],
  ['stream timeout', 'timeout'],
  ['502: 网络错误', status(502)],
  ['429: 网络错误', status(429)],
  ['error code: 524', status(524)],
  ['<html><head><title>500 Internal Server Error</title></head></html>', status(500)],
  ['<html><head><title>429 Too Many Requests</title></head></html>', status(429)],
  ['upstream request timeout', 'transaction_network_error'],
  ['Request timeout', 'timeout'],
  ['Die Netzwerkverbindung wurde unterbrochen.', 'transaction_network_error', 'ERR_NETWORK'],
])('"%s" tells nothing of the transaction on any chain', (text, message, code?: string) => {
  const matchers = [
    matchEthSendMsg,
    matchBtcSendMsg,
    matchNervosSendMsg,
    matchSubstrateSendMsg,
    matchFilecoinSendMsg,
    matchTronSendMsg,
    matchCosmosSendMsg,
  ];
  for (const match of matchers) expect(match({ message: text, code })).toEqual(unknown(message));
});

test.each([
  [matchEthSendMsg, 'unknown transaction type', unknown('unknown transaction type')],
  [matchBtcSendMsg, 'txn-mempool-conflict', known('txn_mempool_conflict')],
  [matchBtcSendMsg, 'Transaction already in block chain', unknown('transaction_already_in_block_chain')],
  [matchBtcSendMsg, 'bad-txns-in-belowout', known('bad-txns-in-belowout')],
  [matchNervosSendMsg, 'TransactionFailedToResolve: Unknown(OutPoint(0x1))', known('outpoint_dead')],
  [
    matchNervosSendMsg,
    'PoolTransactionDuplicated(Byte32(0x1))',
    unknown('transaction_already_in_block_chain'),
  ],
  [matchFilecoinSendMsg, 'message from f1 with nonce too low', known('nonce_too_low')],
  [matchFilecoinSendMsg, 'message already in mpool', known('transaction_was_already_imported')],
  [
    matchFilecoinSendMsg,
    new TypeError("Cannot read properties of null (reading '/')"),
    unknown('invalid_response'),
  ],
  [matchTronSendMsg, 'CONTRACT : balance is not sufficient.', known('insufficient_balance')],
  [matchSubstrateSendMsg, { message: 'Invalid Transaction', code: 1010, data: ' Bad' }, known('(1010) Bad')],
  [matchSubstrateSendMsg, { message: 'Invalid Transaction', code: 1010 }, known('invalid_transaction')],
  [matchSubstrateSendMsg, 'contract.counter_in_the_past', known('transactions_are_too_frequently')],
  [matchCosmosSendMsg, 'Couldn’t verify signature', known('could_not_verify_signature')],
  [matchCosmosSendMsg, "couldn't verify signature", unknown("couldn't verify signature")],
])('%o reads %o', (match, failure, matched) => {
  expect(match(failure)).toEqual(matched);
});

test('the user reads who has failed and why', () => {
  showEnglish();
  const failure = { scope: 'server', message: 'nonce_too_low' };
  expect(handleMsg(failure, 'ETHEREUM')).toBe(`server: ${t('nonce_too_low')}`);
  expect(handleMsg(failure, 'EOS')).toBe(t('nonce_too_low'));
  expect(handleMsg({ message: 'outpoint_dead' }, 'NERVOS')).toBe(
    t('$symbol_utxo_in_mempool', { symbol: 'CKB' }),
  );
  expect(handleMsg('refused', 'TRON')).toBe('refused');
});

test('a report holds no secret at any depth, and leaves the parameters as they are', () => {
  const secrets = { password: 'hunter2', derivedKey: 'hunter2', fileId: 'hunter2' };
  const payParams = {
    ...secrets,
    chainType: 'ETHEREUM',
    selectedWallet: { passwordHint: 'hunter' },
    value: 1n,
    rawSignParams: { ...secrets, transactions: [secrets] },
  } as const;
  reportTransactionErrorToSentry(
    'nonce_too_low',
    { sign: '0x1', id: 'hunter2', ...secrets },
    payParams as never,
  );
  const [text, options] = vi.mocked(captureMessage).mock.calls[0] ?? [];
  expect(text).toBe('transaction error: nonce_too_low');
  expect(JSON.parse(String(options?.extras?.params))).toEqual({
    chainType: 'ETHEREUM',
    value: '1',
    rawSignParams: { transactions: [{}] },
    signedResult: { sign: '0x1' },
  });
  expect(payParams.password).toBe('hunter2');
});
