/*
 * Shows the key pairs of an EOS account as cards, one for each permission a pair holds, with the
 * private key as text or as a QR code. The pairs arrive as route params and the permissions from
 * the store, so the cards regroup once the node's answer has been written there. A card doesn't
 * copy its private key itself: it hands the key to the screen, which keeps it in `copied` while
 * the risk tip is open and writes the clipboard only on confirmation. Labels report their widths
 * to the screen, and it gives one common column width back to all cards.
 */
import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { type LayoutChangeEvent, Pressable, ScrollView, Text, View } from 'react-native';
import { getAccount } from '@/chains/eos/node';
import { setProviderForWallet } from '@/chains/providers/setProvider';
import { copyText } from '@/features/Common/copyText';
import { drawQRCode, QRCode } from '@/features/Common/QRCode';
import { ScreenshotWarning } from '@/features/Identity/ScreenshotWarning';
import { RiskTip } from '@/features/Wallet/manage/RiskTip';
import { t } from '@/i18n/translate';
import type { EosKeyPair } from '@/native/keyStore/legacy/types';
import type { EosPermission } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { useWallet } from '@/store/storeHooks';
import { sortPermissions } from '@/store/wallets/eosPermissions';
import { updateWallet } from '@/store/wallets/walletActions';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { Image } from '@/ui';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { useSecretParams } from '@/ui/navigation/useSecretParams';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';

/**
 * One pair under one role. A pair that holds two permissions is listed twice, so the public key
 * alone doesn't identify an entry; the list below joins role and key for that.
 */
interface RoleKeys extends EosKeyPair {
  role: string;
}

/** The keys by the permissions that they hold; last those that hold none, but perhaps another account. */
export function calcKeyPairList(permissions: EosPermission[] = [], keyPairs: EosKeyPair[]): RoleKeys[] {
  // With owner needing K1, active needing K1 and K2, and a wallet that holds K1 and K3, this gives
  // owner K1 and active K1; K3 is then added below under the unknown role.
  const listed = sortPermissions(permissions).flatMap(({ perm_name: role, required_auth }) =>
    required_auth.keys.flatMap(({ key }) => {
      // A key of the account that the wallet has no pair for becomes an empty array, which flatMap
      // drops, so no card appears without a private key.
      const pair = keyPairs.find(({ publicKey }) => publicKey === key);
      return pair ? [{ ...pair, role }] : [];
    }),
  );
  // With no permissions known, nothing is listed yet and all pairs end up here, so the keys can be
  // shown before the node has answered or when it fails.
  const others = keyPairs.filter(({ publicKey }) => !listed.some((pair) => pair.publicKey === publicKey));
  return [...listed, ...others.map((pair) => ({ ...pair, role: t('unknow') }))];
}

/**
 * Writes the account's current permissions to the store, from where useWallet brings them to the
 * screen. It rejects when the node fails; the caller ignores that and keeps the stored ones.
 */
async function updatePermissions(walletId: string): Promise<void> {
  const wallet = selectWalletById(walletId);
  if (!wallet) return;
  // getAccount is given just an address, so the provider has to point to this wallet's network
  // first.
  setProviderForWallet(wallet);
  const { permissions } = await getAccount(wallet.address);
  dispatch(updateWallet({ id: walletId, chainType: wallet.chainType, permissions }));
}

/**
 * Bounds of the label column: it starts at the least width and grows with the measured labels up
 * to the most.
 */
const LABEL = { least: 55, most: 90 };
const CODE_SIZE = 150;

interface RowProps {
  label: string;
  labelWidth: number;
  onLabelWidth: (width: number) => void;
  children: ReactNode;
}

/**
 * The width reported is that of the text, not of the column around it. The label style aligns it
 * to the start; stretched, it would only report labelWidth back.
 */
const Row = ({ label, labelWidth, onLabelWidth, children }: RowProps) => (
  <View style={styles.row}>
    <View style={{ width: labelWidth }}>
      <Text
        onLayout={({ nativeEvent }: LayoutChangeEvent) => onLabelWidth(nativeEvent.layout.width)}
        style={styles.label}
      >
        {label}
      </Text>
    </View>
    <View style={styles.value}>{children}</View>
  </View>
);

const KeyCode = ({ text }: { text: string }) => {
  // Kept between renders, since a label that widens the column renders all cards again while the
  // text stays the same.
  const drawing = useMemo(() => drawQRCode(text), [text]);
  return (
    <View testID="privateKeyCode" style={styles.code}>
      <QRCode drawing={drawing} size={CODE_SIZE} />
    </View>
  );
};

interface CardProps extends Pick<RowProps, 'labelWidth' | 'onLabelWidth'> {
  keys: RoleKeys;
  /**
   * Only asks for a copy; the risk tip decides whether it happens.
   */
  onCopy: (privateKey: string) => void;
}

/**
 * The public key goes straight to the clipboard, the private one through onCopy. While the code is
 * shown, the plain text and its copy button are not rendered.
 */
function Card({ keys: { role, publicKey, privateKey }, onCopy, ...labels }: CardProps) {
  // Held by each card, so switching one to the code leaves the others as they are.
  const [isCode, setIsCode] = useState(false);
  return (
    <View testID={`keys-${role}`} style={styles.card}>
      <Row label={t('role')} {...labels}>
        <Text style={styles.role}>{role}</Text>
      </Row>
      <Row label={t('public_key')} {...labels}>
        <Pressable accessibilityRole="button" onPress={() => void copyText(publicKey)}>
          <Text style={styles.text}>{publicKey}</Text>
        </Pressable>
      </Row>
      <Row label={t('private_key')} {...labels}>
        {isCode ? (
          <KeyCode text={privateKey} />
        ) : (
          <>
            <Text testID="privateKey" style={styles.text}>
              {privateKey}
            </Text>
            <Pressable
              accessibilityRole="button"
              testID="copyPrivateKey"
              hitSlop={10}
              onPress={() => onCopy(privateKey)}
              style={styles.copy}
            >
              <Image source={icon.duplicate} style={styles.copyIcon} />
              <Text style={styles.link}>{t('copy')}</Text>
            </Pressable>
          </>
        )}
      </Row>
      <Pressable
        accessibilityRole="button"
        testID="keyMode"
        hitSlop={10}
        onPress={() => setIsCode(!isCode)}
        style={styles.mode}
      >
        <Text style={styles.link}>{t(isCode ? 'plaintext' : 'qrcode')}</Text>
      </Pressable>
    </View>
  );
}

interface Params {
  walletId: string;
  keyPairs: EosKeyPair[];
}

function EosExportPrivateKeysScreen({ walletId, keyPairs, route }: Params & ScreenProps) {
  useSecretParams({ route });
  const wallet = useWallet(walletId);
  const bottomInset = useBottomInset();
  const [isWarning, setIsWarning] = useState(true);
  // The private key that waits for the user's decision; undefined means that the risk tip is
  // closed.
  const [copied, setCopied] = useState<string>();
  const [labelWidth, setLabelWidth] = useState(LABEL.least);

  // The permissions known so far will do when the node can't tell.
  useEffect(() => void updatePermissions(walletId).catch(() => {}), [walletId]);
  // Past the guide, to the screen that exported the keys.
  const goBack = () => NavigationService.pop(2);
  useScreenHandlers({
    goBack,
    // True marks the press as handled. Otherwise the default step back would follow and leave by
    // one screen too many.
    onBackHandlerEvent: () => {
      goBack();
      return true;
    },
  });

  // Takes reports in whatever order they come, as the width can only grow: from 55, a label of
  // 62.3 gives 63, one of 48 leaves it at 63, and one of 120 stops at 90.
  const onLabelWidth = (width: number) =>
    setLabelWidth((widest) => Math.max(widest, Math.min(Math.ceil(width), LABEL.most)));
  const closeTip = () => setCopied(undefined);
  const closeWarning = () => setIsWarning(false);
  const copyTitle = t('copy_privateKey');

  return (
    <View style={styles.page}>
      <ScrollView contentContainerStyle={[styles.content, { paddingBottom: bottomInset + 20 }]}>
        {calcKeyPairList(wallet?.permissions, keyPairs).map((keys) => (
          <Card
            key={`${keys.role}-${keys.publicKey}`}
            keys={keys}
            labelWidth={labelWidth}
            onLabelWidth={onLabelWidth}
            onCopy={setCopied}
          />
        ))}
      </ScrollView>
      <RiskTip
        isViewRiskTip={copied !== undefined}
        headTitle={copyTitle}
        description={t('$target_risk_tip_description', { target: copyTitle })}
        onStillCopyClick={() => {
          // Closing first loses nothing: `copied` is a constant of this render and still holds the
          // key on the next line.
          closeTip();
          if (copied) void copyText(copied);
        }}
        onForgetItCopy={closeTip}
      />
      <ScreenshotWarning
        visible={isWarning}
        description={t('do_not_sharing_it_causing_loss')}
        onClose={closeWarning}
        rightButton={{ testID: 'screenshotRead', title: t('understood'), onPress: closeWarning }}
      />
    </View>
  );
}

EosExportPrivateKeysScreen.navigationOptions = ({ route }: Required<ScreenProps>) => ({
  title: t('export_private_key'),
  // The id is the name of the handler that the screen registers, so the arrow leaves by two
  // screens just as the back key does.
  headerLeft: () => renderHeaderButtons(route, { id: 'goBack', icon: icon.back }),
});

/** The private keys of an EOS account, by the permissions that they hold. */
export const EosExportPrivateKeys = withScreenComponent(EosExportPrivateKeysScreen);

/**
 * The code box of 170 centres a drawing of 150, which leaves 10 on each side. In `value`, minWidth
 * 0 lets a long key shrink to the row and wrap.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  content: { gap: 12, padding: 12 },
  card: { gap: 12, padding: 14, borderRadius: 8, backgroundColor: color.white },
  row: { flexDirection: 'row', gap: 12 },
  label: { alignSelf: 'flex-start', color: color.t4, fontSize: 13, lineHeight: 19 },
  value: { flex: 1, minWidth: 0, gap: 6 },
  role: { color: color.t2, fontSize: 14, lineHeight: 19, fontWeight: '600' },
  text: { color: color.t2, fontSize: 13, lineHeight: 19 },
  copy: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start', gap: 4 },
  copyIcon: { width: 16, height: 16 },
  link: { color: color.main, fontSize: 13, lineHeight: 19 },
  code: { width: 170, height: 170, alignItems: 'center', justifyContent: 'center' },
  mode: { alignSelf: 'flex-end' },
});
