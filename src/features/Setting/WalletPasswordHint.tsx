import { useEffect, useRef, useState } from 'react';
import { Pressable } from 'react-native';
import { useSelector } from 'react-redux';
import { FormPage } from '@/features/Common/FormPage';
import { LONGEST_HINT } from '@/features/Common/passwordRules';
import { t } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { isIdentityWallet } from '@/store/wallets/sources';
import { updateWallet } from '@/store/wallets/walletActions';
import { selectAllWallets } from '@/store/wallets/walletSelectors';
import { Image } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { useClose } from '@/ui/navigation/useClose';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { icon, StyleSheet, size } from '@/ui/style';
import { showSuccess } from '@/ui/toast/successToast';
import { useDoneButton } from './doneButton';
import { SecretInput } from './SecretInput';

const SUBMIT_PAUSE = 200;

/** The wallets of an identity share their password, and so its hint. */
const listSharing = (wallet: WalletRecord) =>
  isIdentityWallet(wallet.source)
    ? selectAllWallets().filter(({ source }) => isIdentityWallet(source))
    : [wallet];

interface Props extends ScreenProps {
  /** Without one the identity's hint is edited. */
  wallet?: WalletRecord;
  /** The opener says so, too. */
  isIdentity?: boolean;
}

function WalletPasswordHintScreen({ wallet: given, ...place }: Props) {
  const wallet = useSelector(selectAllWallets).find(({ id, source }) =>
    given ? id === given.id : isIdentityWallet(source),
  );
  const stored = wallet?.passwordHint ?? '';
  const [hint, setHint] = useState(stored);
  const [isShown, setIsShown] = useState(false);
  const isSaved = useRef(false);
  const close = useClose();
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  const canSubmit = hint !== '' && hint !== stored;
  useDoneButton(place, 'handleSubmitDebounce', canSubmit);

  const submit = () => {
    if (!wallet || !canSubmit || isSaved.current) return;
    if (hint.length > LONGEST_HINT) return showAlert('', t('password_hint_less_than_42_characters'));
    isSaved.current = true;
    for (const { id } of listSharing(wallet)) dispatch(updateWallet({ id, passwordHint: hint }));
    showSuccess(t('change_success'), close);
  };
  const latestSubmit = useRef(submit);
  latestSubmit.current = submit;

  const handleSubmitDebounce = () => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => latestSubmit.current(), SUBMIT_PAUSE);
  };
  useScreenHandlers({ handleSubmitDebounce });

  return (
    <FormPage contentStyle={styles.content}>
      <SecretInput
        testID="hint"
        accessibilityLabel={t('password_hint')}
        placeholder={t('input_password_hint')}
        keyboardType="ascii-capable"
        maxLength={LONGEST_HINT}
        secureTextEntry={!isShown}
        editable={isShown}
        value={hint}
        onChangeText={setHint}
        after={
          <Pressable
            accessibilityRole="switch"
            accessibilityLabel={t('password_hint')}
            aria-checked={isShown}
            testID="showHint"
            hitSlop={12}
            onPress={() => setIsShown(!isShown)}
          >
            <Image source={isShown ? icon.showAssets : icon.hideAssets} style={size.icon} />
          </Pressable>
        }
      />
    </FormPage>
  );
}

WalletPasswordHintScreen.navigationOptions = () => ({ title: t('password_hint') });

/** Edits what reminds the user of a password. */
export const WalletPasswordHint = withScreenComponent(WalletPasswordHintScreen);

const styles = StyleSheet.create({ content: { paddingVertical: 20 } });
