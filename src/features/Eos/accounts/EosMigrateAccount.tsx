/*
 * Shows the keys of an EOS account before and after the upgrade, and signs and sends the
 * transaction that replaces them. The button first settles a migration that may already have been
 * made, and only then requests a new one and opens the signing flow, which calls back with the
 * signed result. Two refs guard this path: one covers the preparation, the other the sending, and
 * the second is released only by a failure whose outcome is known. Once sent, or possibly sent,
 * the migration is followed in the background while the user leaves the page.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { ADDRESS_EOS } from '@/base/constants';
import { messageOf } from '@/base/text';
import { setProviderForWallet } from '@/chains/providers/setProvider';
import { BottomBar, FormPage } from '@/features/Common/FormPage';
import { t, tt } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { useWallet } from '@/store/storeHooks';
import { selectMainAssetTokenByWallet } from '@/store/tokens/tokenSelectors';
import { DerivedMode } from '@/store/wallets/sources';
import { Button, Placeholder } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { useClose } from '@/ui/navigation/useClose';
import { usePage } from '@/ui/navigation/usePage';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';
import { showSuccess } from '@/ui/toast/successToast';
import { handleTransaction } from '@/wallet/eos/transactions';
import type { SendError } from '@/wallet/senders/SendDispatcher';
import type { SendParams, SignedResult } from '@/wallet/senders/sendParams';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import { transferSend } from '@/wallet/transfer/transferSend';
import { followMigration, getKeys, getMigration, settleMigration } from './migration';

/**
 * Each number completes a pair of translation keys, as 3 gives eos_migrate_question_3 and
 * eos_migrate_answer_3. `as const` keeps them literal, so that the keys built from them can be
 * type-checked.
 */
const QUESTIONS = [1, 2, 3, 4, 5] as const;

interface SectionProps {
  title: string;
  /** Without it the section is always open. */
  fold?: { isOpen: boolean; onToggle: () => void; testID: string };
  children: ReactNode;
}

/**
 * Folded children are not rendered at all, so any state inside them would be lost on folding.
 */
const Section = ({ title, fold, children }: SectionProps) => (
  <View style={styles.section}>
    <View style={styles.heading}>
      <Text accessibilityRole="header" style={styles.title}>{`| ${title}`}</Text>
      {fold && (
        <Pressable accessibilityRole="button" testID={fold.testID} hitSlop={10} onPress={fold.onToggle}>
          <Text style={styles.link}>{t(fold.isOpen ? 'fold' : 'unfold')}</Text>
        </Pressable>
      )}
    </View>
    {(!fold || fold.isOpen) && children}
  </View>
);

/**
 * A key that the wallet doesn't have shows as a dash.
 */
const Key = ({ label, value }: { label: string; value?: string }) => (
  <View>
    <Text style={styles.label}>{label}</Text>
    <Text style={styles.key}>{value ?? '-'}</Text>
  </View>
);

/**
 * Steps back before it opens the history, so that returning from there doesn't lead to this page
 * again. Without a main token it only steps back.
 */
function goHistory({ id }: WalletRecord): void {
  const token = selectMainAssetTokenByWallet(id);
  NavigationService.back();
  if (!token) return;
  NavigationService.navigateWithoutThrottle({
    screen: 'EosAssetTxsScreen',
    passProps: { title: token.symbol, assetTokenId: token.id },
  });
}

/** Sends the signed migration, once. */
function useMigration(wallet: WalletRecord) {
  // A ref rather than state, because it must hold at once: a second tap can come before the next
  // render.
  const isBusy = useRef(false);
  // Stays true after a success and after an unknown outcome, so this page can't send a second
  // transaction then.
  const isSent = useRef(false);
  const close = useClose();
  const page = usePage();
  const { chainId } = selectNetworkByWallet(wallet);

  // The sheet has to be gone before the page closes. There is none when the migration turns out to
  // be settled already, hence the optional argument.
  const finish = (closeSheet?: () => Promise<void>) =>
    showSuccess(t('tx_send_success'), async () => {
      await closeSheet?.();
      close();
    });

  // Called by the signing flow. It gives undefined on success; a failure is returned for a
  // software wallet and thrown for a hardware one, so the caller has to deal with both.
  const sendMigration = async (signResult: unknown, signed: SendParams, isHardware?: true) => {
    if (isSent.current) return undefined;
    // Set before the first await, so that a second callback meanwhile stops at the check above.
    isSent.current = true;
    // Holds the sheet during the send. It is closed after a success, or when the user confirms an
    // unknown outcome; a known failure leaves it as it is.
    const closeSheet = signFlowService.holdSheet();
    const token = selectMainAssetTokenByWallet(wallet.id);
    // Without a token the three stay undefined instead of throwing.
    const { unit, symbol, decimal } = token ?? {};
    // The name of the first action in the signed transaction, or 'transfer' when it carries none.
    const mode = signed.tr?.actions?.[0]?.name ?? 'transfer';
    try {
      // The fields after the spread win over those of the same name in `signed`.
      await transferSend(signResult as SignedResult, {
        ...signed,
        unit,
        symbol,
        decimal,
        contractAddress: ADDRESS_EOS,
        mode,
        chainId,
      });
    } catch (error) {
      const { message, isUnknown } = error as SendError;
      // The chain may have taken it all the same.
      if (isUnknown) void followMigration(wallet);
      else isSent.current = false;
      // The page may have been closed while the alert was up; then the history must not open over
      // another screen.
      const leave = async () => {
        await closeSheet();
        if (page.isOpen()) goHistory(wallet);
      };
      // An unknown outcome has to be confirmed, as that tap leads to the history where the
      // transaction may show up. A known failure gets an alert only for software wallets, since
      // hardware ones receive the thrown error.
      if (isUnknown) showAlert(null, message, [{ text: t('ok'), onPress: leave }], { cancelable: false });
      else if (!isHardware) showAlert(null, message);
      if (isHardware) throw error;
      return error;
    }
    // Not awaited, so the success message doesn't wait for the chain.
    void followMigration(wallet);
    finish(closeSheet);
    return undefined;
  };

  const start = async () => {
    // Nothing is left to sign in this case, so it ends like a successful send.
    if (await settleMigration(wallet)) return finish();
    const request = await getMigration(wallet);
    // The request takes time, and a page closed meanwhile must not bring up a signing sheet.
    if (!request || !page.isOpen()) return;
    const { previewType, ...payload } = request;
    // isOpen is passed as a function, not as its present value, so the signing flow can ask again
    // later.
    const options = { previewType, onSignComplete: sendMigration, isWanted: page.isOpen };
    await handleTransaction(payload, options, chainId);
  };

  // Ignores taps while a run is being prepared or after a send that may have succeeded.
  const migrate = async () => {
    if (isBusy.current || isSent.current) return;
    isBusy.current = true;
    try {
      await page.during(t('loading'), start);
    } catch (error) {
      if (page.isOpen()) showAlert('', tt(messageOf(error)));
    }
    // Errors end in the catch above, so this line is reached after a failure too and the button
    // works again.
    isBusy.current = false;
  };
  return migrate;
}

function Content({ wallet }: { wallet: WalletRecord }) {
  const [showOldKeys, setShowOldKeys] = useState(false);
  const [showFAQ, setShowFAQ] = useState(false);
  const migrate = useMigration(wallet);
  // Both sets come from the same wallet and differ by derivation mode. The button stays disabled
  // until both new keys are there.
  const newKeys = getKeys(wallet, DerivedMode.PATH_DIRECTLY);
  const oldKeys = getKeys(wallet, DerivedMode.HD_SHA256);

  // Keeps the record of the first render, so the provider is set once and not again whenever the
  // stored wallet changes.
  const opened = useRef(wallet);
  useEffect(() => setProviderForWallet(opened.current), []);

  return (
    <FormPage
      contentStyle={styles.content}
      footer={
        <BottomBar>
          <Button
            size="large"
            testID="migrate"
            title={t('upgrade')}
            disabled={!newKeys.owner || !newKeys.active}
            onPress={migrate}
            containerStyle={styles.submit}
          />
        </BottomBar>
      }
    >
      <View style={styles.banner}>
        <Text style={styles.bannerTitle}>{t('upgrade_public_keys_to_support_standard')}</Text>
        <Text style={styles.bannerText}>
          {t('upgrade_$account_public_keys_to_support_standard_desc', { account: wallet.address })}
        </Text>
      </View>
      <Section title={t('public_keys_after_upgrade')}>
        <Key label="owner key" value={newKeys.owner} />
        <Key label="active key" value={newKeys.active} />
      </Section>
      <Section
        title={t('public_keys_before_upgrade')}
        fold={{
          isOpen: showOldKeys,
          onToggle: () => setShowOldKeys(!showOldKeys),
          testID: 'toggleOldKeys',
        }}
      >
        <Key label="owner Key" value={oldKeys.owner} />
        <Key label="active Key" value={oldKeys.active} />
      </Section>
      <Section
        title={t('faq')}
        fold={{ isOpen: showFAQ, onToggle: () => setShowFAQ(!showFAQ), testID: 'toggleFaq' }}
      >
        {QUESTIONS.map((number) => (
          <View key={number} style={styles.entry}>
            <Text style={styles.question}>{`Q: ${t(`eos_migrate_question_${number}`)}`}</Text>
            <Text style={styles.answer}>
              {`A: ${t(`eos_migrate_answer_${number}`)} `}
              {number === 3 && <Text style={styles.warning}>{t('eos_migrate_answer_3_warning')}</Text>}
            </Text>
          </View>
        ))}
      </Section>
    </FormPage>
  );
}

/**
 * The param only tells which wallet is meant; what is shown is the stored record, so updates reach
 * the page.
 */
function EosMigrateAccountScreen({ wallet }: { wallet?: WalletRecord }) {
  const stored = useWallet(wallet?.id ?? '');
  // The key mounts the content anew for another wallet, so its busy and sent flags start afresh.
  return stored ? <Content key={stored.id} wallet={stored} /> : <Placeholder type="NoData" />;
}

EosMigrateAccountScreen.navigationOptions = () => ({ title: '' });

/** Hands an EOS account over to the keys of the standard path. */
export const EosMigrateAccount = withScreenComponent<{ wallet: WalletRecord }>(EosMigrateAccountScreen);

/**
 * The title may shrink and wrap, which keeps the fold link within the row.
 */
const styles = StyleSheet.create({
  content: { padding: 12, gap: 12 },
  banner: { gap: 6, padding: 16, borderRadius: 8, backgroundColor: color.main },
  bannerTitle: { color: color.white, fontSize: 17, lineHeight: 24, fontWeight: '600' },
  bannerText: { color: color.white, fontSize: 13, lineHeight: 19 },
  section: { gap: 10, padding: 16, borderRadius: 8, backgroundColor: color.white },
  heading: { flexDirection: 'row', alignItems: 'flex-start', justifyContent: 'space-between', gap: 12 },
  title: { flexShrink: 1, color: color.t2, fontSize: 15, lineHeight: 22, fontWeight: '600' },
  link: { color: color.main, fontSize: 13, lineHeight: 22 },
  label: { color: color.t4, fontSize: 12, lineHeight: 18 },
  key: { color: color.t2, fontSize: 13, lineHeight: 19 },
  entry: { gap: 4 },
  question: { color: color.t2, fontSize: 13, lineHeight: 19, fontWeight: '500' },
  answer: { color: color.t4, fontSize: 13, lineHeight: 19 },
  warning: { color: color.red },
  submit: { paddingHorizontal: 20, paddingVertical: 12 },
});
