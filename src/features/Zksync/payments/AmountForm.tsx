import type { ReactNode } from 'react';
import { View } from 'react-native';
import { BottomBar, FormPage } from '@/features/Common/FormPage';
import { FillTotalTip } from '@/features/Transfer/fee/FillTotalTip';
import { NewFormAmount } from '@/features/Transfer/inputs/NewFormAmount';
import { transferFormStyles as styles } from '@/features/Transfer/transferFormStyles';
import type { TransferForm } from '@/features/Transfer/useTransferForm';
import type { AssetTokenRecord } from '@/store/models/types';

interface Props {
  form: TransferForm;
  /** With the balance that can be paid from. */
  token: AssetTokenRecord;
  onFill?: () => void;
  fee: ReactNode;
  buttons: ReactNode;
  children?: ReactNode;
}

/** A form that moves money between the two accounts of one address: it has no receiver. */
export const AmountForm = ({ form, token, onFill, fee, buttons, children }: Props) => (
  <FormPage
    contentStyle={styles.content}
    footer={
      <>
        {onFill ? (
          <FillTotalTip
            focused={form.fields.amountInputFocused}
            onFill={onFill}
            onDismiss={form.dismissKeyboard}
          />
        ) : null}
        <BottomBar>{buttons}</BottomBar>
      </>
    }
  >
    <View style={styles.section}>
      <NewFormAmount
        {...form.amountProps}
        selectedAssetToken={token}
        inputWrap={styles.lastField}
        testID="amount"
        returnKeyType="done"
      />
    </View>
    <View style={styles.section}>{fee}</View>
    {children}
  </FormPage>
);
