import { type ReactNode, useRef } from 'react';
import { Pressable, Text, View } from 'react-native';
import { isEthereum } from '@/base/chainTypes';
import { toBN } from '@/base/math';
import { BottomBar, FormPage } from '@/features/Common/FormPage';
import { TokenRiskBanner } from '@/features/Common/tokens/TokenRiskBanner';
import { FillTotalTip } from '@/features/Transfer/fee/FillTotalTip';
import { NewFormAmount } from '@/features/Transfer/inputs/NewFormAmount';
import { NewFormMemo } from '@/features/Transfer/inputs/NewFormMemo';
import { NewFormReceiver } from '@/features/Transfer/receiver/NewFormReceiver';
import { t } from '@/i18n/translate';
import { checkTokenHighRiskFromRiskInfo } from '@/store/tokens/risk';
import { isWatchingWallet } from '@/store/wallets/sources';
import { Button } from '@/ui/buttons/Button';
import { Image } from '@/ui/icon/Image';
import { color, icon } from '@/ui/style';
import type { MemoFieldHandle } from './inputs/NewFormMemo';
import { transferFormStyles as styles } from './transferFormStyles';
import type { TransferForm } from './useTransferForm';

interface Props {
  form: TransferForm;
  /** What there is to know of the receiver. */
  notice?: ReactNode;
  /** The chain's fee row. */
  fee?: ReactNode;
  onFill: () => void;
  /** The form can't send the whole balance. */
  disableFillTotal?: boolean;
  /** What is known of a risky token neither shows nor stops the transfer. */
  ignoresTokenRisk?: boolean;
  onNext: () => void;
  /** What the form lacks besides receiver and amount. */
  disabled?: boolean;
  /** The chain's payments carry no memo. */
  hideMemo?: boolean;
  /** No other device can sign for a watched wallet. */
  isOnlineOnly?: boolean;
  /** What the chain adds below the fee. */
  children?: ReactNode;
}

/** Whether a form has all that a check of it needs, and a receiver who may be paid. */
function isNextDisabled({ fields, token }: TransferForm, ignoresTokenRisk: boolean): boolean {
  const { to, amount, addressCategory } = fields;
  return (
    !to ||
    !amount ||
    toBN(amount).lt(0) ||
    addressCategory === 'block' ||
    token.transferable === false ||
    (!ignoresTokenRisk && checkTokenHighRiskFromRiskInfo(token.riskInfo))
  );
}

const ethereumIds = { receiver: 'receiver', amount: 'amount', memo: 'memo', next: 'next' };
const otherIds = {
  receiver: 'transferReceiver',
  amount: 'transferAmount',
  memo: 'transferMemo',
  next: 'transferSubmit',
};

/** The page of every transfer form. */
export function TransferLayout(props: Props) {
  const {
    form,
    notice,
    fee,
    onFill,
    disableFillTotal,
    ignoresTokenRisk = false,
    onNext,
    disabled,
    hideMemo,
    isOnlineOnly = false,
    children,
  } = props;
  const ids = isEthereum(form.wallet.chainType) ? ethereumIds : otherIds;
  const memo = useRef<MemoFieldHandle>(null);
  const isSignedOffline = isWatchingWallet(form.wallet.source) && !isOnlineOnly;
  return (
    <FormPage
      contentStyle={styles.content}
      footer={
        <>
          <FillTotalTip
            focused={form.fields.amountInputFocused}
            disableFillTotal={disableFillTotal}
            onFill={onFill}
            onDismiss={form.dismissKeyboard}
          />
          {!ignoresTokenRisk && <TokenRiskBanner assetToken={form.token} />}
          <BottomBar>
            <Button
              size="large"
              testID={ids.next}
              title={t(isSignedOffline ? 'offline_sign' : 'next')}
              color={isSignedOffline ? color.coldWallet : undefined}
              disabled={disabled || isNextDisabled(form, ignoresTokenRisk)}
              loading={form.isPreparing || form.isUnitOpen}
              onPressIn={onNext}
              containerStyle={styles.next}
            />
          </BottomBar>
        </>
      }
    >
      <View style={styles.section}>
        <NewFormReceiver {...form.receiverProps} testID={ids.receiver} />
        {notice}
      </View>
      <View style={styles.section}>
        <NewFormAmount
          {...form.amountProps}
          inputWrap={hideMemo && styles.lastField}
          testID={ids.amount}
          returnKeyType={hideMemo ? 'done' : 'next'}
          submitBehavior={hideMemo ? 'blurAndSubmit' : 'submit'}
          onSubmitEditing={() => memo.current?.focus()}
        />
        {hideMemo ? null : (
          <NewFormMemo {...form.memoProps} ref={memo} testID={ids.memo} returnKeyType="done" />
        )}
      </View>
      {fee ? <View style={styles.section}>{fee}</View> : null}
      {children}
    </FormPage>
  );
}

interface FormLinkProps {
  title: string;
  onPress: () => void;
  testID?: string;
}

/** A line of a form that leads to another page. */
export const FormLink = ({ title, onPress, testID }: FormLinkProps) => (
  <Pressable
    accessibilityRole="button"
    testID={testID}
    hitSlop={6}
    onPress={onPress}
    style={({ pressed }) => [styles.link, pressed && { opacity: 0.5 }]}
  >
    <Text style={styles.linkText}>{title}</Text>
    <Image source={icon.arrowRightGray} style={styles.linkArrow} />
  </Pressable>
);
