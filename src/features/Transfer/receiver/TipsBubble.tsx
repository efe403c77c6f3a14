import { Fragment } from 'react';
import { Text, View } from 'react-native';
import { t } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { normalize } from './domains';
import { formatZWSP } from './nodeLists';
import { type DisplayTip, isTypedTip } from './receiverTips';

export const TipLabel = ({ tip }: { tip: DisplayTip }) => (
  <View style={[styles.label, { backgroundColor: tip.color }]}>
    <Text numberOfLines={1} style={styles.labelText}>
      {tip.label}
    </Text>
  </View>
);

const HiddenMark = () => <Image source={icon.redWarn} style={styles.mark} />;

const Line = ({ word, children }: { word?: string; children: React.ReactNode }) => (
  <View style={styles.line}>
    {word ? <Text style={styles.word}>{word}</Text> : null}
    <Text style={styles.text}>{children}</Text>
  </View>
);

interface RowProps {
  tip: DisplayTip;
  isAlone: boolean;
  /** A finding of known weight stands beside a name with hidden characters. */
  isBesideRisk: boolean;
}

function TipRow({ tip, isAlone, isBesideRisk }: RowProps) {
  const wordOf = (key: 'domain' | 'address') => (isBesideRisk ? undefined : t(key));
  return (
    <View style={styles.row}>
      {isAlone ? null : (
        <View style={styles.rowLabel}>
          <TipLabel tip={tip} />
        </View>
      )}
      {tip.name ? (
        <Line word={wordOf('domain')}>{formatZWSP(normalize(tip.name.domain), <HiddenMark />)}</Line>
      ) : null}
      <Line word={tip.name ? wordOf('address') : undefined}>{tip.message}</Line>
      {tip.name?.isContainZWSP ? (
        <View style={styles.footer}>
          <HiddenMark />
          <Text style={[styles.footerText, isBesideRisk && styles.dark]}>{t('zwsp_text')}</Text>
        </View>
      ) : null}
    </View>
  );
}

/** What was found out about a receiver, in words. */
export function TipsBubble({ tips }: { tips: DisplayTip[] }) {
  const [first] = tips;
  const isRisk = tips.some(({ type }) => isTypedTip(type));
  const isNameHidden = tips.some(({ name }) => name?.isContainZWSP);
  if (first && isRisk && !isNameHidden) {
    return <Text style={[styles.message, { color: first.color }]}>{first.message || first.label}</Text>;
  }
  return (
    <View>
      {tips.map((tip, index) => (
        <Fragment key={tip.type}>
          {index > 0 ? <View style={styles.rule} /> : null}
          <TipRow tip={tip} isAlone={tips.length === 1} isBesideRisk={isRisk} />
        </Fragment>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  label: { maxWidth: 84, paddingHorizontal: 6, paddingVertical: 2, borderRadius: 4 },
  labelText: { color: color.white, fontSize: 11, lineHeight: 15, fontWeight: '500' },
  message: { fontSize: 14, lineHeight: 21, fontWeight: '500' },
  row: { paddingVertical: 4 },
  rowLabel: { flexDirection: 'row', marginBottom: 4 },
  line: { marginVertical: 1 },
  word: { color: color.t13, fontSize: 12, lineHeight: 18 },
  text: { color: color.t2, fontSize: 14, lineHeight: 20 },
  mark: { width: 13, height: 13 },
  rule: { height: size.pixel, marginVertical: 4, backgroundColor: color.t6 },
  footer: {
    flexDirection: 'row',
    alignItems: 'center',
    marginTop: 6,
    paddingTop: 6,
    borderTopWidth: size.pixel,
    borderTopColor: color.t6,
  },
  footerText: { flex: 1, marginLeft: 6, color: color.red, fontSize: 12, lineHeight: 17 },
  dark: { color: color.t2 },
});
