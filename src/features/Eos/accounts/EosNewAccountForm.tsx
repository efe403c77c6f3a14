/*
 * Creates an EOS account with given keys at the expense of the selected wallet. Resource prices
 * are loaded first, and until they arrive the form is not shown. The costs worked out from them
 * serve three ends: the panel on top, the balance check and the payload, so the user pays what was
 * displayed. On submit the name is checked, then the balance, and only then is the payload handed
 * to the signing flow.
 */
import { useEffect, useRef, useState } from 'react';
import { Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { formatAmount, fromDecimalToUnit } from '@/base/format/numbers';
import { toBN } from '@/base/math';
import { setProviderForWallet } from '@/chains/providers/setProvider';
import { BottomBar, FormPage } from '@/features/Common/FormPage';
import { formatCpu, formatNet, formatRam } from '@/features/Eos/resources/units';
import { useEosTransaction } from '@/features/Eos/resources/useEosTransaction';
import { FormInput } from '@/features/Transfer/receiver/FormInput';
import { useFormToken } from '@/features/Transfer/useFormToken';
import { t } from '@/i18n/translate';
import { selectCurrencyWithUnit } from '@/store/deviceSelectors';
import type { AssetTokenRecord, WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { Button, Loading } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet, size } from '@/ui/style';
import {
  calcTotal,
  getNewAccountPayload,
  loadPrices,
  type NewAccount,
  type ResourcePrices,
} from './newAccount';
import { findNameProblem } from './useAccountName';

interface Params {
  /** What a friend's code asks for, and who pays. */
  payParams: Partial<NewAccount> & {
    /**
     * The payer: prices are loaded through its network, and its address goes into the payload
     * beside the new account's data.
     */
    selectedWallet: WalletRecord;
    selectedAssetToken: AssetTokenRecord;
  };
}

/**
 * The button needs at least this many characters; whether the name will do is left to
 * findNameProblem on submit.
 */
const NAME_LENGTH = 12;

/**
 * Gives undefined until the prices are there. If they can't be loaded the form is of no use, so
 * the alert offers nothing but the way back.
 */
function usePrices(wallet: WalletRecord): ResourcePrices | undefined {
  const [prices, setPrices] = useState<ResourcePrices>();
  // Keeps the wallet of the first render. A new object for the same wallet would otherwise run the
  // effect again and reload the prices.
  const payer = useRef(wallet).current;
  useEffect(() => {
    // Belongs to this run of the effect. The cleanup turns it off, so a late answer neither sets
    // state nor shows an alert after the page has closed.
    let isOpen = true;
    // loadPrices takes no argument, so the network has to be chosen before it is called.
    setProviderForWallet(payer);
    loadPrices().then(
      (loaded) => isOpen && setPrices(loaded),
      () => {
        if (!isOpen) return;
        const leave = { text: t('understood'), onPress: () => NavigationService.back() };
        showAlert('', t('eos_resource_price_failed'), [leave], { cancelable: false });
      },
    );
    return () => {
      isOpen = false;
    };
  }, [payer]);
  return prices;
}

interface CostProps {
  costs: ReturnType<typeof calcTotal>;
  token: AssetTokenRecord;
}

/**
 * The fiat value is the total times the token's price, so 3 at a price of 0.5 gives 1.5, formatted
 * with 2 decimals. Without a price, or with a price of zero, a tilde stands in its place.
 */
function Costs({ costs, token: { symbol, price } }: CostProps) {
  const { symbol: fiatSymbol } = useSelector(selectCurrencyWithUnit);
  // The field `size` is renamed to `amount` where the rows are drawn, because `size` is also the
  // imported style helper.
  const rows = [
    { title: t('ram'), size: formatRam(costs.ram), cost: costs.ramCost },
    { title: t('cpu'), size: formatCpu(costs.cpu), cost: costs.cpuCost },
    { title: t('net'), size: formatNet(costs.net), cost: costs.netCost },
  ];
  return (
    <View style={styles.panel}>
      <View style={styles.row}>
        <Text style={styles.label}>{t('cost')}</Text>
        <View>
          <Text testID="totalCost" style={styles.total}>
            {costs.total} {symbol}
          </Text>
          <Text style={styles.fiat}>
            {price ? `≈ ${fiatSymbol} ${formatAmount(toBN(costs.total).times(price), 2)}` : '~'}
          </Text>
        </View>
      </View>
      {rows.map(({ title, size: amount, cost }) => (
        <View key={title} style={styles.row}>
          <Text style={styles.resource}>
            {title} {amount}
          </Text>
          <Text style={styles.resource}>
            {cost} {symbol}
          </Text>
        </View>
      ))}
    </View>
  );
}

function EosNewAccountFormScreen({ payParams }: Params) {
  const { selectedWallet: wallet, selectedAssetToken } = payParams;
  const network = selectNetworkByWallet(wallet);
  const { token, getToken } = useFormToken(selectedAssetToken, wallet, network);
  const prices = usePrices(wallet);
  // These stay as the params gave them, whatever is typed later; the key fields rely on that to
  // tell whether they are locked.
  const { accountName = '', ownerKey = '', activeKey = '' } = payParams;
  // The params only fill in the first values. From then on the state is what gets checked and
  // sent.
  const [account, setAccount] = useState<NewAccount>({ accountName, ownerKey, activeKey });
  const { start, isLoading } = useEosTransaction({ wallet, token, network, info: {} });

  // Has to come after all hooks, as their number must be the same with and without prices.
  if (!prices) return <Loading style={styles.loading} />;
  const costs = calcTotal(prices);

  // Gives the text of the first problem, or an empty one if there is none. A bad name ends it
  // before the balance is looked at.
  const findProblem = async () => {
    const problem = await findNameProblem(account.accountName);
    if (problem) return problem;
    // Asked for after the wait for the name check, instead of using the token of the render in
    // which the button was pressed.
    const { balance, decimal } = getToken();
    // An exact match is enough: with a total of 5.2, a balance worth 5.2 passes and one worth
    // 5.1999 doesn't.
    return fromDecimalToUnit(balance, decimal).gte(costs.total) ? '' : t('buy_insufficient_balance');
  };

  const handleShowSignFlow = () =>
    start(async () => {
      const problem = await findProblem();
      // Thrown inside the callback, so that start receives the problem as a failure and no payload
      // is built.
      if (problem) throw new Error(problem);
      const payload = getNewAccountPayload(wallet.address, token.address, account, costs);
      return { payload, previewType: 'PreviewTransfer' };
    });

  // Props common to the three fields. They set a default value, not a controlled one, so trimming
  // the state doesn't alter the text while it is being typed.
  const getField = (name: keyof NewAccount) => ({
    testID: name,
    defaultValue: account[name],
    editable: !isLoading,
    // Builds on the current state, so the other fields are kept. A key of nothing but spaces is
    // trimmed to an empty one and counts as missing.
    onChangeText: (text: string) => setAccount((current) => ({ ...current, [name]: text.trim() })),
  });
  // A name of 11 characters keeps the button disabled and one of 12 enables it, given both keys.
  const isComplete =
    account.accountName.length >= NAME_LENGTH && account.ownerKey !== '' && account.activeKey !== '';

  // Both key fields set `editable` after the spread, which overrides the common one. They look at
  // the key from the params, not at the state: a given key stays locked, whereas looking at the
  // state would lock an empty field after its first character.
  return (
    <FormPage
      contentStyle={styles.content}
      footer={
        <BottomBar>
          <Button
            size="large"
            testID="next"
            title={t('next')}
            loading={isLoading}
            disabled={!isComplete}
            onPress={handleShowSignFlow}
            containerStyle={styles.next}
          />
        </BottomBar>
      }
    >
      <Costs costs={costs} token={token} />
      <View style={styles.panel}>
        <FormInput
          {...getField('accountName')}
          title={t('account_name')}
          placeholder={t('eos_account_limit')}
          containerStyle={styles.field}
        />
        <FormInput
          {...getField('ownerKey')}
          title={t('owner_public_key')}
          placeholder={t('input_eos_owner_key')}
          multiline
          editable={!ownerKey && !isLoading}
          containerStyle={styles.field}
        />
        <FormInput
          {...getField('activeKey')}
          title={t('active_public_key')}
          placeholder={t('input_eos_active_key')}
          multiline
          editable={!activeKey && !isLoading}
        />
      </View>
    </FormPage>
  );
}

EosNewAccountFormScreen.navigationOptions = () => ({ title: t('new_eos_wallet') });

/** Creates an account for somebody else, and pays for it. */
export const EosNewAccountForm = withScreenComponent(EosNewAccountFormScreen);

/**
 * The line under a field separates it from the next, so the last input goes without that style.
 */
const styles = StyleSheet.create({
  loading: { marginTop: 80, alignSelf: 'center' },
  content: { gap: 12, padding: 12 },
  panel: { paddingHorizontal: 16, paddingVertical: 12, borderRadius: 8, backgroundColor: color.white },
  row: { flexDirection: 'row', justifyContent: 'space-between', gap: 12, paddingVertical: 5 },
  label: { color: color.label, fontSize: 13, lineHeight: 24, fontWeight: '500' },
  total: { color: color.t2, fontSize: 17, lineHeight: 24, fontWeight: '600', textAlign: 'right' },
  fiat: { color: color.t4, fontSize: 12, lineHeight: 18, textAlign: 'right' },
  resource: { flexShrink: 1, color: color.t4, fontSize: 13, lineHeight: 19 },
  field: { borderBottomWidth: size.pixel, borderBottomColor: color.t8 },
  next: { paddingHorizontal: 20, paddingVertical: 12 },
});
