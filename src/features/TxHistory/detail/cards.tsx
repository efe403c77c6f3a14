/*
 * Lays out a transaction page as white rounded cards, and as a fixed-width block when the same
 * cards are drawn into a shared picture. The caller wraps its cards in the content view and has to
 * pass isShare again to the amount row and the link card, because the wrapper only changes its own
 * style and hands nothing down.
 */
import type { ReactNode } from 'react';
import { Pressable, Text, View } from 'react-native';
import { t } from '@/i18n/translate';
import { Image } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';
import { Row, TxBottom, type TxLabel } from './parts';

interface ContentProps {
  /** In the picture that a user shares, nothing can be pressed. */
  isShare: boolean;
  children: ReactNode;
}

/** The cards of a page about a transaction, or of the picture of it. */
export const DetailContent = ({ isShare, children }: ContentProps) => (
  <View style={isShare && styles.shared}>{children}</View>
);

export const DetailCard = ({ children }: { children: ReactNode }) => (
  <View style={styles.card}>{children}</View>
);

export const AmountRow = ({ label, value, isShare }: { label: TxLabel; value: string; isShare: boolean }) => (
  <Row label={label} isShare={isShare} textComponent={<Text style={styles.amount}>{value}</Text>} />
);

interface TxLinkProps {
  txHash?: string;
  isShare?: boolean;
  /** Shows the transaction in the explorer, where there is one to show. */
  open?: () => void;
}

/**
 * With isShare the link keeps its place in the layout, but it is disabled and has no role as a
 * link. Without `open` the whole pressable is left out and the card holds just the hash part.
 */
export const TxLinkCard = ({ txHash, isShare, open }: TxLinkProps) => (
  <DetailCard>
    <TxBottom txHash={txHash} isShare={isShare} />
    {open && (
      <Pressable
        testID="toBrowser"
        accessibilityRole={isShare ? undefined : 'link'}
        disabled={isShare}
        onPress={open}
        style={styles.browser}
      >
        <Text style={styles.link}>{t('find_detail_info')}</Text>
        <Image source={icon.viewMoreArrow} style={styles.arrow} />
      </Pressable>
    )}
  </DetailCard>
);

/**
 * The shared block is 335 wide and a card keeps its margin of 12 on both sides, so a card in the
 * picture is 335 - 24 = 311 wide.
 */
const styles = StyleSheet.create({
  shared: {
    width: 335,
    alignSelf: 'center',
    marginVertical: 20,
    borderRadius: 12,
    backgroundColor: color.t9,
  },
  card: {
    marginHorizontal: 12,
    marginBottom: 10,
    paddingHorizontal: 14,
    paddingVertical: 4,
    borderRadius: 8,
    backgroundColor: color.white,
  },
  amount: { color: color.t2, fontSize: 16, lineHeight: 22, fontWeight: '600', textAlign: 'right' },
  browser: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end', paddingVertical: 8 },
  link: { color: color.blueText, fontSize: 13, lineHeight: 19 },
  arrow: { width: 14, height: 14, marginLeft: 2 },
});
