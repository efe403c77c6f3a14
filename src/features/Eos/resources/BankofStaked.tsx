/*
 * Lets an EOS account that is short of CPU apply for a free stake. A press first compares the
 * available CPU with the limit, then asks the service whether the account may apply, and only then
 * sends the application. Results and errors are shown only while the page is open. A busy flag
 * keeps a second application from starting during the first.
 */
import { useRef } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { formatAmount } from '@/base/format/numbers';
import { toBN } from '@/base/math';
import { messageOf } from '@/base/text';
import { t, tt } from '@/i18n/translate';
import { eosApi } from '@/services/api/eos';
import { Button, Image, Placeholder, Toast } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { usePage } from '@/ui/navigation/usePage';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { useEosAccount } from './useEosAccount';

interface Props {
  walletId?: string;
  /** Links give numbers as texts. */
  cpuAvailable?: number | string;
  cpuLimit?: number | string;
}

const OFFER = { cpu: '0.8000 EOS', net: '0.2000 EOS', hours: 8 };

/**
 * A missing value counts as 0, so the comparison and the text of the condition have a number to
 * work with.
 */
const readNumber = (value: number | string | undefined) => toBN(value || 0);

function BankofStakedScreen({ walletId, cpuAvailable, cpuLimit }: Props) {
  const account = useEosAccount(walletId);
  // A ref and not state, because it must hold at once for the next press and nothing on the page
  // is drawn from it.
  const isBusy = useRef(false);
  const page = usePage();
  if (!account) return <Placeholder type="NoData" />;

  const { address } = account.wallet;
  // Kept undivided for the comparison with the available CPU; only the text divides it, so a limit
  // of 5120 is formatted as 5.
  const limit = readNumber(cpuLimit);
  const condition = t('the_function_is_only_for_user_whose_resource_is_not_enough', {
    limit: formatAmount(limit.div(1024), 2),
  });

  const apply = async () => {
    // If the account may not apply, the second call isn't made and the falsy answer leads to the
    // alert about 24 hours. Otherwise the answer is that of the application, where 'ok' means
    // success and any other truthy value failure.
    const ask = async () => (await eosApi.canFreeStake(address)) && eosApi.freeStake(address);
    try {
      const answer = await page.during(t('loading'), ask);
      if (!page.isOpen()) return;
      if (answer) Toast.info(t(answer === 'ok' ? 'success' : 'failed'));
      else showAlert('', t('apply_once_at_most_in_24_hours'));
    } catch (error) {
      if (page.isOpen()) showAlert('', tt(messageOf(error)));
    }
  };
  const freeStake = async () => {
    // What is no number proves no need.
    if (!readNumber(cpuAvailable).lte(limit)) {
      showAlert(t('cannot_apply'), condition, [{ text: t('understood') }]);
      return;
    }
    if (isBusy.current) return;
    isBusy.current = true;
    // A failed request is caught within apply, so the flag is released after failures as well.
    await apply();
    isBusy.current = false;
  };

  // These amounts are only displayed. The application sends nothing but the address, so changing
  // them here doesn't change what is lent.
  const columns = [
    ['cpu', OFFER.cpu],
    ['net', OFFER.net],
    ['duration', `${OFFER.hours} ${t('hours')}`],
  ] as const;
  // Each text is also its React key, so no two notes may be the same. The last one names the 8
  // hours by itself and has to change together with OFFER.hours.
  const notes = [
    condition,
    t('apply_once_at_most_in_24_hours'),
    t('resource_will_be_withdrawed_after_8_hours_please_stake_on_your_own'),
  ];
  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.content}>
      <Text accessibilityRole="header" style={styles.heading}>
        {t('apply_for_free_stake')}
      </Text>
      <Text style={styles.account}>{`${t('account_name')}: ${address}`}</Text>
      <View style={styles.table}>
        {columns.map(([title, value]) => (
          <View key={title} style={styles.column}>
            <Text numberOfLines={1} style={styles.title}>
              {t(title)}
            </Text>
            <Text style={styles.value}>{value}</Text>
          </View>
        ))}
      </View>
      <Button size="large" testID="freeStake" title={t('apply_for_free_stake')} onPress={freeStake} />
      <View style={styles.notes}>
        {notes.map((note) => (
          <Text key={note} style={styles.note}>{`• ${note}`}</Text>
        ))}
      </View>
      <Image source={icon.bankOfStaked} style={styles.picture} />
    </ScrollView>
  );
}

BankofStakedScreen.navigationOptions = () => ({ title: '' });

/** Lends resources to an account that is short of them. */
export const BankofStaked = withScreenComponent<Props & { walletId: string }>(BankofStakedScreen);

/**
 * The content grows to at least the height of the page and the notes take the spare room, which
 * keeps the picture at the bottom when the text is short.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  content: { flexGrow: 1, padding: 20 },
  heading: { color: color.t2, fontSize: 24, lineHeight: 32, fontWeight: '600' },
  account: { marginTop: 8, color: color.t4, fontSize: 14, lineHeight: 20 },
  table: {
    flexDirection: 'row',
    marginVertical: 24,
    borderWidth: size.pixel,
    borderColor: color.t7,
    borderRadius: 8,
  },
  column: { flex: 1, alignItems: 'center', gap: 6, padding: 12 },
  title: { color: color.t4, fontSize: 13 },
  value: { color: color.t2, fontSize: 14, fontWeight: '500' },
  notes: { flex: 1, gap: 6, marginTop: 20 },
  note: { color: color.t4, fontSize: 12, lineHeight: 18 },
  picture: { width: 130, height: 18, alignSelf: 'center', marginTop: 24 },
});
