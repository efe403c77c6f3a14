/*
 * Shows a labelled switch and reports its changes through onSwitch. Turning it off is reported at
 * once, while turning it on first opens the risk warning and is reported only after that is
 * accepted. The switch keeps its own value, so it can already stand at on while the warning is
 * open.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { showTokenRiskWarning } from '@/features/sheets/tokenRisk/TokenRiskWarningModal';
import { t } from '@/i18n/translate';
import { Switch } from '@/ui';
import { color, StyleSheet } from '@/ui/style';

interface Props {
  initialValue: boolean;
  onSwitch: (value: boolean) => void;
}

/** Lets risky tokens be listed, after a warning. */
export function RiskTokenSwitch({ initialValue, onSwitch }: Props) {
  // Only the first render reads initialValue; a later change of the prop doesn't move the switch.
  const [value, setValue] = useState(initialValue);
  const change = (next: boolean) => {
    setValue(next);
    // Cancelling only puts the switch back: onSwitch isn't called, since the caller was never told
    // of the change.
    if (next) showTokenRiskWarning({ onOk: () => onSwitch(true), onCancel: () => setValue(false) });
    else onSwitch(false);
  };
  return (
    <View style={styles.row}>
      <View style={styles.texts}>
        <Text style={styles.title}>{t('risk_token_switch_tips_title')}</Text>
        <Text style={styles.text}>{t('risk_token_switch_tips_content')}</Text>
      </View>
      <Switch
        testID="riskTokens"
        accessibilityLabel={t('risk_token_switch_tips_title')}
        value={value}
        onValueChange={change}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', padding: 15 },
  texts: { flex: 1, marginRight: 15 },
  title: { color: color.t2, fontSize: 14, lineHeight: 20 },
  text: { marginTop: 4, color: color.t4, fontSize: 12, lineHeight: 18 },
});
