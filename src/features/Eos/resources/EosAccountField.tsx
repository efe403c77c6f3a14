/*
 * Draws the input for an EOS account under a header that depends on the action. Staking can offer
 * the choice between lending and giving away, a refund offers a button for picking an account, and
 * without an action there is just the title. The field keeps no state itself: values come in as
 * props and changes go out through the callbacks. The ref goes straight to the address input, so
 * the surrounding form controls that input directly.
 */
import type { Ref } from 'react';
import { Pressable, Text, View } from 'react-native';
import type { ChainId } from '@/base/caip2';
import { chainTypes } from '@/base/chainTypes';
import {
  ReceiverAddressInput,
  type ReceiverInputHandle,
} from '@/features/Exchange/parts/ReceiverAddressInput';
import { t } from '@/i18n/translate';
import { Image } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';
import { fieldStyles } from './fieldStyles';

/** A stake is lent, or given away for good. */
export const StakeTransfer = { rent: 0, transfer: 1 } as const;
/**
 * Derived from the constant of the same name and thus 0 or 1; a value added there widens the type
 * as well.
 */
export type StakeTransfer = (typeof StakeTransfer)[keyof typeof StakeTransfer];

/**
 * Each title serves as translation key, React key and test id, so renaming one affects all three.
 */
const CHOICES = [
  { value: StakeTransfer.rent, title: 'stake_rent' },
  { value: StakeTransfer.transfer, title: 'stake_transfer' },
] as const;

interface Props {
  ref?: Ref<ReceiverInputHandle>;
  chainId?: ChainId;
  /** The text at first. */
  account: string;
  /**
   * Reaches only the text input; the choices and the button in the header still respond when it is
   * false.
   */
  editable?: boolean;
  title?: string;
  action?: 'stake' | 'refund';
  /**
   * Lending is 0, so compare with the constants and don't test for truthiness, which would treat
   * lending like no value.
   */
  transfer?: StakeTransfer;
  /** Whether the stake may be given away. */
  transferable?: boolean;
  /** Hears the account that the text means. */
  onChange?: (account: string) => void;
  /**
   * Called on each press, even on the choice that is already active, so the handler must accept
   * the same value again.
   */
  onChangeTransferType?: (value: StakeTransfer) => void;
  /** Lets the user choose another account. */
  onSelectReceiver?: () => void;
  testID?: string;
}

/** The account that a resource is for. */
export const EosAccountField = (props: Props) => (
  <View style={fieldStyles.field}>
    <View style={[fieldStyles.header, styles.header]}>
      <Text style={fieldStyles.label}>{props.title ?? t('payee_account')}</Text>
      {props.action === 'stake' && props.transferable && (
        <View accessibilityRole="radiogroup" style={styles.choices}>
          {CHOICES.map(({ value, title }) => {
            // Without a transfer value neither choice is marked.
            const isChosen = props.transfer === value;
            return (
              <Pressable
                key={title}
                accessibilityRole="radio"
                aria-checked={isChosen}
                testID={title}
                hitSlop={8}
                onPress={() => props.onChangeTransferType?.(value)}
                style={[styles.choice, isChosen && styles.chosen]}
              >
                <Text style={[styles.choiceText, isChosen && styles.chosenText]}>{t(title)}</Text>
              </Pressable>
            );
          })}
        </View>
      )}
      {props.action === 'refund' && (
        <Pressable
          accessibilityRole="button"
          testID="selectAccount"
          hitSlop={10}
          onPress={props.onSelectReceiver}
          style={styles.select}
        >
          <Text style={styles.selectText}>{t('select_account')}</Text>
          <Image source={icon.viewMoreArrow} style={styles.arrow} />
        </Pressable>
      )}
    </View>
    <ReceiverAddressInput
      ref={props.ref}
      testID={props.testID}
      chainType={chainTypes.EOS}
      chainId={props.chainId}
      address={props.account}
      editable={props.editable}
      placeholder={t('input_eos_account')}
      onMappingAddress={({ mappingAddress }) => props.onChange?.(mappingAddress)}
      inputStyle={styles.input}
    />
  </View>
);

/**
 * A choice is 18 + 2 × 3 = 24 high at normal text size, which equals the header's minimum, so
 * showing the choices doesn't by itself make the header taller. The chosen styles come last in
 * their arrays and so override the plain colours.
 */
const styles = StyleSheet.create({
  header: { minHeight: 24, alignItems: 'center' },
  input: { minHeight: 32, marginTop: 6, fontSize: 16 },
  choices: { flexDirection: 'row', gap: 8 },
  choice: { paddingHorizontal: 10, paddingVertical: 3, borderRadius: 12, backgroundColor: color.t9 },
  chosen: { backgroundColor: color.main },
  choiceText: { color: color.t4, fontSize: 12, lineHeight: 18 },
  chosenText: { color: color.white },
  select: { flexDirection: 'row', alignItems: 'center' },
  selectText: { color: color.main, fontSize: 13, lineHeight: 19 },
  arrow: { width: 16, height: 16 },
});
