import { useEffect, useRef } from 'react';
import { isNervosAddress, isUpperCaseEqual } from '@/base/addresses/addresses';
import { type BigNumber, type Numeric, toBN } from '@/base/math';
import { toFailureText } from '@/chains/failures/failureText';
import {
  type Cell,
  CHANGE_OUTPUT_DATA_SIZE,
  CHANGE_OUTPUT_SIZE,
  calcFee,
  cellOccupied,
  generateKpxInput,
  generateTx,
  MIN_CELL_CAPACITY,
  shannonsToCkb,
} from '@/chains/nervos/builder';
import { checkCells } from '@/chains/nervos/cells';
import { getFeeSize, getUnspend } from '@/chains/nervos/client';
import { addressToScript, validateAddressWithScript } from '@/chains/nervos/scripts';
import { toSdkTxWithoutHash } from '@/chains/nervos/transaction';
import { useBanner } from '@/features/Common/useBanner';
import { FeePreviewNervos } from '@/features/Transfer/fee/gearPreviews';
import { calcNervosEstimateTotal } from '@/features/Transfer/sendAll';
import { TransferLayout } from '@/features/Transfer/TransferLayout';
import { transferScreen } from '@/features/Transfer/transferScreen';
import { useLatestState } from '@/features/Transfer/useLatestState';
import { type TransferFormProps, useFillTotal, useTransferForm } from '@/features/Transfer/useTransferForm';
import { t } from '@/i18n/translate';
import { showAlert } from '@/ui/dialog/showAlert';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import {
  askDoublePayment,
  findAmountProblem,
  findBalanceProblem,
  findHighRateProblem,
  findLowRateProblem,
  findRateProblem,
  getAmount,
  getPreviewParams,
  type PaymentRequest,
  showSignFlow,
  useFeeRate,
} from './chainForm';

const CHANGE_SIZE = CHANGE_OUTPUT_SIZE + CHANGE_OUTPUT_DATA_SIZE;

const sumCapacities = (cells: { capacity: Numeric }[]): BigNumber =>
  cells.reduce((total, { capacity }) => total.plus(toBN(capacity)), toBN(0));

/** In shannon for 1000 bytes. */
const LEAST_RATE = { least: 1000, shown: '0.00001 CKB/KB' };
const MOST_RATE = 10_000_000;
/** More than a transaction takes for each of its cells. */
const MOST_BYTES = 1000;

/** Sends CKB, which live in cells: none of them may become smaller than its own description. */
function NervosForm({ payParams }: TransferFormProps) {
  const form = useTransferForm(payParams);
  const { wallet, token, network, now, getToken } = form;
  const { getFee, loadFee, getPreviewProps } = useFeeRate(form);

  /** In bytes and without an output for the change; 0 before the first answer. */
  const size = useLatestState(() => ({ estimate: 0 }));
  const loadSize = async (shannons: Numeric) => {
    const estimate = Number(await getFeeSize(wallet, toBN(shannons).toFixed()));
    if (!(estimate > 0)) throw new Error('invalid_response');
    size.change({ estimate });
  };
  /** All that is sent at once leaves no change. */
  const getSize = () => size.now().estimate + (now().fillTotalMode ? 0 : CHANGE_SIZE);

  const findEarlyProblem = (): string | undefined => {
    const { symbol, balance } = getToken();
    const amount = getAmount(form);
    const fee = calcFee(size.now().estimate, getFee().feePrice);
    const rest = toBN(balance ?? 0)
      .minus(amount)
      .minus(fee);
    if (rest.lt(0)) return t('insufficient_balance');
    if (!amount.isZero() && amount.lt(MIN_CELL_CAPACITY)) {
      const least = shannonsToCkb(MIN_CELL_CAPACITY).toFixed();
      return t('$amount_less_than_minimum', { amount: least, symbol });
    }
    const leastRest = toBN(MIN_CELL_CAPACITY).plus(calcFee(CHANGE_SIZE, getFee().feePrice));
    return rest.isZero() || rest.gte(leastRest) ? undefined : t('capacity_not_enough_for_change');
  };
  const banner = useBanner();
  const preValidateAmount = () =>
    banner.show(() => {
      const isReady = now().amount && size.now().estimate && !findRateProblem(getFee());
      const message = isReady && getAmount(form).isFinite() ? findEarlyProblem() : undefined;
      return message ? { type: 'info', message } : undefined;
    });

  const { onFill, refill } = useFillTotal(form, () =>
    calcNervosEstimateTotal(getToken(), size.now().estimate, getFee().feePrice),
  );
  const onChangeFee = () => {
    refill();
    preValidateAmount();
  };
  const estimateTotal = async () => {
    try {
      await loadSize(getToken().balance ?? 0);
    } catch (error) {
      return showAlert(null, toFailureText(error));
    }
    onFill();
    preValidateAmount();
  };

  const firstEstimate = useRef(() => loadSize(getAmount(form).isFinite() ? getAmount(form) : 0));
  useEffect(() => void firstEstimate.current().catch(() => {}), []);

  const findReceiverProblem = () => {
    const { to } = now();
    if (!isNervosAddress(to, network)) return t('invalid_address');
    return isUpperCaseEqual(wallet.address, to) ? t('duplicate_address') : undefined;
  };
  const findLockProblem = () => {
    const { to } = now();
    const { symbol } = token;
    const lock = addressToScript(to);
    const isMainnet = network.network?.toUpperCase() !== 'TESTNET';
    if (!validateAddressWithScript(to, lock, isMainnet)) return t('invalid_format');
    const amount = cellOccupied({ capacity: getAmount(form), lock });
    const isEnough = shannonsToCkb(getAmount(form)).gte(amount);
    return isEnough ? undefined : t('$amount_less_than_minimum', { amount, symbol });
  };
  const findProblem = () =>
    findReceiverProblem() ??
    findAmountProblem(form) ??
    findLockProblem() ??
    findRateProblem(getFee()) ??
    findLowRateProblem(getFee().feePrice, LEAST_RATE) ??
    findBalanceProblem(form, token.symbol);

  /** The whole balance keeps the size that it was reckoned with: another one would leave a rest. */
  const refresh = async () => {
    if (!now().fillTotalMode) return loadSize(getAmount(form));
    await form.refreshBalances();
    refill();
  };

  const request = useRef<PaymentRequest>(undefined);
  const prepare = async () => {
    const [cells] = await Promise.all([getUnspend(wallet), refresh()]);
    // Cells that hold more than coins are no part of the balance.
    const spendable = cells.filter(({ type }: Cell) => !type);
    const isWhole = sumCapacities(spendable).eq(toBN(getToken().balance ?? 0));
    if (now().fillTotalMode && !isWhole) return form.refuse(t('transfer_all_balance_later'));

    const { address } = wallet;
    const { to } = now();
    const amount = getAmount(form).toFixed();
    const fee = getFee();
    const isLong = size.now().estimate > MOST_BYTES * (cells.length + 1);
    const excess = isLong ? t('excessive_feeData') : findHighRateProblem(fee.feePrice, MOST_RATE);
    if (excess) return form.refuse(excess);
    const outputs = [{ address: to, capacity: amount }];
    const transaction = generateTx(cells, outputs, address, size.now().estimate, fee.feePrice);
    await checkCells(transaction, network);
    const hasChange = transaction.outputs.length > outputs.length;
    const feeSize = size.now().estimate + (hasChange ? CHANGE_SIZE : 0);
    request.current = {
      signParams: {
        address,
        chainType: 'NERVOS',
        to,
        amount,
        // In thousandths of a shannon, since rates are for 1000 bytes.
        fee: toBN(feeSize).times(fee.feePrice).toFixed(),
        input: generateKpxInput(transaction),
        unspents: cells,
        inputTx: toSdkTxWithoutHash(transaction),
        network: (network.network ?? 'mainnet').toUpperCase(),
        changeAddress: address,
      },
      previewParams: getPreviewParams(form, fee, feeSize),
    };
    return true;
  };
  const sign = () => showSignFlow(form, signFlowService.nervosSignTransaction, request.current);

  return (
    <TransferLayout
      form={form}
      onFill={estimateTotal}
      onNext={() => form.next({ loadFee, findProblem, ask: () => askDoublePayment(form), prepare, sign })}
      fee={<FeePreviewNervos {...getPreviewProps(onChangeFee)} feeSize={size.state.estimate && getSize()} />}
    />
  );
}

export const TransferNervos = transferScreen('TransferNervos', NervosForm);
