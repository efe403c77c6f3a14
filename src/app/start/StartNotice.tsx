import { useEffect, useState } from 'react';
import { Text, View } from 'react-native';
import { doNothing } from '@/base/errorReporter';
import { hideSplash } from '@/platform/splash';
import { Button, color, StyleSheet } from '@/ui';

interface Props {
  text: string;
  detail?: string;
  button: string;
  /** The notice goes away when this has settled. */
  onPress: () => Promise<void>;
}

/** A plain page in place of the app, with one way on. */
export function StartNotice({ text, detail, button, onPress }: Props) {
  const [isBusy, setIsBusy] = useState(false);
  useEffect(() => void hideSplash().catch(doNothing), []);
  const press = () => {
    setIsBusy(true);
    void onPress().finally(() => setIsBusy(false));
  };
  return (
    <View style={styles.page}>
      <Text accessibilityRole="header" style={styles.text}>
        {text}
      </Text>
      {detail ? <Text style={styles.detail}>{detail}</Text> : null}
      <Button title={button} loading={isBusy} onPress={press} style={styles.button} />
    </View>
  );
}

const styles = StyleSheet.create({
  page: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 32,
    backgroundColor: color.white,
  },
  text: { fontSize: 17, fontWeight: '600', lineHeight: 24, textAlign: 'center', color: color.t2 },
  detail: { marginTop: 8, fontSize: 14, lineHeight: 20, textAlign: 'center', color: color.t4 },
  button: { marginTop: 24, minWidth: 160 },
});
