/*
 * Takes back EOS staked for CPU and NET, from the account's own stake or from one made for another
 * account. The chosen receiver picks a staking row, whose weights limit the two amounts and are
 * shown as their balances. The popup changes the choice and can load more rows while it is
 * scrolled. On submitting, the check compares both amounts with the row and returns them together
 * with it, and build makes the payload from that.
 */
import { type Ref, useState } from 'react';
import { FlatList, Pressable, Text, View } from 'react-native';
import { toBN } from '@/base/math';
import { t } from '@/i18n/translate';
import { Popup } from '@/ui';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { color, StyleSheet, size } from '@/ui/style';
import { isValidAccountName, isValidRefundAmounts, readAmount, readWeight } from './amounts';
import { EosAccountField } from './EosAccountField';
import { fieldStyles } from './fieldStyles';
import { ResourceAmountInput } from './ResourceAmountInput';
import { type ResourceFormHandle, useResourceForm } from './resourceForm';
import {
  findStakingRow,
  getUnstakePayload,
  type StakePrices,
  type StakingRow,
  type Unstake,
} from './staking';
import type { EosHolder } from './useEosAccount';

interface Props {
  ref?: Ref<ResourceFormHandle>;
  account: EosHolder;
  prices: StakePrices;
  stakedRows: StakingRow[];
  /** Loads more rows. */
  fetchStakedRows: () => void;
}

/**
 * as const keeps the literal types, so t can check each of them as a text key.
 */
const TIPS = [
  'redeem_self_resource_only',
  'used_resources_cannot_be_redeemed',
  'will_arrive_after_redeem',
] as const;

/**
 * In EOS: one unit of the fourth decimal, below which an amount counts as nothing.
 */
const SMALLEST = 0.0001;

/** An amount that was left empty takes nothing back. */
const readOrZero = (typed: string) => {
  // toBN(0) replaces NaN, since any comparison with NaN is false and the test for the smallest
  // amount would let two empty fields pass.
  const amount = readAmount(typed);
  return amount.isNaN() ? toBN(0) : amount;
};

interface PopupProps extends Pick<Props, 'stakedRows' | 'fetchStakedRows'> {
  visible: boolean;
  onClose: () => void;
  onSelectAccount: (row: StakingRow) => void;
}

/**
 * Rows are keyed by their receiver, so each receiver may appear once in the list. Both the end of
 * a fling and reaching the end of the list ask for more rows, so fetchStakedRows has to bear being
 * called repeatedly, also in quick succession.
 */
function AccountPopup({ visible, stakedRows, fetchStakedRows, onClose, onSelectAccount }: PopupProps) {
  const bottomInset = useBottomInset();
  return (
    <Popup
      visible={visible}
      onClosed={onClose}
      header={{ title: t('select_account'), left: { content: t('cancel'), action: onClose } }}
    >
      <FlatList
        data={stakedRows}
        keyExtractor={({ to }) => to}
        onMomentumScrollEnd={fetchStakedRows}
        onEndReached={fetchStakedRows}
        keyboardShouldPersistTaps="handled"
        style={styles.list}
        contentContainerStyle={{ paddingBottom: bottomInset }}
        renderItem={({ item }) => (
          <Pressable
            accessibilityRole="button"
            testID={`staked-${item.to}`}
            onPress={() => onSelectAccount(item)}
            style={({ pressed }) => [styles.row, pressed && styles.pressed]}
          >
            <Text style={styles.account}>{item.to}</Text>
            <Text style={fieldStyles.aside}>
              {`${t('cpu')} ${item.cpu_weight}\n${t('net')} ${item.net_weight}`}
            </Text>
          </Pressable>
        )}
      />
    </Popup>
  );
}

/** Takes stakes back that the account has made. */
export function UnstakeForm({ ref, account, prices, stakedRows, fetchStakedRows }: Props) {
  const { wallet, network } = account;
  const own = wallet.address;
  const [cpu, setCpu] = useState('');
  const [net, setNet] = useState('');
  // The name is kept rather than the row, so that the weights follow when the rows are loaded
  // anew.
  const [chosen, setChosen] = useState(own);
  const [isPopupOpen, setIsPopupOpen] = useState(false);
  // Looked up on each render and used below without a test for null, so the lookup has to yield a
  // row for the account's own name even while the list is empty.
  const stakingRow = findStakingRow(stakedRows, chosen, own, prices);

  useResourceForm<Unstake>(ref, {
    async check() {
      // Pairs a typed amount with the most that may be taken back and the message for going beyond
      // it. The weight is a text, so readWeight turns it into a value to compare with.
      const toPart = (amount: string, weight: string, type: string) => ({
        amount,
        balance: readWeight(weight),
        message: t('staked_$type_insufficient', { type }),
      });
      isValidRefundAmounts({
        net: toPart(net, stakingRow.net_weight, 'NET'),
        cpu: toPart(cpu, stakingRow.cpu_weight, 'CPU'),
      });
      await isValidAccountName(stakingRow.from);
      // For a stake in the account's own favour both names are the same, and one check is enough.
      if (stakingRow.to !== stakingRow.from) await isValidAccountName(stakingRow.to);
      const amounts = { cpu: readOrZero(cpu), net: readOrZero(net) };
      // One field may stay empty, but not both: CPU 1 with NET empty passes, while 0 and empty is
      // refused. The Error carries a translated text.
      if (amounts.cpu.lt(SMALLEST) && amounts.net.lt(SMALLEST)) throw new Error(t('invalid_amount'));
      // The row goes along with the amounts, so build uses the very stake that they were checked
      // against.
      return { row: stakingRow, ...amounts };
    },
    build: (unstake) => getUnstakePayload(account, unstake),
  });

  // Drives both inputs from one template. The key ends up in the testID, as in "refund-cpu", and
  // the weight shown as balance is the same one that the check uses as the limit.
  const fields = [
    { key: 'cpu', symbol: 'CPU', weight: stakingRow.cpu_weight, amount: cpu, onChange: setCpu },
    { key: 'net', symbol: 'NET', weight: stakingRow.net_weight, amount: net, onChange: setNet },
  ];
  return (
    <View>
      <EosAccountField
        testID="refundAccount"
        action="refund"
        title={t('paied_account')}
        chainId={network.chainId}
        account={stakingRow.to}
        editable={false}
        onSelectReceiver={() => setIsPopupOpen(true)}
      />
      {fields.map(({ key, symbol, weight, amount, onChange }) => (
        <ResourceAmountInput
          key={key}
          testID={`refund-${key}`}
          label={t('refund_$symbol', { symbol })}
          placeholder={t('input_$symbol_amount', { symbol: 'EOS' })}
          balance={`${t('balance')}: ${weight}`}
          amount={amount}
          onChange={onChange}
        />
      ))}
      <View style={styles.tips}>
        {TIPS.map((tip) => (
          <Text key={tip} style={fieldStyles.note}>{`• ${t(tip)}`}</Text>
        ))}
      </View>
      <AccountPopup
        visible={isPopupOpen}
        stakedRows={stakedRows}
        fetchStakedRows={fetchStakedRows}
        onClose={() => setIsPopupOpen(false)}
        onSelectAccount={({ to }) => {
          // Typed amounts are kept when the account changes; the next check measures them against
          // the new row.
          setChosen(to);
          setIsPopupOpen(false);
        }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  tips: { gap: 2, marginVertical: 12, padding: 12, borderRadius: 8, backgroundColor: color.t9 },
  list: { maxHeight: 360 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
    paddingHorizontal: 20,
    paddingVertical: 12,
    borderTopWidth: size.pixel,
    borderTopColor: color.t8,
  },
  pressed: { backgroundColor: color.t9 },
  account: { flexShrink: 1, color: color.t2, fontSize: 15 },
});
