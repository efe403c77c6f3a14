/*
 * Finds the block explorer of a network, builds the address of a transaction's or an account's
 * page there and opens it in the app's web view. The link component and the function that opens
 * the page choose the explorer in the same way, so the name in the label belongs to the site that
 * opens. The link is drawn by the explorer's name alone; whether there is a page to open is
 * decided on the press.
 */
import { Pressable, type StyleProp, Text, type ViewStyle } from 'react-native';
import { addParams, getHostFromUrl } from '@/base/url';
import { t } from '@/i18n/translate';
import { setting } from '@/platform/settings';
import { toPostView } from '@/services/support/pages';
import type { NetworkRecord } from '@/store/models/types';
import { getAddressUrl, getExplorer, getTxUrl } from '@/store/networks/explorers';
import { color, StyleSheet } from '@/ui/style';

type Explorers = Pick<NetworkRecord, 'blockExplorers' | 'omni'>;

/** The explorer that wants to know who sends its visitors. */
const REFERRED_EXPLORER = setting('REFERRED_EXPLORER', '');

/**
 * A network without an omni entry falls back to its ordinary explorers, even when isOmni is set.
 */
export const getBlockBrowser = (network: Explorers | undefined, isOmni = false) =>
  getExplorer((isOmni && network?.omni ? network.omni : network)?.blockExplorers);

interface Page {
  network: Explorers | undefined;
  txHash?: string;
  isOmni?: boolean;
  account?: string;
}

/** Opens the explorer's page of a transaction, or else of an account. */
export function toBrowserView({ network, txHash, isOmni, account = '' }: Page): void {
  const explorer = getBlockBrowser(network, isOmni);
  // A hash wins over an account, so the account matters only when the hash is missing or empty.
  const url = txHash ? getTxUrl(explorer, txHash) : getAddressUrl(explorer, account);
  if (!url) return;
  // Matching the end of the host lets subdomains of the explorer count too.
  const isReferred = REFERRED_EXPLORER && getHostFromUrl(url).endsWith(REFERRED_EXPLORER);
  toPostView(isReferred ? addParams({ url, params: { from: 'Velmora' } }) : url, explorer?.name ?? '');
}

/** A link to that page. */
export const ToBrowser = ({ style, ...page }: Page & { style?: StyleProp<ViewStyle> }) => {
  const website = getBlockBrowser(page.network, page.isOmni)?.name;
  // Without a name there is nothing to put into the label, so no link is drawn.
  if (!website) return null;
  return (
    <Pressable
      testID="toBrowser"
      accessibilityRole="link"
      hitSlop={10}
      onPress={() => toBrowserView(page)}
      style={[styles.link, style]}
    >
      <Text style={styles.text}>{`${t('detail_in_$website', { website })} >`}</Text>
    </Pressable>
  );
};

const styles = StyleSheet.create({
  link: { alignSelf: 'center', paddingVertical: 16 },
  text: { color: color.blueText, fontSize: 13, lineHeight: 19 },
});
