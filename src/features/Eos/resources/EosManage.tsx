/*
 * Shows what an EOS account owns and what resources it has, and leads on to the screens that
 * change them. useEosAccount supplies the account, and Content derives the figures from its info
 * and token balance on each render, so new account info is enough to update the page. Claiming a
 * refund is the one transaction that starts here, through useEosTransaction. Buying, selling,
 * staking and unstaking are left to the Ram and Bandwidth screens, which receive the wallet's id
 * and the chosen action.
 */
import { Pressable, ScrollView, Text, View } from 'react-native';
import { ADDRESS_EOS } from '@/base/constants';
import { getEosRefundTime } from '@/base/date';
import { formatAmount } from '@/base/format/numbers';
import type { Numeric } from '@/base/math';
import { t } from '@/i18n/translate';
import { getEnvConfig } from '@/services/http/hosts';
import { toDappView } from '@/services/support/pages';
import { Button, Image, Placeholder } from '@/ui';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { useScreenHandlers, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';
import type { EosTxPayload } from '@/wallet/eos/transactions';
import { getAsset, getResources } from './figures';
import { ResourceBar } from './ResourceBar';
import { type EosHolder, updateAccountInfo, useEosAccount } from './useEosAccount';
import { useEosTransaction } from './useEosTransaction';

const toEos = (amount: Numeric) => `${formatAmount(amount)} EOS`;

/** Claims the stakes whose waiting time is over. */
const getRefundPayload = (account: string, amount: string): EosTxPayload => ({
  payinfo: {
    from: account,
    to: account,
    amount,
    contractAddress: ADDRESS_EOS,
    orderInfo: 'EOS Refund',
    skipValidFields: ['eosBalance', 'amount'],
  },
  actions: [{ name: 'refund', account: 'eosio', data: { owner: account, account: 'eosio' } }],
});

interface RefundProps {
  /**
   * Undefined when the account info holds no refund request; it is handed to getEosRefundTime as
   * it is.
   */
  requestTime?: string;
  isLoading: boolean;
  onPress: () => void;
}

/**
 * The result of getEosRefundTime picks one of three views: null shows nothing, a text is shown as
 * the waiting time beside a clock, and any other falsy value brings up the button for claiming by
 * hand.
 */
function RefundControl({ requestTime, isLoading, onPress }: RefundProps) {
  const refundTime = getEosRefundTime(requestTime);
  // This test is strict and comes first because null is falsy too: without it, an account with
  // nothing to claim would fall through to the button.
  if (refundTime === null) return null;
  if (refundTime) {
    return (
      <View style={styles.badge}>
        <Image source={icon.countdown} style={styles.clock} />
        <Text testID="refundTime" style={styles.time}>
          {refundTime}
        </Text>
      </View>
    );
  }
  return (
    <Button
      size="small"
      testID="refundManually"
      title={t('manual_refund')}
      loading={isLoading}
      onPress={onPress}
    />
  );
}

/**
 * The amount shrinks to stay on one line, since two figures can share a row and a long sum would
 * not fit there at full size.
 */
const Figure = ({ title, amount, testID }: { title: string; amount: Numeric; testID: string }) => (
  <View style={styles.figure}>
    <Text style={styles.label}>{title}</Text>
    <Text testID={testID} numberOfLines={1} adjustsFontSizeToFit style={styles.amount}>
      {toEos(amount)}
    </Text>
  </View>
);

interface ActionsProps {
  screen: 'Ram' | 'Bandwidth';
  walletId: string;
  /**
   * The order matters, as the first action is drawn green and the second red. Each word also
   * serves as the button's key, its title key, the end of its testID and the action that the next
   * screen receives.
   */
  actions: [gain: 'buy' | 'stake', loss: 'sell' | 'refund'];
}

/**
 * For example, screen 'Ram' with the action 'sell' gives the testID "Ram-sell" and navigates to
 * Ram with { walletId, action: 'sell' }, which opens that screen at its selling tab.
 */
const Actions = ({ screen, walletId, actions }: ActionsProps) => (
  <View style={styles.actions}>
    {actions.map((action, index) => (
      <Button
        key={action}
        testID={`${screen}-${action}`}
        title={t(action)}
        color={index === 0 ? color.green : color.red}
        onPress={() => NavigationService.navigate({ screen, passProps: { walletId, action } })}
        containerStyle={styles.action}
        style={styles.actionButton}
      />
    ))}
  </View>
);

/**
 * The address is put together at the tap, so it uses the configuration of that moment and not the
 * one from when the module was loaded.
 */
const openCpuRent = () =>
  toDappView(`${getEnvConfig().FEE_DAPP_URL}/eos?utm_source=resource-manage`, t('cpu_rent'));

/**
 * Kept apart from EosManageScreen so that these hooks run only when there is an account; the
 * screen deals with the case of none.
 */
function Content({ account }: { account: EosHolder }) {
  const { wallet, token, info } = account;
  const bottomInset = useBottomInset();
  // refunding is a big number and not a formatted text: the test for more than 0 below decides
  // whether the refund control is there at all, and the same value goes into the claim.
  const { total, unstaked, staked, refunding } = getAsset(info, token.balance);
  // The three objects are spread straight into ResourceBar, so their keys have to match its props.
  const { ram, cpu, net } = getResources(info);
  // The button goes with the refund; what follows the signature must not.
  const { start, isLoading } = useEosTransaction(account);
  // The payload is built inside the callback that start receives. toFixed writes the amount
  // without an exponent, where toString would turn 0.0000001 into 1e-7. The amount goes into
  // payinfo alone; the refund action names the owner and carries no sum.
  const refundManually = () =>
    start(() => ({
      payload: getRefundPayload(wallet.address, refunding.toFixed()),
      previewType: 'PreviewEOSRefund',
    }));
  // The Ram and Bandwidth screens can change these figures, so the account info is read anew each
  // time this screen gains focus. The empty catch keeps a failed request from becoming an
  // unhandled rejection.
  useScreenHandlers({ onDidFocus: () => void updateAccountInfo(wallet).catch(() => {}) });

  return (
    <ScrollView
      style={styles.page}
      contentContainerStyle={[styles.content, { paddingBottom: bottomInset + 16 }]}
    >
      <View style={styles.panel}>
        <Figure testID="totalAssets" title={t('total_assets')} amount={total} />
        <View style={styles.row}>
          <Figure testID="unstaked" title={t('balance')} amount={unstaked} />
          <Figure testID="staked" title={t('staked')} amount={staked} />
        </View>
        <View style={styles.row}>
          <Figure testID="refunding" title={t('refunding')} amount={refunding} />
          {refunding.gt(0) && (
            <RefundControl
              requestTime={info.refundRequest?.requestTime}
              isLoading={isLoading}
              onPress={refundManually}
            />
          )}
        </View>
      </View>
      <View style={styles.panel}>
        <ResourceBar testID="ram" title={t('ram')} {...ram} />
        <Actions screen="Ram" walletId={wallet.id} actions={['buy', 'sell']} />
      </View>
      <View style={styles.panel}>
        <ResourceBar testID="cpu" title={t('cpu')} {...cpu} />
        <ResourceBar testID="net" title={t('net')} {...net} />
        <Actions screen="Bandwidth" walletId={wallet.id} actions={['stake', 'refund']} />
      </View>
      <Pressable
        accessibilityRole="button"
        testID="cpuRent"
        onPress={openCpuRent}
        style={({ pressed }) => [styles.panel, styles.rent, pressed && styles.pressed]}
      >
        <Image source={icon.cpuRent} style={styles.rentIcon} />
        <Text style={styles.rentText}>{t('cpu_rent')}</Text>
        <Image source={icon.forward} style={styles.arrow} />
      </Pressable>
    </ScrollView>
  );
}

function EosManageScreen({ walletId }: { walletId?: string }) {
  const account = useEosAccount(walletId);
  // The key remounts Content when another wallet takes over, so no state of the former account,
  // such as a running refund's loading flag, is carried along.
  return account ? <Content key={account.wallet.id} account={account} /> : <Placeholder type="NoData" />;
}

// A function, so that the title is translated when the options are asked for and not when the
// module loads.
EosManageScreen.navigationOptions = () => ({ title: t('resource_management') });

/** What an EOS account owns, and the resources that it pays its transactions with. */
export const EosManage = withScreenComponent<{ walletId: string }>(EosManageScreen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  content: { paddingTop: 12, gap: 12 },
  panel: { paddingHorizontal: 20, paddingVertical: 14, backgroundColor: color.white },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginTop: 12,
    paddingTop: 12,
    borderTopWidth: size.pixel,
    borderTopColor: color.t8,
  },
  figure: { flex: 1 },
  label: { color: color.t4, fontSize: 13, lineHeight: 19 },
  amount: { color: color.t2, fontSize: 17, lineHeight: 25, fontWeight: '500' },
  badge: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  clock: { width: 16, height: 16 },
  time: { color: color.t2, fontSize: 13 },
  actions: { flexDirection: 'row', gap: 12, marginTop: 8 },
  action: { flex: 1 },
  actionButton: { alignSelf: 'stretch' },
  rent: { flexDirection: 'row', alignItems: 'center' },
  rentIcon: { width: 28, height: 28, marginRight: 12 },
  rentText: { flex: 1, color: color.t2, fontSize: 15 },
  arrow: { width: 18, height: 18 },
  pressed: { backgroundColor: color.t10 },
});
