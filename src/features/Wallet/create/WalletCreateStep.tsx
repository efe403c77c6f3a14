/*
 * Takes a name and a password, drafts a wallet and shows its phrase on the MnemonicGuide screen,
 * whose callback completes the draft. The first half is start, the second finish, and they share
 * one loading form, so a press or confirmation that comes during work is ignored. The completed
 * wallet goes to record, which stores it and returns the navigation to run after the success
 * notice. After each wait isOpen is asked again, so a screen that was left in the meantime doesn't
 * navigate.
 */
import { useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { type ChainType, isEos, isOldTcChain } from '@/base/chainTypes';
import { messageOf } from '@/base/text';
import { BottomBar, FormPage } from '@/features/Common/FormPage';
import { formFail, formLoading, useLoadingForm } from '@/features/Common/form';
import { PrimaryActionButton } from '@/features/Common/PrimaryActionButton';
import { useFirstPress } from '@/features/Common/useFirstPress';
import { NamePasswordForm, type NamePasswordFormHandle } from '@/features/Identity/NamePasswordForm';
import { recordWallet } from '@/features/Wallet/recordWallet';
import { t, tt } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { firebaseMessage } from '@/services/push/push';
import { dispatch } from '@/store/storeAccessor';
import { WALLET_TYPES } from '@/store/wallets/paths';
import { createEosPendingAccount } from '@/store/wallets/walletActions';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { type ScreenProps, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { StyleSheet } from '@/ui/style';
import { showSuccess } from '@/ui/toast/successToast';
import { overWalletLimit } from '@/wallet/accounts/identityWallets';
import { draftWallet, type WalletDraft } from './newWallet';

interface Params {
  chainType: ChainType;
}

/** Records the wallet; gives what follows the notice of the success. */
function record(wallet: Awaited<ReturnType<WalletDraft['complete']>>, isAwaited: boolean): () => void {
  if (isEos(wallet.chainType)) {
    // There is no wallet until an account is registered for the keys.
    dispatch(createEosPendingAccount(wallet));
    return () => {
      // The screens of the phrase have done their work.
      NavigationService.popToTop();
      NavigationService.navigateWithoutThrottle({
        screen: 'EosRegisterAccount',
        passProps: { wallet, from: 'WalletsManage' },
      });
    };
  }
  recordWallet(wallet, isAwaited);
  // Not awaited, so the success notice doesn't wait for the device to be synced.
  void firebaseMessage.syncDevice();
  return () => {
    NavigationService.popToTop();
    NavigationService.navigateWithoutThrottle({ screen: 'AssetsTab' });
  };
}

/**
 * Older chains other than EOS get a text of their own; EOS shares the one of the newer chains.
 */
const getSuccessText = (chainType: ChainType) =>
  t(isOldTcChain(chainType) && !isEos(chainType) ? 'loading_success' : 'create_successful');

function WalletCreateStepScreen({ chainType }: Params) {
  const fields = useRef<NamePasswordFormHandle>(null);
  const form = useLoadingForm();
  // Disabled until the form reports otherwise. The setter is passed to the form as onButtonEnable,
  // and the value it gets there means disabled, not enabled.
  const [isDisabled, setIsDisabled] = useState(true);
  const { isOpen } = form.page;

  const finish = async (draft: WalletDraft) => {
    // The phrase screen's callback holds the form object of an earlier draw, so this guard depends
    // on isLoading being read live from it. The draft lives in that callback too, which is why a
    // failed attempt can be repeated with the same phrase.
    if (form.isLoading || !isOpen()) return;
    formLoading(form, true, t('creating'));
    try {
      // The arguments are evaluated in order, so isOpen is asked after the wallet is complete and
      // tells whether the user is still here then.
      const goOn = record(await draft.complete(), isOpen());
      // Loading ends only in this callback, so no second confirmation can slip in while the notice
      // is up.
      showSuccess(getSuccessText(chainType), () => {
        form.setLoading(false);
        if (isOpen()) goOn();
      });
    } catch (error) {
      formFail(form, tt(messageOf(error)));
    }
  };

  const start = useFirstPress(async () => {
    Keyboard.dismiss();
    if (form.isLoading) return;
    // At the limit nothing is drafted, and the button stays disabled until the form reports again.
    if (overWalletLimit(chainType)) {
      setIsDisabled(true);
      return;
    }
    // Must come before getFormValue below. A form that isn't mounted counts as invalid.
    if (!fields.current?.validate()) return;
    formLoading(form, true, t('creating'));
    try {
      const draft = await draftWallet(chainType, fields.current.getFormValue());
      // Has to come before the phrase screen opens, because finish returns at once while the form
      // is loading.
      formLoading(form, false);
      // The user left while the phrase was being made: the draft is dropped and no wallet is
      // recorded.
      if (!isOpen()) return;
      NavigationService.navigateWithoutThrottle({
        screen: 'MnemonicGuide',
        passProps: { data: draft.mnemonic, comeFrom: 'WalletCreateStep', callback: () => void finish(draft) },
      });
      track('wallet_manage_create_success', { to_chainType: chainType });
    } catch (error) {
      formLoading(form, false);
      showAlert(null, tt(messageOf(error)));
    }
  });

  return (
    <FormPage
      contentStyle={styles.content}
      footer={
        <BottomBar style={styles.bar}>
          <PrimaryActionButton
            testID="create"
            title={t('create')}
            disabled={isDisabled || form.isLoading}
            onPress={start}
          />
        </BottomBar>
      }
    >
      <NamePasswordForm ref={fields} onButtonEnable={setIsDisabled} />
    </FormPage>
  );
}

WalletCreateStepScreen.navigationOptions = ({ route }: Required<ScreenProps>) => {
  const { chainType } = (route.params ?? {}) as Partial<Params>;
  // The check for a chainType keeps missing params from matching an entry that has no chain
  // either. The title is then filled with an empty name.
  const type = WALLET_TYPES.find((candidate) => chainType && candidate.chainType === chainType);
  return { title: t('create_$chaintype_wallet', { chainType: type?.name ?? '' }) };
};

/** Makes a wallet of one chain with a phrase of its own. */
export const WalletCreateStep = withScreenComponent(WalletCreateStepScreen);

const styles = StyleSheet.create({
  content: { paddingHorizontal: 20, paddingTop: 20, paddingBottom: 24 },
  bar: { paddingTop: 12 },
});
