/*
 * Gathers the user's consent to five risks and a verified password, then turns the bill into
 * stages that SignModal runs. Ticks collect in one list of text keys, and the pay button is
 * enabled once that list holds every risk. A press goes to pay, which drops repeated presses and
 * reports failures, and on to confirm, which seals the deposit, asks for the password, has it
 * verified and builds the stages. The stages have to be in state by the time the sheet opens,
 * because the sheet starts them at once.
 */
import { useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { INFSTONES_TERMS_PAGE } from '@/base/buildConfig';
import { messageOf } from '@/base/text';
import { createNetworkNode } from '@/chains/ethereum/networkNode';
import { type TextKey, t, tt } from '@/i18n/translate';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { track } from '@/services/analytics/analytics';
import { toPostView } from '@/services/support/pages';
import { useCurrentNetwork } from '@/store/storeHooks';
import { showAlert } from '@/ui/dialog/showAlert';
import { passwordPrompt } from '@/ui/dialog/showPrompt';
import { FormCheckbox } from '@/ui/form/FormCheckbox';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { usePage } from '@/ui/navigation/usePage';
import { color, icon, StyleSheet } from '@/ui/style';
import { Card } from '../kit/cards';
import { Header, NextStep, SubTitle } from '../kit/layout';
import { screenWithHelper } from '../kit/screens';
import { pageStyles } from '../pageStyles';
import { INFSTONES_WEBSITE_TITLE } from '../stakingTypes';
import { sealDeposit } from './depositSigning';
import { type Bill, findPayer } from './payer';
import { isCovered, toWei } from './payment';
import { PURCHASE_ARTICLE } from './purchaseRoutes';
import { SignModal } from './SignModal';
import { genSignFlowStages, type Stage } from './signStages';

/**
 * The amount and the fee are both in ether: hasBalance puts them through toWei before comparing
 * them with the balance.
 */
interface Props extends Bill {
  validatorCount: number;
  payingDays: number;
}

const RISKS: TextKey[] = ['risk_term_0', 'risk_term_1', 'risk_term_2', 'risk_term_3', 'risk_term_4'];

const squareIcons = { normal: icon.checkboxSquareUnchecked, checked: icon.checkboxSquareChecked };

const openTerms = () => toPostView(INFSTONES_TERMS_PAGE, INFSTONES_WEBSITE_TITLE);

interface RiskProps {
  textKey: TextKey;
  isChecked: boolean;
  onChange: (isChecked: boolean) => void;
}

/**
 * Only the first entry of RISKS carries the link to the terms, so reordering that list moves the
 * link to another risk.
 */
const Risk = ({ textKey, isChecked, onChange }: RiskProps) => (
  <FormCheckbox
    testID={textKey}
    accessibilityLabel={t(textKey)}
    checked={isChecked}
    icon={squareIcons}
    styles={styles.checkbox}
    onChange={({ target }) => onChange(target.checked)}
  >
    <Text style={styles.risk}>
      {t(textKey)}
      {textKey === RISKS[0] && (
        <Text accessibilityRole="link" onPress={openTerms} style={styles.link}>
          {t('infStones_protocol')}
        </Text>
      )}
    </Text>
  </FormCheckbox>
);

/**
 * Turns the two callbacks of the prompt into one promise: the first resolves with the typed text,
 * the second with undefined. That lets confirm tell giving up from an entry that was left empty.
 */
const askPassword = () =>
  new Promise<string | undefined>((resolve) => {
    passwordPrompt(t('wallet_password'), '', resolve, () => resolve(undefined));
  });

function RiskPage(props: Props) {
  const { address, validatorCount, amount, payingDays, fee } = props;
  const [checked, setChecked] = useState<TextKey[]>([]);
  const [isBusy, setIsBusy] = useState(false);
  /** They know the password, and go with this screen. */
  const [stages, setStages] = useState<Stage[]>([]);
  // The sheet opens when this turns true. Its onClose sets it back to false, without which a later
  // payment could not open the sheet again.
  const [isSigning, setIsSigning] = useState(false);
  const network = useCurrentNetwork();
  const page = usePage();
  const areAllChecked = RISKS.every((risk) => checked.includes(risk));

  // Handed to the stages uncalled, so the node is asked for the balance whenever a stage calls it,
  // not once while the password is being checked.
  const hasBalance = async () => {
    const node = createNetworkNode(network);
    return isCovered(await node.getEtherBalance(address), toWei(amount), toWei(fee));
  };

  const confirm = async () => {
    const { chainId } = network;
    // Done before the first wait: if sealing throws, pay shows the error and the user is not asked
    // for a password.
    const deposit = sealDeposit(props, chainId);
    const { fileId = '' } = findPayer(props);
    const password = await askPassword();
    // Giving up is not a failure: no event and no alert follow, and pay still clears isBusy.
    if (password === undefined) return;
    // The resolved value is not used. Only a rejection stops the purchase here, and it ends in the
    // catch of pay.
    await page.during(t('loading'), () => legacyKeyStore.verifyPassword({ id: fileId, password }));
    // The user may have left the page during the verification, and then no signing must start.
    if (!page.isOpen()) return;
    track('infstones_staking_risk$next', { is_success: true });
    const bill = { amount, address, fee, validatorCount, payingDays };
    const purchase = { ...bill, password, chainId, deposit, hasBalance };
    // Comes before setIsSigning so that the sheet cannot open on an empty or earlier list, whose
    // stages it would run.
    setStages(genSignFlowStages(purchase));
    setIsSigning(true);
  };

  const pay = async () => {
    if (!areAllChecked) return showAlert(t('plz_confirm_risk'));
    // The button depends on the ticks alone and stays enabled while confirm waits, so a further
    // press is dropped here.
    if (isBusy) return;
    setIsBusy(true);
    try {
      await confirm();
    } catch (error) {
      // Analytics gets the message as it was thrown, the user its translation.
      const message = messageOf(error);
      track('infstones_staking_risk$next', { is_success: false, message });
      showAlert(tt(message));
    } finally {
      setIsBusy(false);
    }
  };

  return (
    <>
      <ScrollView style={pageStyles.page} contentContainerStyle={pageStyles.content}>
        <Header
          title={t('risk_confirm')}
          progress={{ stage: 3, total: 3, color: color.stakingETH2 }}
          subTitle={t('risk_confirm_desc')}
        />
        <View style={styles.address}>
          <Text style={styles.addressText}>{address}</Text>
        </View>
        <SubTitle>{t('aware_following_risk')}</SubTitle>
        <Card style={styles.risks}>
          {RISKS.map((risk) => (
            <Risk
              key={risk}
              textKey={risk}
              isChecked={checked.includes(risk)}
              onChange={(isChecked) =>
                setChecked((others) =>
                  isChecked ? [...others, risk] : others.filter((other) => other !== risk),
                )
              }
            />
          ))}
        </Card>
      </ScrollView>
      <NextStep disabled={!areAllChecked} onPress={() => void pay()}>
        {t('confirm_pay')}
      </NextStep>
      <SignModal
        visible={isSigning}
        stages={stages}
        onClose={() => setIsSigning(false)}
        onQuit={() => NavigationService.pop(4)}
      />
    </>
  );
}

/** The last step before a purchase: the user takes note of its risks and gives the password. */
export const RiskConfirm = screenWithHelper({ addr: PURCHASE_ARTICLE })(RiskPage);

/**
 * The checkbox styles stay a group of their own because FormCheckbox takes them as one object; the
 * others are spread flat.
 */
const styles = {
  checkbox: StyleSheet.create({
    wrapper: { flexDirection: 'row', alignItems: 'flex-start' },
    icon: { width: 20, height: 20 },
  }),
  ...StyleSheet.create({
    address: { marginBottom: 20, padding: 18, borderRadius: 8, backgroundColor: color.white },
    addressText: { color: color.t2, fontSize: 13, lineHeight: 19 },
    risks: { marginTop: 10 },
    risk: { flex: 1, marginLeft: 10, color: color.label, fontSize: 14, lineHeight: 21 },
    link: { color: color.main },
  }),
};
