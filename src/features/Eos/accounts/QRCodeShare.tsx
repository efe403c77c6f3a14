/*
 * Builds a shareable picture from which a friend can create the account. The name and key are
 * packed into an 'eos' URI, drawn as a QR code and repeated below it as readable text. The URI
 * gives the one key as both owner and active key, so the new account starts with both permissions
 * under it. QRCodeShare passes the finished card to ShareImageView as its content.
 */
import { useMemo } from 'react';
import { Text, View } from 'react-native';
import { CASE_IDS } from '@/base/codes/caseIds';
import { encodeUrlScheme } from '@/base/codes/scheme';
import { drawQRCode, QRCode } from '@/features/Common/QRCode';
import { ShareImageView } from '@/features/Common/ShareImageView';
import { t } from '@/i18n/translate';
import { color, StyleSheet } from '@/ui/style';

interface Props {
  visible: boolean;
  onClose: () => void;
  accountName: string;
  publicKey: string;
}

const CODE_SIZE = 180;
/**
 * Each entry is also the name of a style below, so a corner added here needs a style of the same
 * name.
 */
const CORNERS = ['leftTop', 'rightTop', 'leftBottom', 'rightBottom'] as const;

/** What a friend's app reads to create the account. */
const getFriendUri = (accountName: string, publicKey: string) =>
  encodeUrlScheme({
    protocol: 'eos',
    userCaseId: CASE_IDS.newEosAccount.id,
    params: { ownerKey: publicKey, activeKey: publicKey, accountName },
  });

/**
 * Takes only what is drawn; QRCodeShare keeps visible and onClose for itself and spreads the rest
 * into it.
 */
function Card({ accountName, publicKey }: Pick<Props, 'accountName' | 'publicKey'>) {
  // The code is encoded and drawn again only when the name or key changes, not on each render.
  const drawing = useMemo(() => drawQRCode(getFriendUri(accountName, publicKey)), [accountName, publicKey]);
  return (
    <View style={styles.card}>
      <Text style={styles.title}>{t('share_eos_creation_title')}</Text>
      <View style={styles.code}>
        {CORNERS.map((corner) => (
          <View key={corner} style={[styles.corner, styles[corner]]} />
        ))}
        <QRCode drawing={drawing} size={CODE_SIZE} />
      </View>
      <Text style={styles.label}>{t('account_name')}</Text>
      <Text style={styles.text}>{accountName}</Text>
      <Text style={styles.label}>{t('public_key')}</Text>
      <Text style={styles.text}>{publicKey}</Text>
    </View>
  );
}

/** A card with which a friend can create the account. */
export const QRCodeShare = ({ visible, onClose, ...account }: Props) => (
  <ShareImageView
    visible={visible}
    title={t('new_eos_wallet')}
    onCancel={onClose}
    Content={<Card {...account} />}
  />
);

/**
 * The corners lie absolutely in the box around the code. Its padding of 14 less their border of 3
 * leaves 11 points between bracket and code, so a smaller padding or thicker border brings the
 * brackets closer to the pattern a camera has to read.
 */
const styles = StyleSheet.create({
  card: { margin: 20, padding: 20, borderRadius: 16, backgroundColor: color.white },
  title: { color: color.t2, fontSize: 17, lineHeight: 24, fontWeight: '600', textAlign: 'center' },
  code: { alignSelf: 'center', marginVertical: 20, padding: 14 },
  corner: { position: 'absolute', width: 18, height: 18, borderColor: color.main },
  leftTop: { left: 0, top: 0, borderLeftWidth: 3, borderTopWidth: 3, borderTopLeftRadius: 8 },
  rightTop: { right: 0, top: 0, borderRightWidth: 3, borderTopWidth: 3, borderTopRightRadius: 8 },
  leftBottom: { left: 0, bottom: 0, borderLeftWidth: 3, borderBottomWidth: 3, borderBottomLeftRadius: 8 },
  rightBottom: { right: 0, bottom: 0, borderRightWidth: 3, borderBottomWidth: 3, borderBottomRightRadius: 8 },
  label: { marginTop: 8, color: color.t4, fontSize: 12, lineHeight: 17 },
  text: { marginTop: 2, color: color.t2, fontSize: 14, lineHeight: 20, fontWeight: '500' },
});
