/*
 * Offers transfer and trade for one NFT, and renders nothing while useIsInReview is true. Each
 * press is tracked and then opens its target with everything it needs in the parameters: transfer
 * leads to the TransferNFT screen, trade to a modal. Transfer depends on ownership and on the
 * network's native coin, whereas trade is open to everyone, as it only passes on marketplaces.
 */
import { Pressable, Text, View } from 'react-native';
import { textOverflow } from '@/base/format/text';
import { toBN } from '@/base/math';
import type { TransferFormProps } from '@/features/Transfer/useTransferForm';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { useCurrentNetwork, useCurrentWallet, useIsInReview, useNativeToken } from '@/store/storeHooks';
import { Image } from '@/ui';
import { Overlay } from '@/ui/modal/Backdrops';
import { withModalName } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet, size } from '@/ui/style';
import type { NftContract, NftItem, NftMarketplace, Ownership } from '../NftService';
import { getNftTitle } from '../nftTexts';

/**
 * The ownership is checked by the parent; the bar trusts isOwner and hands balance on to the
 * transfer screen.
 */
interface Props extends Ownership {
  nft: NftItem;
  contract: NftContract;
  marketplaces: NftMarketplace[];
}

/**
 * The id ends up in the test id and is also the title that trackPress reports, so renaming one
 * changes the analytics.
 */
interface EntryProps {
  id: 'transfer' | 'trade';
  title: string;
  source: (typeof icon)['transfer'];
  disabled?: boolean;
  onPress: () => void;
}

/**
 * The limit given to textOverflow for the visible label; the accessibility label keeps the full
 * title.
 */
const LONGEST_TITLE = 10;
/**
 * Height of the trade modal when there are no marketplaces at all.
 */
const UNAVAILABLE_HEIGHT = 300;

const Entry = ({ id, title, source, disabled, onPress }: EntryProps) => (
  <Pressable
    testID={`nft-${id}`}
    accessibilityRole="button"
    accessibilityLabel={title}
    disabled={disabled}
    onPress={onPress}
    style={({ pressed }) => [styles.entry, pressed && styles.pressed, disabled && styles.disabled]}
  >
    <Image source={source} style={size.icon} />
    <Text numberOfLines={1} adjustsFontSizeToFit style={styles.title}>
      {textOverflow(title, LONGEST_TITLE)}
    </Text>
  </Pressable>
);

/** What can be done with an NFT. */
export function ActionBar({ nft, contract, isOwner, balance, marketplaces }: Props) {
  const wallet = useCurrentWallet();
  const network = useCurrentNetwork();
  const coin = useNativeToken(wallet, network);
  // useIsInReview is a hook too, so it and the hooks above must run before this return on every
  // render.
  if (useIsInReview()) return null;

  const trackPress = (title: EntryProps['id']) =>
    track('nfttoken_detail_functionbar', {
      actionType: 'click',
      collectionName: contract.name,
      type: nft.contentType,
      title,
    });

  const openTransfer = () => {
    // The button is disabled without a coin but does not look at the wallet, so both are checked
    // here before their fields are read.
    if (!wallet || !coin) return;
    trackPress('transfer');
    const { chainType, chainId } = network;
    // The asset here is the native coin, not the NFT, which travels beside it in passProps. Gas
    // starts at zero.
    const payParams: TransferFormProps['payParams'] = {
      selectedWallet: wallet,
      selectedAssetToken: coin,
      from: wallet.address,
      gas: toBN(0),
      decimal: coin.decimal,
      chainType,
      chainId,
    };
    const passProps = {
      title: t('transfer_$symbol', { symbol: getNftTitle(nft, contract) }),
      subTitle: network.chainName,
      titleLines: 1,
      subTitleLines: 1,
      subTitleColor: { color: color.t4 },
      currentNetwork: network,
      balance,
      nft,
      contract,
      payParams,
    };
    NavigationService.navigate({ screen: 'TransferNFT', passProps });
  };

  const openTrade = () => {
    trackPress('trade');
    // The field is typed unknown because it comes from the server. Anything but an array counts as
    // no ids, so no marketplace matches.
    const ids: unknown[] = Array.isArray(contract.marketplaceIds) ? contract.marketplaceIds : [];
    // A marketplace is kept if the collection names its id: with ids a and c, the list a, b, c
    // becomes a, c. Spreading false adds no keys, so the overrides apply only when the whole
    // marketplaces prop is empty, not when the filter leaves nothing.
    const params = {
      nft,
      contract,
      marketplaces: marketplaces.filter(({ id }) => ids.includes(id)),
      from: 'trade',
      ...(marketplaces.length === 0 && {
        overrideModalHeight: UNAVAILABLE_HEIGHT,
        overrideOverlay: <Overlay.Secondary />,
      }),
    };
    NavigationService.navigate(withModalName('NftTradeModal', params));
  };

  return (
    <View style={styles.bar}>
      <Entry
        id="transfer"
        title={t('nft_detail_action_bar_transfer_out')}
        source={icon.transferNft}
        disabled={!isOwner || !coin}
        onPress={openTransfer}
      />
      <View style={styles.separator} />
      <Entry id="trade" title={t('trade')} source={icon.transfer} onPress={openTrade} />
    </View>
  );
}

/**
 * In an entry's style list disabled comes after pressed, so its opacity of 0.3 wins over 0.6.
 */
const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    marginHorizontal: 15,
    marginTop: 20,
    borderRadius: 12,
    backgroundColor: color.t9,
  },
  entry: { flex: 1, alignItems: 'center', paddingVertical: 12, paddingHorizontal: 8 },
  pressed: { opacity: 0.6 },
  disabled: { opacity: 0.3 },
  title: { marginTop: 4, color: color.t2, fontSize: 13 },
  separator: { width: size.pixel, height: 28, backgroundColor: color.border },
});
