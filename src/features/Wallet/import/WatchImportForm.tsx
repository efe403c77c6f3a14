import { useState } from 'react';
import { Keyboard, Text } from 'react-native';
import { BUILD_ENV, ENV } from '@/base/buildConfig';
import { isAddress } from '@/base/chains';
import { type ChainType, chainTypes } from '@/base/chainTypes';
import { generateRandomString } from '@/base/randomId';
import { BottomBar, FormPage } from '@/features/Common/FormPage';
import { checkForm, useLoadingForm } from '@/features/Common/form';
import { ImportTextArea } from '@/features/Common/ImportTextArea';
import { PrimaryActionButton } from '@/features/Common/PrimaryActionButton';
import { recordWallet } from '@/features/Wallet/recordWallet';
import { type TextKey, t } from '@/i18n/translate';
import { firebaseMessage } from '@/services/push/push';
import { toHelpCenter } from '@/services/support/pages';
import { getExportMode, WATCHING } from '@/store/wallets/sources';
import type { FormRules } from '@/ui/form/validate';
import { NavigationService } from '@/ui/navigation/NavigationService';
import type { Page } from '@/ui/navigation/usePage';
import { color, StyleSheet } from '@/ui/style';
import { showSuccess } from '@/ui/toast/successToast';
import { randomName } from '@/wallet/accounts/identityWallets';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import { HardwareWalletCard } from './HardwareWalletCard';
import { type ImportFormProps, useScannedContent } from './importForm';
import { findWalletByAddress } from './importParams';

const HELP_ARTICLE = '360003147833';
const PROOF_LENGTH = 10;

/** Unforeseeable, so that no older signature serves as the proof. */
const generateTypedData = () => [{ name: 'data', type: 'string', value: generateRandomString(PROOF_LENGTH) }];

/** Resolves when the user has been led to the new wallet. */
async function addWatchWallet(chainType: ChainType, address: string, { isOpen }: Page): Promise<void> {
  recordWallet({
    chainType,
    address,
    name: randomName(chainType),
    source: WATCHING,
    exportMode: getExportMode(chainType, WATCHING),
  });
  void firebaseMessage.syncDevice();
  await new Promise<void>((resolve) => showSuccess(t('watch_success'), resolve));
  await signFlowService.hide();
  if (!isOpen()) return;
  NavigationService.popToTop();
  NavigationService.navigateWithoutThrottle({ screen: 'AssetsTab' });
}

/** A cold device has to prove that it holds the keys of the address. */
const requestProof = (chainType: ChainType, address: string, page: Page) =>
  signFlowService.ethereumSignAddColdWallet(
    { chainType: chainTypes.ETHEREUM, address, typedData: generateTypedData() },
    { mode: 'sign_typed_data', isAddWatch: 1 },
    {
      onSignComplete: () => addWatchWallet(chainType, address, page),
      i18Text: {
        onlineQRCode: { title: t('personal_sign'), content: t('open_offline_wallet_to_approve') },
        onlineQRReader: {
          title: t('complete_sign'),
          content: t('scan_offline_code_or_import_signature'),
          button: t('confirm'),
        },
      },
    },
  );

/** Adds an address without its keys. */
export function WatchImportForm({ chainType, importContent }: ImportFormProps) {
  const [address, setAddress] = useState(importContent);
  const form = useLoadingForm();
  useScannedContent(importContent, setAddress);

  const rules: FormRules<{ address: string }, TextKey> = {
    address: {
      validate: [
        { validator: (text) => isAddress(text, chainType), message: 'invalid_address' },
        { validator: (text) => !findWalletByAddress(text), message: 'duplicated_address' },
      ],
    },
  };

  const handleShowConfirm = async () => {
    Keyboard.dismiss();
    if (form.isLoading || !checkForm(form, rules, { address })) return;
    form.setLoading(true);
    const add = BUILD_ENV === ENV.PRODUCTION ? requestProof : addWatchWallet;
    await add(chainType, address, form.page).finally(() => form.setLoading(false));
  };

  return (
    <FormPage
      contentStyle={styles.form}
      footer={
        <BottomBar style={styles.bar}>
          <PrimaryActionButton
            testID="watchSubmit"
            title={t('next')}
            disabled={!address || form.isLoading}
            onPress={handleShowConfirm}
          />
        </BottomBar>
      }
    >
      <ImportTextArea
        testID="watchAddress"
        label={t('watching')}
        placeholder={t('wallet_address')}
        numberOfLines={3}
        value={address}
        onChangeText={(text) => setAddress(text.trim())}
        onPress={() => toHelpCenter('', HELP_ARTICLE)}
        wrapperStyle={styles.field}
      />
      <Text style={styles.description}>{t('watching_wallet_desc')}</Text>
      <HardwareWalletCard />
    </FormPage>
  );
}

const styles = StyleSheet.create({
  form: { paddingHorizontal: 15, paddingTop: 20, paddingBottom: 30 },
  field: { marginBottom: 10 },
  description: { paddingHorizontal: 10, color: color.t4, fontSize: 13, lineHeight: 19 },
  bar: { paddingTop: 10 },
});
