import { Keyboard, ScrollView, Text, View } from 'react-native';
import { type ChainType, isEthereum } from '@/base/chainTypes';
import { useReading } from '@/features/SignFlow/steps/reading';
import { t } from '@/i18n/translate';
import { genWalletId } from '@/store/models/ids';
import { isTorviWallet } from '@/store/wallets/sources';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { Button } from '@/ui/buttons/Button';
import { showAlert } from '@/ui/dialog/showAlert';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';
import { readFactsOffline } from '@/wallet/signer/facts/readFacts';
import { sealMessage } from '@/wallet/signer/seal';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import { getProofText } from './coldWalletSigning';

interface Params {
  address: string;
  chainType: ChainType;
  /** The watch wallet is being added. */
  isAddWatch?: boolean;
  /** The typed data as JSON. */
  dataString?: string;
}

interface TypedItem {
  name?: unknown;
  value?: unknown;
}

/** Nothing for a text that is no JSON. */
export function parseDataToSign(text?: string): unknown {
  try {
    return JSON.parse(text ?? '');
  } catch {
    return undefined;
  }
}

/** The whole request comes from a scanned code. */
const toText = (value: unknown) => (typeof value === 'object' ? JSON.stringify(value) : String(value ?? ''));

async function leave(): Promise<void> {
  await signFlowService.hide();
  NavigationService.popToTop();
}

/** Some texts are worth money once they are signed: none of them proves anything. */
function isOrder(address: string, typedData: unknown): boolean {
  const message = { chainType: 'ETHEREUM', address, data: getProofText(typedData) } as const;
  const { deeds } = readFactsOffline(sealMessage(message, 'proof'));
  return deeds.some((deed) => deed.kind === 'message' && deed.warning);
}

function getProblem({ address, chainType }: Params, typedData: unknown): string | undefined {
  const wallet = selectWalletById(genWalletId(chainType, address));
  if (!wallet || !isEthereum(chainType)) return t('address_wallet_unmatch');
  if (isTorviWallet(wallet.source)) return t('not_support_torvi_yet');
  return typedData === undefined || isOrder(address, typedData) ? t('invalid_data') : undefined;
}

function handleShowConfirm(params: Params): void {
  const { address, isAddWatch, dataString } = params;
  const typedData = parseDataToSign(dataString);
  const problem = getProblem(params, typedData);
  if (problem) {
    showAlert(null, problem);
    return;
  }

  Keyboard.dismiss();
  const content = t(
    isAddWatch ? 'scan_qrcode_with_watch_wallet_to_sign' : 'scan_offline_code_or_import_signature',
  );
  void signFlowService.ethereumSignAddColdWallet(
    { chainType: 'ETHEREUM', address, typedData, isHex: false },
    undefined,
    {
      isCold: true,
      onSignComplete: leave,
      i18Text: { offlineQRCode: { title: t('personal_sign'), content } },
    },
  );
}

function renderSignTypedData(dataString?: string) {
  const data = parseDataToSign(dataString);
  const items: (TypedItem | null)[] = Array.isArray(data) ? data : [];
  return items.map((item, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes
    <View key={index} style={index > 0 && styles.next}>
      <Text style={styles.name}>{toText(item?.name)}</Text>
      <Text selectable style={styles.value}>
        {toText(item?.value)}
      </Text>
    </View>
  ));
}

function SignedAddColdWalletOfflineScreen(params: Params) {
  const paddingBottom = useBottomInset() + styles.footer.paddingTop;
  const { scroll, content, readFirst } = useReading(params.dataString ?? '');
  return (
    <View style={styles.page}>
      <ScrollView {...scroll} style={styles.scroll}>
        <View ref={content} style={styles.content}>
          <Text style={styles.label}>{t('signner_address')}</Text>
          <View style={styles.section}>
            <Text selectable style={styles.value}>
              {params.address}
            </Text>
          </View>
          <Text style={styles.label}>{t('data')}</Text>
          <View style={styles.section}>{renderSignTypedData(params.dataString)}</View>
        </View>
      </ScrollView>
      <View style={[styles.footer, { paddingBottom }]}>
        <Button
          size="large"
          title={t('next')}
          color={color.coldWallet}
          onPressIn={() => readFirst(() => handleShowConfirm(params))}
        />
      </View>
    </View>
  );
}

SignedAddColdWalletOfflineScreen.navigationOptions = () => ({ title: t('sign_detail') });

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  scroll: { flex: 1 },
  content: { padding: 20 },
  label: { marginBottom: 8, color: color.t4, fontSize: 13, lineHeight: 19 },
  section: { marginBottom: 24, padding: 16, borderRadius: 8, backgroundColor: color.t10 },
  next: { marginTop: 16 },
  name: { marginBottom: 4, color: color.t4, fontSize: 13, lineHeight: 19 },
  value: { color: color.t2, fontSize: 15, lineHeight: 22 },
  footer: { paddingTop: 12, paddingHorizontal: 20 },
});

/** On a cold device: what a watch wallet wants to have signed as the proof that this device holds its keys. */
export const SignedAddColdWalletOffline = withScreenComponent(SignedAddColdWalletOfflineScreen);
