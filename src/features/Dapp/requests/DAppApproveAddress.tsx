import { Text, View } from 'react-native';
import { textOverflow } from '@/base/format/text';
import { is } from '@/base/is';
import { isolateText } from '@/base/text';
import { getHostFromUrl, shortenAddress } from '@/base/url';
import { perOpening, useSheetExit } from '@/features/sheets/shared/sheetExit';
import { t } from '@/i18n/translate';
import { Button } from '@/ui';
import { Image, type ImageSource } from '@/ui/icon/Image';
import { Overlay } from '@/ui/modal/Backdrops';
import { useModalContext } from '@/ui/modal/context';
import { TouchPause, UnexpectedSheet } from '@/ui/modal/TouchPause';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { withModal } from '@/ui/modal/withModal';
import { color, StyleSheet } from '@/ui/style';
import { useLeftPage } from './useLeftPage';

export interface ApproveAddressParams {
  logo: ImageSource;
  /** The DApp's name, or its address. */
  name: string;
  /** Where the DApp is: a page chooses its name itself. */
  host?: string;
  /** The usual one is whether it may see the address. */
  question?:
    | '$dapp_is_asking_for_your_wallet_address'
    | '$dapp_wants_to_open_another_app'
    | '$dapp_wants_to_open_another_page';
  /** Exactly one of them is called, once the sheet has gone. */
  onCancel: () => void;
  onComfirm: () => void;
}

/** A longer name may be cut. */
const NAME_LENGTH = 24;
/** One that is longer yet would push the buttons off the screen. */
const LONGEST_NAME = 60;

interface Props {
  route: { params: ApproveAddressParams };
}

function Content({ route }: Props) {
  const { logo, name, host, onCancel, onComfirm } = route.params;
  const { question = '$dapp_is_asking_for_your_wallet_address' } = route.params;
  const { offset = 0 } = useModalContext();
  const bottomInset = useBottomInset();
  const exit = useSheetExit(onCancel);
  useLeftPage(host, () => exit.leave(onCancel));
  const shownName = isolateText(is.httpOrHttps(name) ? getHostFromUrl(name) : name);

  return (
    <UnexpectedSheet>
      <View style={[styles.sheet, { paddingBottom: offset + Math.max(bottomInset, MARGIN) }]}>
        <Text accessibilityRole="header" style={styles.title}>
          {t('permission_request')}
        </Text>
        <View style={styles.card}>
          <Image source={logo} style={styles.logo} />
          <Text numberOfLines={1} style={styles.name}>
            {shownName}
          </Text>
          {host && (host !== shownName || host.length > NAME_LENGTH) ? (
            <Text style={styles.host}>{shortenAddress(host)}</Text>
          ) : null}
          <Text style={styles.question}>{t(question, { name: textOverflow(shownName, LONGEST_NAME) })}</Text>
        </View>
        <View style={styles.buttons}>
          <Button
            size="large"
            type="ghost"
            testID="deny"
            title={t('deny')}
            onPressIn={() => exit.leave(onCancel)}
            containerStyle={styles.button}
          />
          <Button
            size="large"
            testID="confirm"
            title={t('confirm')}
            onPressIn={() => exit.leave(onComfirm)}
            containerStyle={styles.button}
          />
          <TouchPause />
        </View>
      </View>
    </UnexpectedSheet>
  );
}

/** Asks whether a DApp may see the address, or lead to another page of the app or to another app. */
export const DAppApproveAddress = withModal(perOpening(Content), {
  height: 325,
  overlay: <Overlay.Secondary />,
  disableGesture: true,
});

const MARGIN = StyleSheet.getScaledValue('height', 20);

const styles = StyleSheet.create({
  sheet: { flex: 1, paddingHorizontal: 15, backgroundColor: color.ground },
  title: { height: 49, lineHeight: 49, fontSize: 13, color: color.t4 },
  card: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    padding: 16,
    borderRadius: 8,
    backgroundColor: color.white,
  },
  logo: { width: 52, height: 52, borderRadius: 12 },
  name: { marginTop: 12, fontSize: 17, fontWeight: '500', color: color.t2 },
  host: { marginTop: 2, fontSize: 12, color: color.t4 },
  question: { marginTop: 6, fontSize: 14, lineHeight: 20, textAlign: 'center', color: color.t4 },
  buttons: { flexDirection: 'row', gap: 12, marginTop: 16 },
  button: { flex: 1 },
});
