import { ScrollView, Text } from 'react-native';
import { RowLabel } from '@/features/Common/RowLabel';
import { t } from '@/i18n/translate';
import { StyleSheet } from '@/ui/style';
import type { DeedText } from './describeDeed';
import { blockText } from './MessageBlock';
import { Warning } from './Warning';

interface Props {
  row: DeedText;
  /** Of the label, in design points. */
  width?: number;
  isRightAligned?: boolean;
}

/** Long texts and bytes scroll by themselves, so that what the signature does stands close together. */
export function DeedRow({ row: { label, value, warning, as }, ...row }: Props) {
  if (!as) {
    return (
      <RowLabel label={label} value={value} {...row}>
        {warning ? <Warning text={t(warning)} /> : null}
      </RowLabel>
    );
  }
  return (
    <RowLabel label={label} {...row}>
      <ScrollView nestedScrollEnabled style={styles[as]}>
        <Text style={blockText.plain}>{value}</Text>
      </ScrollView>
    </RowLabel>
  );
}

const styles = StyleSheet.create({
  data: { flexGrow: 0, maxHeight: 100 },
  text: { flexGrow: 0, maxHeight: 200 },
});
