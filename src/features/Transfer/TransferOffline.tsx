/*
 * Shows a payment described by an offline request and opens the signing sheet for it.
 * `readOfflinePayment` supplies the texts on the screen, while `toSignRequest` builds what is
 * signed from the same request once the button is pressed. Only Ethereum chains get a fee row and
 * an enabled button; other chains show the payment with a notice that it isn't supported. When
 * signing completes, `leave` closes the sheet and returns to the first screen.
 */
import { ScrollView, Text, View } from 'react-native';
import { toChecksumAddress } from '@/base/addresses/addresses';
import { isEthereum } from '@/base/chainTypes';
import { doNothing } from '@/base/errorReporter';
import { describeGasFee } from '@/features/SignFlow/previews/fees';
import { DataRow } from '@/features/SignFlow/steps/DataRow';
import { RowAction } from '@/features/SignFlow/steps/RowAction';
import { RowLabel } from '@/features/SignFlow/steps/RowLabel';
import { t, tt } from '@/i18n/translate';
import { Button } from '@/ui/buttons/Button';
import { showAlert } from '@/ui/dialog/showAlert';
import { Separator } from '@/ui/elements/Separator';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import { getFeeCoin, type OfflineRequest, readOfflinePayment, toSignRequest } from './offlineRequest';

interface Params {
  payParams: OfflineRequest;
}

/**
 * Waits until the sheet is hidden before the screens beneath it are popped. If hiding fails, the
 * navigation doesn't happen.
 */
async function leave(): Promise<void> {
  await signFlowService.hide();
  NavigationService.popToTop();
}

/**
 * Errors take two paths. Whatever throws at once, such as a request that can't be converted, ends
 * in the `invalid_data` alert; a later rejection of the signing promise is ignored without a
 * message.
 */
function handleShowConfirm(request: OfflineRequest): void {
  try {
    const [signParams, previewParams] = toSignRequest(request);
    const options = {
      isCold: true,
      previewType: 'PreviewTransfer',
      onSignComplete: leave,
      i18Text: {
        offlineQRCode: { title: t('personal_sign'), content: t('scan_offline_code_or_import_signature') },
      },
    };
    // Refused is only the second press, whose sheet is open already.
    signFlowService.ethereumSignTransaction(signParams, previewParams, options).catch(doNothing);
  } catch {
    showAlert(null, tt('invalid_data'));
  }
}

/**
 * Call it only for Ethereum chains, as the screen does, because the fee is described in terms of
 * gas. `getFeeCoin` picks the coin in which it is shown.
 */
function renderEthereumFee(request: OfflineRequest) {
  const fee = describeGasFee({ ...request }, getFeeCoin(request));
  return (
    <>
      <RowAction label={t('miner_fee')} {...fee} />
      <Separator />
    </>
  );
}

function TransferOfflineScreen({ payParams: request }: Params) {
  const { chainType, from, data, memo, orderInfo } = request;
  // The footer's own 12 points come on top of the device's inset, so an inset of 34 gives 46 and
  // the button stays above the system's bottom area.
  const paddingBottom = useBottomInset() + styles.footer.paddingTop;
  // Parts that a payment lacks leave their rows out: without `coins` or `contract` there is no
  // such line. Without `amount` the headline is missing too, and the button stays disabled.
  const { amount, symbol, receiver, contract, coins } = readOfflinePayment(request);
  const isSigned = isEthereum(chainType);
  return (
    <View style={styles.page}>
      <ScrollView style={styles.scroll} contentContainerStyle={styles.content}>
        {amount ? (
          <Text selectable style={[styles.amount, amount.length > LONG_AMOUNT && styles.longAmount]}>
            {amount} <Text style={styles.symbol}>{symbol}</Text>
          </Text>
        ) : null}
        <RowLabel label={t('order_info')} value={memo || orderInfo || t('transfer_$symbol', { symbol })} />
        {coins ? <RowLabel label={t('payment_amount')} value={coins} /> : null}
        <RowLabel label={t('payee_address')} value={toChecksumAddress(receiver, chainType)} />
        {contract ? <RowLabel label={t('contract')} value={contract} /> : null}
        <RowLabel label={t('payer_address')} value={toChecksumAddress(from, chainType)} />
        {isSigned ? renderEthereumFee(request) : null}
        {data ? <DataRow label={t('data')} data={data} /> : null}
      </ScrollView>
      <View style={[styles.footer, { paddingBottom }]}>
        {isSigned ? null : <Text style={styles.notice}>{t('not_support')}</Text>}
        <Button
          size="large"
          title={t('next')}
          testID="transferOfflineNext"
          color={color.coldWallet}
          disabled={!isSigned || !amount}
          onPressIn={() => handleShowConfirm(request)}
        />
      </View>
    </View>
  );
}

TransferOfflineScreen.navigationOptions = () => ({ title: t('pay_detail') });

/**
 * Counted in characters, with the decimal point. An amount of 16 characters keeps the font size of
 * 28, one of 17 drops to 20. The component reads this constant only while rendering, when the
 * module has already loaded, so it may stand below.
 */
const LONG_AMOUNT = 16;

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  scroll: { flex: 1 },
  content: { paddingVertical: 24, paddingHorizontal: 20 },
  amount: { marginBottom: 16, color: color.t2, fontSize: 28, lineHeight: 36, textAlign: 'center' },
  longAmount: { fontSize: 20, lineHeight: 28 },
  symbol: { color: color.t4, fontSize: 16 },
  notice: { marginBottom: 8, color: color.t4, fontSize: 13, lineHeight: 19, textAlign: 'center' },
  footer: { paddingTop: 12, paddingHorizontal: 20 },
});

/** On a cold device: the payment that a watch wallet has shown, before it is signed. */
export const TransferOffline = withScreenComponent(TransferOfflineScreen);
