import deepEqual from 'fast-deep-equal';
import { ADDRESS_CKB } from '@/base/constants';
import { BigNumber, toBN } from '@/base/math';
import { generateKpxInput } from '@/chains/nervos/builder';
import { findCells } from '@/chains/nervos/cells';
import { fromNodeForm } from '@/chains/nervos/nodeForm';
import { scriptToAddress, scriptToShortAddress } from '@/chains/nervos/scripts';
import type { Transaction } from '@/chains/nervos/transaction';
import type { SignRequest } from '@/features/Dapp/flows/DAppFlowBase';
import { t } from '@/i18n/translate';
import type { Amount, NetworkRecord } from '@/store/models/types';
import type { TransactionParams } from '@/wallet/signRequest/signParams';

/** Fees in sign parameters are in thousandths of a shannon. */
const FEE_UNITS = 1000;

const sum = (cells: { capacity: Amount }[]) =>
  cells.reduce((total, { capacity }) => total.plus(toBN(capacity)), toBN(0));

export async function buildNervosTxRequest(
  payload: unknown,
  network: NetworkRecord,
): Promise<SignRequest<TransactionParams<'NERVOS'>>> {
  const transaction = fromNodeForm<Transaction>(payload);
  const { inputs, outputs } = transaction;
  const cells = await findCells(transaction, network);
  const [[spent], [output]] = [cells, outputs];
  if (!spent || !output) throw new Error('invalid_tx');

  const networkName = network.network.toUpperCase();
  const isMainnet = networkName !== 'TESTNET';
  const isNFTTransfer =
    inputs.length === 1 && outputs.length === 1 && Boolean(spent.type) && deepEqual(spent.type, output.type);
  const from = scriptToShortAddress(spent.lock, isMainnet);
  // Coins that were lent to the chain come back with interest.
  const fee = BigNumber.max(0, sum(cells).minus(sum(outputs)))
    .times(FEE_UNITS)
    .toFixed();

  const completed = inputs.map((input, index) => {
    const { capacity, lock, type } = cells[index] ?? spent;
    return { ...input, capacity: toBN(capacity).toFixed(), lock, type };
  });
  const signParams: TransactionParams<'NERVOS'> = {
    address: from,
    chainType: 'NERVOS',
    to: scriptToAddress(output.lock, isMainnet),
    fee,
    amount: toBN(output.capacity).toFixed(),
    input: generateKpxInput({ ...transaction, inputs: completed }),
    inputTx: transaction,
    network: networkName,
  };
  const orderInfo = isNFTTransfer ? t('transfer_nft') : undefined;
  return {
    signParams,
    previewParams: {
      from,
      contractAddress: ADDRESS_CKB,
      fee,
      symbol: 'CKB',
      decimal: 8,
      orderInfo,
      isNFTTransfer,
    },
    options: { previewType: 'PreviewTransfer', throwError: true },
  };
}
