import { memo, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { type TextKey, t } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { SignFlowConfirmButton } from './SignFlowConfirmButton';
import { StepFrame } from './StepFrame';

interface Props {
  /** The one that the pending transaction holds. */
  nonce?: number | string | null;
  onSpeedTx: () => void;
  onIncreaseNonce: () => void;
  handleCancel: () => void;
}

const choices: { title: TextKey; explanation: TextKey }[] = [
  { title: 'accelerate', explanation: 'increase_fee_to_accelerate_pending_tx' },
  { title: 'continue_send', explanation: 'continue_send_current_tx' },
];

/** A pending transaction is in the way: the user speeds it up or queues behind it. */
export const PendingSelector = memo(function PendingSelector(props: Props) {
  const { nonce, onSpeedTx, onIncreaseNonce, handleCancel } = props;
  const [chosen, setChosen] = useState(0);
  const hasNonce = nonce !== undefined && nonce !== null && nonce !== '';
  return (
    <StepFrame
      header={{
        title: t(hasNonce ? 'tx_hint' : 'loading'),
        left: { content: t('cancel'), action: handleCancel },
      }}
      footer={
        <SignFlowConfirmButton
          testID="transferConfirmPendingSelector"
          title={t('next')}
          confirmColor={color.main}
          onPress={() => (chosen === 0 ? onSpeedTx() : onIncreaseNonce())}
        />
      }
    >
      <View style={styles.top}>
        <Image source={icon.txPendingBig} style={styles.icon} />
        <Text style={styles.found}>{t('found_pending_tx')}</Text>
      </View>
      <View accessibilityRole="radiogroup">
        {choices.map(({ title, explanation }, position) => (
          <Pressable
            key={title}
            accessibilityRole="radio"
            aria-checked={position === chosen}
            onPress={() => setChosen(position)}
            style={[styles.choice, position === chosen && styles.chosen]}
          >
            <Image source={position === chosen ? icon.checkedBlue : icon.uncheck} style={styles.mark} />
            <View style={styles.texts}>
              <Text style={styles.title}>{t(title)}</Text>
              <Text style={styles.explanation}>{t(explanation)}</Text>
            </View>
          </Pressable>
        ))}
      </View>
    </StepFrame>
  );
});

const styles = StyleSheet.create({
  top: { alignItems: 'center', paddingBottom: 20 },
  icon: { width: 56, height: 56 },
  found: { marginTop: 12, color: color.t2, fontSize: 15, lineHeight: 22, textAlign: 'center' },
  choice: {
    flexDirection: 'row',
    marginBottom: 10,
    padding: 14,
    borderWidth: size.pixel,
    borderColor: color.border,
    borderRadius: 8,
  },
  chosen: { borderColor: color.main, backgroundColor: 'rgba(9, 141, 230, 0.04)' },
  mark: { width: 20, height: 20, marginRight: 10 },
  texts: { flex: 1 },
  title: { color: color.t2, fontSize: 15, lineHeight: 20, fontWeight: '500' },
  explanation: { marginTop: 3, color: color.t4, fontSize: 13, lineHeight: 19 },
});
