import type { ReactNode } from 'react';
import { ScrollView, Text } from 'react-native';
import { spellOutMarks } from '@/base/text';
import { RowLabel } from '@/features/Common/RowLabel';
import { color, StyleSheet } from '@/ui/style';

export interface ActionGroup {
  title: string;
  rows: [label: string, value: unknown][];
}

interface Props {
  groups: ActionGroup[];
  isRightAligned?: boolean;
  /** Above the actions. */
  top?: ReactNode;
  /** Below the actions. */
  children?: ReactNode;
}

/** What a transaction does, action by action; it scrolls when it is long. */
export const ActionPanel = ({ groups, isRightAligned, top, children }: Props) => (
  <ScrollView nestedScrollEnabled style={styles.panel}>
    {top}
    {groups.map(({ title, rows }, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: equal actions can follow each other, and none moves
      <ActionRows key={index} title={title} rows={rows} isRightAligned={isRightAligned} />
    ))}
    {children}
  </ScrollView>
);

const ActionRows = ({ title, rows, isRightAligned }: ActionGroup & Pick<Props, 'isRightAligned'>) => (
  <>
    {title ? (
      <Text accessibilityRole="header" style={styles.title}>
        {title}
      </Text>
    ) : null}
    {rows.map(([label, value], index) => (
      <RowLabel
        // biome-ignore lint/suspicious/noArrayIndexKey: rows stay where they are
        key={index}
        label={label}
        value={spellOutMarks(String(value))}
        isRightAligned={isRightAligned}
      />
    ))}
  </>
);

const styles = StyleSheet.create({
  panel: { flexGrow: 0, maxHeight: 380 },
  title: { paddingTop: 12, color: color.t2, fontSize: 16, lineHeight: 22, fontWeight: '500' },
});
