import { bytesToHex } from '@noble/hashes/utils.js';
import { findBestPermission } from '@/chains/eos/permissions';
import type { EosTransaction } from '@/chains/providers/eosTransactions';
import { eosApi } from '@/chains/providers/providers';
import { toFields } from '@/features/Dapp/bridge/payload';
import type { RequestingDApp, SignRequest } from '@/features/Dapp/flows/DAppFlowBase';
import { genWalletId } from '@/store/models/ids';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import type { TransactionParams } from '@/wallet/signRequest/signParams';
import { getWallet } from '@/wallet/transfer/transfer';

/** Follow the transaction in what is signed. */
const CONTEXT_FREE_BYTES = 32;

/** A page's bytes arrive as a list, or as a record with a number for each name. */
export function readBytes(value: unknown): Uint8Array {
  const bytes = Object.values(Array.isArray(value) ? { ...value } : toFields(value));
  if (!bytes.every((byte) => Number.isInteger(byte) && Number(byte) >= 0 && Number(byte) < 256)) {
    throw new Error('invalid_tx');
  }
  return Uint8Array.from(bytes);
}

function readTransaction(packed: string): Promise<EosTransaction> {
  if (!eosApi.api) throw new Error('network_request_failed');
  return eosApi.api.describeTransaction(packed);
}

interface Packed {
  txHex: string;
  /** What is sent. */
  tr?: EosTransaction;
  transactionSerialized: boolean;
  /** What the bytes say. */
  read: Pick<EosTransaction, 'actions'>;
}

const isTransaction = (value: unknown): value is EosTransaction => Array.isArray(toFields(value).actions);

async function readSerialized(serialized: unknown): Promise<Packed> {
  const txHex = bytesToHex(readBytes(serialized));
  const tr = await readTransaction(txHex);
  return { txHex, tr, transactionSerialized: true, read: tr };
}

/** Older libraries hand over all that is hashed for the signature. */
async function readSignedData(
  signargs: Record<string, unknown>,
  txObject: unknown,
  chainId: string,
): Promise<Packed> {
  const signed = readBytes(toFields(signargs.buf).data ?? signargs.buf);
  const txHex = bytesToHex(signed.slice(chainId.length / 2, -CONTEXT_FREE_BYTES));
  const read = await readTransaction(txHex).catch(() =>
    isTransaction(txObject) ? txObject : { actions: [] },
  );
  const { transaction } = signargs;
  return {
    txHex,
    tr: isTransaction(transaction) ? transaction : undefined,
    transactionSerialized: false,
    read,
  };
}

/** Whatever the page tells of its transaction, account and actions are those of the bytes to sign. */
export async function buildEosActionRequest(
  payload: unknown,
  dappInfo?: RequestingDApp,
): Promise<SignRequest<TransactionParams<'EOS'>>> {
  const { signargs, txObject, chainId } = toFields(payload);
  const request = toFields(signargs);
  const { txHex, tr, transactionSerialized, read } = request.serializedTransaction
    ? await readSerialized(request.serializedTransaction)
    : await readSignedData(request, txObject, String(chainId ?? ''));

  const { actions } = read;
  const signers = actions.flatMap((action) =>
    (action.authorization ?? []).map((authorization) => ({ ...authorization, action })),
  );
  // Whoever pays for the resources can stand before the user.
  const own = signers.find(({ actor }) => selectWalletById(genWalletId('EOS', actor)));
  const { actor: from = '', permission = '', action } = own ?? signers[0] ?? {};
  const { permissions, publicKeys: keys } = getWallet('EOS', from);
  const best = findBestPermission(permissions, keys, permission);
  if (!best) throw new Error('eos_account_permissions_unsatisfied');

  const publicKeys = [best.publicKey];
  const to = action?.data?.to as string | undefined;
  const transactions = [{ txHex, publicKeys }];
  return {
    signParams: { from, to, chainType: 'EOS', tr, txHex, transactionSerialized, publicKeys, transactions },
    previewParams: { from, noLocalTx: true, actions, ...dappInfo },
    options: { previewType: 'PreviewEosAction', throwError: true, skipValidFields: ['eosBalance'] },
  };
}
