/*
 * Shows an offline payment request in full and, on a press of the button, opens the signing sheet
 * for it. On Ethereum the rows come from facts read out of the request, and without such facts the
 * button stays disabled. Requests of other chains show only what they say of themselves, with a
 * notice that they aren't supported. After signing, the sheet is hidden and the navigation returns
 * to its first screen.
 */
import { ScrollView, Text, View } from 'react-native';
import { toChecksumAddress } from '@/base/addresses/addresses';
import { isEthereum } from '@/base/chainTypes';
import { doNothing } from '@/base/errorReporter';
import { RowLabel } from '@/features/Common/RowLabel';
import { DeedRows } from '@/features/SignFlow/previews/DeedRows';
import { describeToldToken } from '@/features/SignFlow/previews/describeDeed';
import { ForeignWords } from '@/features/SignFlow/previews/ForeignWords';
import { describeGasFee } from '@/features/SignFlow/previews/fees';
import { getHeadline, type Headline } from '@/features/SignFlow/previews/headline';
import { RowAction } from '@/features/SignFlow/steps/RowAction';
import { useReading } from '@/features/SignFlow/steps/reading';
import { t } from '@/i18n/translate';
import { Button } from '@/ui/buttons/Button';
import { showAlert } from '@/ui/dialog/showAlert';
import { Separator } from '@/ui/elements/Separator';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import type { SignFlowOptions } from '@/wallet/signRequest/signRequest';
import { getFeeCoin, type OfflineRequest, readOfflineFacts, toSignRequest } from './offlineRequest';

interface Params {
  payParams: OfflineRequest;
}

/**
 * Runs once signing is complete. The sheet is hidden first, and the screens below it are popped
 * only when that has finished.
 */
async function leave(): Promise<void> {
  await signFlowService.hide();
  NavigationService.popToTop();
}

/**
 * `toSignRequest` is called inside the `try` because it can throw on a request that doesn't
 * convert. The promise of the sheet isn't awaited, so its rejection goes to `doNothing` and never
 * reaches the alert below.
 */
function handleShowConfirm(request: OfflineRequest): void {
  try {
    const [signParams, previewParams] = toSignRequest(request);
    const options: SignFlowOptions = {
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
    showAlert(null, t('invalid_data'));
  }
}

/**
 * The fee is told in the coin that `getFeeCoin` finds for the request, not in `symbol`, which may
 * name a token.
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
  const { chainType, from, to, memo, orderInfo } = request;
  // The top padding of the footer is added to the inset, so an inset of 34 gives 46. It must
  // therefore stay a plain number in the styles.
  const paddingBottom = useBottomInset() + styles.footer.paddingTop;
  const facts = readOfflineFacts(request);
  // The deeds are passed as text, so that a render which reads equal deeds into new objects gives
  // an equal value.
  const { scroll, content, readFirst } = useReading(JSON.stringify(facts?.deeds ?? []));
  // Means that this chain can be signed here, not that a signature exists.
  const isSigned = isEthereum(chainType);
  // The request's own words, used only for chains other than Ethereum when no facts were read. An
  // Ethereum request without facts gets an empty headline instead, so that no amount or receiver
  // is shown that couldn't be read from it.
  const told = { amount: request.amount, symbol: request.symbol || 'UNKNOWN', receiver: to, others: [] };
  const headline = facts ? getHeadline(facts, getFeeCoin(request).symbol) : isSigned ? { others: [] } : told;
  const { amount, symbol, receiver, others, payment }: Headline = headline;
  // A payment in the headline can bring a contract row, as for a token whose claimed name and
  // decimals don't match what is known: the contract then stands beside the bare units.
  const token = payment && describeToldToken(payment);
  return (
    <View style={styles.page}>
      <ScrollView {...scroll} style={styles.scroll}>
        <View ref={content} style={styles.content}>
          {amount ? (
            <Text selectable style={[styles.amount, amount.length > LONG_AMOUNT && styles.longAmount]}>
              {amount} <Text style={styles.symbol}>{symbol}</Text>
            </Text>
          ) : null}
          {receiver ? (
            <RowLabel label={t('payee_address')} value={toChecksumAddress(receiver, chainType)} />
          ) : null}
          {token ? <RowLabel label={t('contract')} value={token} /> : null}
          {others.map((deed, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: deeds have their places
            <DeedRows key={index} deed={deed} chainType={chainType} receiver={receiver} />
          ))}
          <RowLabel label={t('payer_address')} value={toChecksumAddress(from, chainType)} />
          {isSigned ? renderEthereumFee(request) : null}
          <ForeignWords purpose={memo || orderInfo} />
        </View>
      </ScrollView>
      <View style={[styles.footer, { paddingBottom }]}>
        {isSigned ? null : <Text style={styles.notice}>{t('not_support')}</Text>}
        <Button
          size="large"
          title={t('next')}
          testID="transferOfflineNext"
          color={color.coldWallet}
          disabled={!facts}
          onPressIn={() => readFirst(() => handleShowConfirm(request))}
        />
      </View>
    </View>
  );
}

TransferOfflineScreen.navigationOptions = () => ({ title: t('pay_detail') });

/**
 * Counts the characters of the amount without its symbol: `1.5` keeps the large type, while
 * `9007199254.740993` has 17 and gets the smaller one. It may stand below the component because it
 * is read only when rendering.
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
