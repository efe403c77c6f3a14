import { type ReactNode, useMemo } from 'react';
import { Text, View } from 'react-native';
import { isEthereumMainnet } from '@/base/caip2';
import { isBitcoin, isEthereum, isTron } from '@/base/chainTypes';
import { CacheImage } from '@/features/Common/CacheImage';
import { drawQRCode, QRCode } from '@/features/Common/QRCode';
import { t } from '@/i18n/translate';
import type { NetworkRecord } from '@/store/models/types';
import { formatTokenLogo } from '@/ui/icon/logos';
import { color, icon, StyleSheet } from '@/ui/style';
import type { AskedPayment } from './useReceiveAmount';

const CODE_SIZE = 200;
const SHARED_CODE_SIZE = 225;

/** What a token list of the network adds to its own coin. */
function describeStandards({ chainType, caip2 }: NetworkRecord): string {
  if (isEthereum(chainType)) return isEthereumMainnet(caip2) ? t('including_ethereum_token_standards') : '';
  if (isBitcoin(chainType)) return t('including_bitcoin_token_standards');
  return isTron(chainType) ? t('including_tron_token_standards') : '';
}

interface Props {
  network: NetworkRecord;
  isZkSync?: boolean;
  /** What the code says. */
  code: string;
  asked?: AskedPayment;
  theme: string;
  isShared?: boolean;
  /** The address below the code. */
  children: ReactNode;
}

export function ReceiveCard({ network, isZkSync, code, asked, theme, isShared, children }: Props) {
  const chainName = isZkSync ? 'zkSync' : network.chainName;
  const drawing = useMemo(() => drawQRCode(code, 'M'), [code]);
  return (
    <View style={[styles.card, isShared && styles.sharedCard]}>
      {asked && (
        <Text testID="askedAmount" style={styles.amount}>
          {t('receive')} {asked.amount} {asked.receivedToken.symbol}
        </Text>
      )}
      <Text style={styles.notice}>
        {t('only_supports_$chainname_assets', { chainName })}
        {isZkSync ? '' : describeStandards(network)}
      </Text>
      <View style={styles.code}>
        {CORNERS.map((corner) => (
          <View key={corner} style={[styles.corner, styles[corner], { borderColor: theme }]} />
        ))}
        <QRCode drawing={drawing} size={isShared ? SHARED_CODE_SIZE : CODE_SIZE} />
        {asked && (
          <View style={styles.logoRing}>
            <CacheImage
              source={formatTokenLogo(asked.receivedToken)}
              defaultSource={icon.tokenPlaceholder}
              style={styles.logo}
            />
          </View>
        )}
      </View>
      {children}
    </View>
  );
}

const CORNERS = ['leftTop', 'rightTop', 'leftBottom', 'rightBottom'] as const;

const styles = StyleSheet.create({
  card: { alignItems: 'center', padding: 20, backgroundColor: color.white },
  sharedCard: { margin: 20, borderRadius: 16 },
  amount: {
    marginBottom: 6,
    color: color.t2,
    fontSize: 17,
    lineHeight: 24,
    fontWeight: '600',
    textAlign: 'center',
  },
  notice: { color: color.t4, fontSize: 13, lineHeight: 19, textAlign: 'center' },
  code: { alignItems: 'center', justifyContent: 'center', marginVertical: 20, padding: 14 },
  corner: { position: 'absolute', width: 18, height: 18 },
  leftTop: { left: 0, top: 0, borderLeftWidth: 3, borderTopWidth: 3, borderTopLeftRadius: 8 },
  rightTop: { right: 0, top: 0, borderRightWidth: 3, borderTopWidth: 3, borderTopRightRadius: 8 },
  leftBottom: { left: 0, bottom: 0, borderLeftWidth: 3, borderBottomWidth: 3, borderBottomLeftRadius: 8 },
  rightBottom: { right: 0, bottom: 0, borderRightWidth: 3, borderBottomWidth: 3, borderBottomRightRadius: 8 },
  logoRing: {
    position: 'absolute',
    width: 28,
    height: 28,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
    backgroundColor: color.white,
  },
  logo: { width: 24, height: 24, borderRadius: 12 },
});
