import { useRef, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { BottomBar, FormPage } from '@/features/Common/FormPage';
import { WalletPickList } from '@/features/SignFlow/steps/WalletPickList';
import { t, tt } from '@/i18n/translate';
import { hasOwnPassword } from '@/store/wallets/sources';
import { selectAllWallets } from '@/store/wallets/walletSelectors';
import { Button, Image, Popup, Toast } from '@/ui';
import { PasswordInput } from '@/ui/dialog/PasswordInput';
import { showAlert } from '@/ui/dialog/showAlert';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';
import { showSuccess } from '@/ui/toast/successToast';
import { verifyWalletPassword } from '@/wallet/accounts/walletPassword';
import { type LockProps, prepareUnlock } from './unlock';

function DoorPasswordScreen({ isCover }: LockProps) {
  const wallets = useSelector(selectAllWallets).filter(hasOwnPassword);
  const [chosenId, setChosenId] = useState('');
  const wallet = wallets.find(({ id }) => id === chosenId) ?? wallets[0];
  const [password, setPassword] = useState('');
  const [isChoosing, setIsChoosing] = useState(false);
  const isBusy = useRef(false);

  const handleVerifyPassword = async () => {
    if (isBusy.current || !wallet || !password) return;
    isBusy.current = true;
    Toast.loading(t('loading'));
    const unlock = prepareUnlock({ isCover });
    try {
      await verifyWalletPassword(wallet, password);
      showSuccess(t('unlocked_success'), unlock);
    } catch (error) {
      const { message } = error as Error;
      void Toast.hide();
      if (message) showAlert('', tt(message));
    }
    isBusy.current = false;
  };

  const footer = (
    <BottomBar style={styles.bar}>
      <Button
        size="large"
        testID="unlock"
        title={t('confirm')}
        disabled={!wallet || !password}
        onPress={handleVerifyPassword}
        containerStyle={styles.confirm}
      />
    </BottomBar>
  );

  return (
    <FormPage style={styles.page} contentStyle={styles.content} footer={footer}>
      <Text accessibilityRole="header" style={styles.title}>
        {t('verify_by_wallet_password')}
      </Text>
      {wallet ? (
        <>
          <View style={styles.row}>
            <Text numberOfLines={1} style={styles.name}>
              {wallet.name}
            </Text>
            <Pressable
              accessibilityRole="button"
              testID="selectWallet"
              hitSlop={10}
              onPress={() => setIsChoosing(true)}
              style={styles.select}
            >
              <Text style={styles.link}>{t('select_wallet')}</Text>
              <Image source={icon.shevronSmall5} style={styles.chevron} />
            </Pressable>
          </View>
          <PasswordInput
            testID="unlockPassword"
            value={password}
            onChangeText={setPassword}
            onSubmitEditing={handleVerifyPassword}
          />
        </>
      ) : (
        <Text style={styles.none}>{t('can_not_find_wallet')}</Text>
      )}
      <Popup
        visible={isChoosing}
        header={{ title: t('select_wallet') }}
        onClosed={() => setIsChoosing(false)}
      >
        <WalletPickList
          data={wallets}
          selectedWalletAddress={wallet?.address}
          onSwitch={({ id }) => {
            setChosenId(id);
            setIsChoosing(false);
          }}
        />
      </Popup>
    </FormPage>
  );
}

DoorPasswordScreen.navigationOptions = { title: '' };

/** The password of any wallet whose keys are on the phone opens the lock. */
export const DoorPassword = withScreenComponent(DoorPasswordScreen);

const styles = StyleSheet.create({
  page: { backgroundColor: color.white },
  content: { padding: 24 },
  title: { color: color.t2, fontSize: 20, lineHeight: 28, fontWeight: '600' },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', marginTop: 32 },
  name: { flexShrink: 1, marginRight: 16, color: color.t2, fontSize: 15, lineHeight: 22 },
  select: { flexDirection: 'row', alignItems: 'center', minHeight: 32 },
  link: { color: color.blueText, fontSize: 14 },
  chevron: { width: 16, height: 16 },
  none: { marginTop: 32, color: color.t4, fontSize: 15, lineHeight: 22 },
  bar: { borderTopWidth: 0, paddingHorizontal: 24, paddingTop: 12 },
  confirm: { marginBottom: 12 },
});
