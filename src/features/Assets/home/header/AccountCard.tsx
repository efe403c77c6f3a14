import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { Pressable, type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { HIDDEN_AMOUNT } from '@/base/constants';
import { ErrorReporter } from '@/base/errorReporter';
import { fitFontSize } from '@/base/format/fitText';
import { copyText } from '@/features/Common/copyText';
import { t } from '@/i18n/translate';
import { setPrivacyMode } from '@/store/deviceActions';
import type { WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';
import { AddressText } from './AddressText';
import { CardBadge } from './CardBadge';

interface Props {
  wallet: WalletRecord;
  /** The value of all tokens as shown. */
  total: string;
  currencySymbol: string;
  privacyMode: boolean;
  /** The network's colour. */
  theme: string;
  /** The address of the network's badge. */
  badge?: string;
  /** Name and tags. */
  title: ReactNode;
  /** Takes the place of copying the address when it answers false. */
  mayCopy?: () => boolean;
  copyId: string;
  totalId: string;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

const TOTAL_SIZE = 28;
const TOTAL_WIDTH = 285;

/** The coloured card of an account: whose it is, its address, and what it is worth. */
export function AccountCard({
  wallet,
  total,
  currencySymbol,
  privacyMode,
  theme,
  badge,
  title,
  mayCopy = () => true,
  copyId,
  totalId,
  style,
  children,
}: Props) {
  const fontSize = fitFontSize(total, TOTAL_SIZE, TOTAL_WIDTH) * StyleSheet.ratio;

  const copyAddress = async () => {
    if (!mayCopy()) return;
    await copyText(wallet.address, t('wallet_address_copied'));
  };

  return (
    <LinearGradient colors={[theme, theme]} style={[styles.card, style]}>
      {badge ? <CardBadge address={badge} chainType={wallet.chainType} /> : null}
      <View style={styles.line}>{title}</View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={privacyMode ? t('copy_address') : `${t('copy_address')}: ${wallet.address}`}
        testID={copyId}
        hitSlop={8}
        onPress={() => copyAddress().catch(ErrorReporter.captureException)}
        style={styles.copy}
      >
        <AddressText
          address={privacyMode ? HIDDEN_AMOUNT : wallet.address}
          chainType={wallet.chainType}
          ellipsisLength={20}
          style={styles.address}
          icon={<Image source={icon.copyWhite} style={styles.copyIcon} />}
        />
      </Pressable>
      {children}
      <Pressable
        accessibilityRole="switch"
        accessibilityLabel={`${t('total_assets')}: ${currencySymbol}${total}. ${t('hidden_balance')}`}
        aria-checked={privacyMode}
        testID={totalId}
        hitSlop={6}
        onPress={() => dispatch(setPrivacyMode(!privacyMode))}
        style={styles.total}
      >
        <Text style={styles.currency}>{currencySymbol}</Text>
        <Text numberOfLines={1} style={[styles.amount, { fontSize }]}>
          {total}
        </Text>
      </Pressable>
    </LinearGradient>
  );
}

const styles = StyleSheet.create({
  card: { height: 108, paddingHorizontal: 15, paddingTop: 12, borderRadius: 12, overflow: 'hidden' },
  line: { flexDirection: 'row', alignItems: 'center', paddingRight: 40 },
  copy: { alignSelf: 'flex-start', marginTop: 2 },
  address: { opacity: 0.7 },
  copyIcon: { width: 14, height: 14, marginLeft: 5 },
  total: { position: 'absolute', right: 15, bottom: 10, flexDirection: 'row', alignItems: 'baseline' },
  currency: { marginRight: 3, fontSize: 18, lineHeight: 24, color: color.white },
  amount: { lineHeight: 34, fontWeight: '500', color: color.white },
});

export const cardTitleStyle = StyleSheet.create({
  name: { flexShrink: 1, fontSize: 15, lineHeight: 21, fontWeight: '500', color: color.white },
}).name;
