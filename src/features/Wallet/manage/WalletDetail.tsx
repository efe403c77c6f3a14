/*
 * Two rows edit a wallet: one asks for a new name under the rule that it be free, the other opens
 * a dialog with the app's own pictures. Both show the record as the store has it. The picker keeps
 * its choice to itself until it is confirmed, then stores it and closes, and the row redraws from
 * the store.
 */
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { SettingItem } from '@/features/Common/SettingItem';
import { t } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import type { RootState } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { updateWallet } from '@/store/wallets/walletActions';
import { selectAllWallets, selectWalletById } from '@/store/wallets/walletSelectors';
import { Button, Image, Modal } from '@/ui';
import { defaultAvatars } from '@/ui/icon/avatars';
import { SettingItemBorder } from '@/ui/list/SettingItem';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';
import { WalletAvatar } from './WalletAvatar';
import { askForName, type NameRule } from './walletName';

/**
 * The wallet's own id is left out, so that keeping the present name passes. With "Main" and "Main
 * 2", renaming the second to "Main" fails while "Main 2" is accepted. The comparison is exact, so
 * "main" counts as another name.
 */
const isFree = (ownId: string): NameRule => ({
  // Reads the wallets when a name is checked, not when the rule is made, so one added in between
  // counts too.
  validator: (name) => !selectAllWallets().some((wallet) => wallet.id !== ownId && wallet.name === name),
  message: 'wallet_name_is_taken',
});

interface PickerProps {
  wallet: WalletRecord;
  onClose: () => void;
}

function AvatarPicker({ wallet: { id, avatar }, onClose }: PickerProps) {
  // Held as text because Object.keys gives strings: a stored number 3 has to equal the key '3' for
  // its mark to show.
  const [chosen, setChosen] = useState(String(avatar));
  const confirm = () => {
    // A chosen key is stored as digits, the form by which WalletAvatar tells the app's own
    // pictures from an address.
    dispatch(updateWallet({ id, avatar: chosen }));
    onClose();
  };
  // Keys count from 0 and the spoken labels from 1, so key '0' is read out as number 1. Without
  // Number the sum would join the texts to '01'.
  return (
    <View style={styles.dialog}>
      <Text accessibilityRole="header" style={styles.title}>
        {t('select_avatar')}
      </Text>
      <View role="radiogroup" aria-label={t('select_avatar')} style={styles.grid}>
        {Object.keys(defaultAvatars).map((key) => (
          <Pressable
            key={key}
            role="radio"
            aria-checked={key === chosen}
            aria-label={`${t('avatar')} ${Number(key) + 1}`}
            onPress={() => setChosen(key)}
            style={styles.cell}
          >
            <WalletAvatar wallet={{ avatar: key }} size={48} />
            {key === chosen ? <Image source={icon.checkedBlue} style={styles.mark} /> : null}
          </Pressable>
        ))}
      </View>
      <Button testID="confirmAvatar" title={t('confirm')} onPress={confirm} />
    </View>
  );
}

/**
 * Of the wallet passed in, only the id is used. The record comes from the store, so a new name or
 * picture shows without opening the screen again.
 */
function WalletDetailScreen({ wallet: { id } }: { wallet: Pick<WalletRecord, 'id'> }) {
  const wallet = useSelector((state: RootState) => selectWalletById(state, id));
  const [isPicking, setIsPicking] = useState(false);
  // Stands after the hooks, which have to run in the same order on each render, also on one where
  // the wallet is gone.
  if (!wallet) return null;
  // Serves both the picker's confirm and the modal's onModalHide, so isPicking ends as false
  // either way; a second call changes nothing.
  const close = () => setIsPicking(false);
  return (
    <View style={styles.page}>
      <SettingItem
        testID="changeWalletName"
        thumb={icon.passwordHint}
        title={t('change_wallet_name')}
        extraAfter={wallet.name}
        hasArrow={false}
        onPress={() => askForName({ wallet, title: t('change_wallet_name'), rules: [isFree(id)] })}
      />
      <SettingItemBorder />
      <SettingItem
        testID="changeAvatar"
        title={t('avatar')}
        extraAfter={<WalletAvatar wallet={wallet} />}
        hasArrow={false}
        onPress={() => setIsPicking(true)}
      />
      <Modal
        isVisible={isPicking}
        position="center"
        coverScreen
        onModalHide={close}
        accessibilityLabel={t('select_avatar')}
      >
        <AvatarPicker wallet={wallet} onClose={close} />
      </Modal>
    </View>
  );
}

WalletDetailScreen.navigationOptions = () => ({ title: t('wallet_detail') });

/** A wallet's name, which no other may have here, and its picture. */
export const WalletDetail = withScreenComponent(WalletDetailScreen);

const styles = StyleSheet.create({
  page: { flex: 1, paddingTop: 12, backgroundColor: color.t9 },
  dialog: { width: 310, padding: 20, borderRadius: 14, backgroundColor: color.white },
  title: { color: color.t2, fontSize: 17, lineHeight: 24, fontWeight: '500', textAlign: 'center' },
  grid: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', marginVertical: 16 },
  cell: { margin: 8 },
  mark: { position: 'absolute', top: -6, right: -6, width: 18, height: 18 },
});
