import { useEffect, useRef } from 'react';
import { getPropertyIdFromAddress } from '@/base/addresses/addresses';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { toBN } from '@/base/math';
import { checkCoins } from '@/chains/bitcoin/coins';
import { getEstimateTxSize } from '@/chains/bitcoin/helpers';
import { getOmniUnspend, prepare as prepareOmni } from '@/chains/bitcoin/walletServer';
import { toFailureText } from '@/chains/failures/failureText';
import { FeePreviewBitcoinLike } from '@/features/Transfer/fee/gearPreviews';
import { TransferLayout } from '@/features/Transfer/TransferLayout';
import { transferScreen } from '@/features/Transfer/transferScreen';
import { useLatestState } from '@/features/Transfer/useLatestState';
import { type TransferFormProps, useFillTotal, useTransferForm } from '@/features/Transfer/useTransferForm';
import { t } from '@/i18n/translate';
import { bitcoinNetwork } from '@/native/keyStore/chains/bitcoinAddress';
import { selectMainAssetTokenByWallet } from '@/store/tokens/tokenSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import { chooseFee, findSizeProblem, getFormOutputSize, sumCoins } from './bitcoinFamily';
import {
  askDoublePayment,
  findAmountProblem,
  findBalanceProblem,
  findExcessProblem,
  findRateProblem,
  getAmount,
  getPreviewParams,
  type PaymentRequest,
  showSignFlow,
  useFeeRate,
} from './chainForm';

/** The coin that pays the miners. */
const FEE_MODE = 'BTC';
/** The receiver's, the token's and the change. */
const OUTPUTS = 3;
/** What the wallet server reckons with before the user has chosen a fee. */
const FIRST_FEE_PRICE = 10;

interface Preparation {
  feeSize: number;
  /** The main address holds coins to build the transaction from. */
  transferable: boolean;
  /** The fee modes that the main address can pay. */
  supportFee: unknown;
}

/** Sends a token that lives on Bitcoin. */
function OmniForm({ payParams }: TransferFormProps) {
  const form = useTransferForm(payParams);
  const { wallet, token, network, now, getToken } = form;
  const { getFee, loadFee, getPreviewProps } = useFeeRate(form);
  const preparation = useLatestState<Preparation>(() => ({
    feeSize: 0,
    transferable: false,
    supportFee: [],
  }));

  const loadPreparation = async () => {
    const { feeSize, transferable, supportFee } = await prepareOmni(wallet, FIRST_FEE_PRICE);
    preparation.change({ feeSize, transferable: Number(transferable) > 0, supportFee });
  };
  const loadFirst = useRef(loadPreparation);
  useEffect(() => void loadFirst.current().catch((error) => showAlert(null, toFailureText(error))), []);

  const { onFill, refill } = useFillTotal(form, () => {
    const { balance, decimal } = getToken();
    return fromDecimalToUnit(balance ?? 0, decimal).toFixed();
  });

  const findProblem = () =>
    (now().to === wallet.address ? t('duplicate_address') : undefined) ??
    findAmountProblem(form) ??
    findRateProblem(getFee()) ??
    findBalanceProblem(form, token.symbol);

  const findMainAddressProblem = () => {
    const { transferable, supportFee } = preparation.now();
    if (!transferable) return t('no_unspent_at_main_address');
    return Array.isArray(supportFee) && supportFee.includes(FEE_MODE)
      ? undefined
      : t('$symbol_main_address_insufficient_balance', { symbol: FEE_MODE });
  };

  const propertyId = getPropertyIdFromAddress(token.address);
  const request = useRef<PaymentRequest>(undefined);
  const prepare = async () => {
    // The coins may have come since the form was opened.
    if (findMainAddressProblem()) await loadPreparation().catch(() => {});
    const problem = findMainAddressProblem();
    if (problem) return form.refuse(problem);

    const fee = getFee();
    const excess = findExcessProblem(form, fee);
    if (excess) return form.refuse(excess);
    const { to } = now();
    const amount = getAmount(form).toFixed();
    const answer = await getOmniUnspend(wallet, amount, fee.feePrice, FEE_MODE, propertyId);
    const { unspents, internalUsed } = answer;
    const outputSize = getFormOutputSize(form);
    const feeSize = answer.feeSize + outputSize;
    const sizeProblem = findSizeProblem(feeSize, getEstimateTxSize(unspents.length, OUTPUTS) + outputSize);
    if (sizeProblem) return form.refuse(sizeProblem);
    await checkCoins(unspents, network);
    preparation.change({ feeSize });
    // The receiver's output holds the least that nodes relay.
    const leastOutput = toBN(bitcoinNetwork('BITCOIN', network.network).dust);
    const left = sumCoins(answer).minus(leastOutput);
    const { minerFee } = chooseFee({ left, leastOutput, ...fee, feeSize });
    if (minerFee.gt(toBN(selectMainAssetTokenByWallet(wallet.id)?.balance ?? 0))) {
      showAlert(null, t('$symbol_insufficient_miner_fee', { symbol: FEE_MODE }));
      return false;
    }
    request.current = {
      signParams: {
        chainType: 'BITCOIN',
        to,
        amount,
        outputs: unspents,
        fee: minerFee.toFixed(),
        internalUsed,
        chainId: network.chainId,
        segWit: wallet.segWit,
        protocol: 'OMNI',
        extra: { propertyId, feeMode: FEE_MODE },
      },
      previewParams: getPreviewParams(form, fee, feeSize),
    };
    return true;
  };
  const sign = () => showSignFlow(form, signFlowService.bitcoinSignTransaction, request.current);

  return (
    <TransferLayout
      form={form}
      onFill={onFill}
      onNext={() => form.next({ loadFee, findProblem, ask: () => askDoublePayment(form), prepare, sign })}
      fee={<FeePreviewBitcoinLike {...getPreviewProps(refill)} feeSize={preparation.state.feeSize} />}
    />
  );
}

export const TransferBitcoinOmni = transferScreen('TransferBitcoinOmni', OmniForm);
