import { LinearGradient } from 'expo-linear-gradient';
import { ScrollView, View } from 'react-native';
import { useSelector } from 'react-redux';
import { isUpperCaseEqual, toChecksumAddressEllipsis } from '@/base/addresses/addresses';
import { formatTokenBalance } from '@/base/format/tokens';
import { t } from '@/i18n/translate';
import { genAssetTokenId } from '@/store/models/ids';
import type { AssetTokenRecord, WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import type { RootState } from '@/store/state';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { defaultAvatars } from '@/ui/icon/avatars';
import { Image } from '@/ui/icon/Image';
import { ListItem } from '@/ui/list/ListItem';
import { color, icon, StyleSheet } from '@/ui/style';

interface Props {
  data: readonly WalletRecord[];
  selectedWalletAddress?: string;
  /** Shows each wallet's balance of this token; wallets without any can't be chosen. */
  tokenAddress?: string;
  /** The network of the token; that of the app's current wallet without it. */
  chainId?: number | string | null;
  onSwitch: (wallet: WalletRecord, token?: AssetTokenRecord) => void;
}

interface Row {
  wallet: WalletRecord;
  token?: AssetTokenRecord;
}

const ADDRESS_LENGTH = 24;

const describe = ({ wallet, token }: Row, isOfToken: boolean) => {
  const { chainType, address } = wallet;
  if (!isOfToken) return toChecksumAddressEllipsis(address, chainType, ADDRESS_LENGTH);
  if (!token) return t('no_asset');
  const balance = formatTokenBalance({ chainType, balance: token.balance, decimal: token.decimal });
  return `${t('amount')}: ${balance} ${token.symbol}`;
};

const getStripe = (chainType: WalletRecord['chainType']) =>
  chainType in color.gradient
    ? color.gradient[chainType as keyof typeof color.gradient]
    : color.gradient.default;

const getAvatar = ({ avatar }: WalletRecord) =>
  defaultAvatars[String(avatar ?? '')] ?? (avatar ? { uri: String(avatar) } : undefined);

/** Wallets to choose one from, those that hold the token first. */
export function WalletPickList({ data, selectedWalletAddress, tokenAddress, chainId, onSwitch }: Props) {
  const isOfToken = Boolean(tokenAddress);
  useSelector(({ db }: RootState) => db);
  const network = chainId ?? selectNetworkByWallet(selectCurrentWallet()).chainId;

  const rows = data.map((wallet): Row => {
    if (!tokenAddress) return { wallet };
    const { chainType, address: walletAddress } = wallet;
    const id = genAssetTokenId({ chainId: network, chainType, walletAddress, tokenAddress });
    const token = selectAssetTokenById(id);
    return token?.balance ? { wallet, token } : { wallet };
  });
  const canChoose = ({ token }: Row) => !isOfToken || Boolean(token);

  return (
    <ScrollView style={styles.list}>
      {[...rows.filter(canChoose), ...rows.filter((row) => !canChoose(row))].map((row) => (
        <View key={row.wallet.id}>
          <ListItem
            title={row.wallet.name}
            description={describe(row, isOfToken)}
            thumb={getAvatar(row.wallet)}
            thumbStyle={styles.avatar}
            hasArrow={false}
            disabled={!canChoose(row)}
            style={canChoose(row) ? undefined : styles.off}
            extraAfter={
              isUpperCaseEqual(row.wallet.address, selectedWalletAddress) && (
                <Image source={icon.selectBlue} style={styles.mark} />
              )
            }
            onPress={() => onSwitch(row.wallet, row.token)}
          />
          <LinearGradient
            pointerEvents="none"
            colors={getStripe(row.wallet.chainType)}
            style={styles.stripe}
          />
        </View>
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  list: { maxHeight: 300 },
  avatar: { width: 36, height: 36, borderRadius: 18 },
  off: { backgroundColor: color.t9 },
  mark: { width: 20, height: 20 },
  stripe: { position: 'absolute', left: 0, top: 0, bottom: 0, width: 3 },
});
