/*
 * Builds the white panels of the staking pages out of rows. The panel puts lines between whatever
 * children it gets, and a row places one thing at the left and one at the right. The other two
 * kinds of row are made from that basic one: one for a plain label and value, one for a
 * description under either side.
 */
import { Children, Fragment, type ReactNode } from 'react';
import { type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { color, StyleSheet, size } from '@/ui/style';
import { type HelpData, Helpful } from './layout';

interface CardProps {
  /**
   * Empty children such as null and false are dropped before the lines are drawn, so a row left
   * out by a condition leaves no double line. Three rows get two lines. A fragment counts as one
   * row, however much it holds.
   */
  children: ReactNode;
  /**
   * Without it the content reaches the edges of the panel, unless style brings a padding of its
   * own.
   */
  hasPadding?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** A white panel with a line between its rows. */
export const Card = ({ children, hasPadding = true, style }: CardProps) => (
  <View style={[styles.card, hasPadding && styles.padding, style]}>
    {Children.toArray(children).map((child, index) => (
      // Each row has its place.
      // biome-ignore lint/suspicious/noArrayIndexKey: see above
      <Fragment key={index}>
        {index > 0 && <View style={styles.divider} />}
        {child}
      </Fragment>
    ))}
  </View>
);

interface ItemProps {
  left: ReactNode;
  right?: ReactNode;
  style?: StyleProp<ViewStyle>;
}

/**
 * Both sides may shrink, so a long text wraps and doesn't push the other side out of the row.
 */
export const CardItem = ({ left, right, style }: ItemProps) => (
  <View style={[styles.item, style]}>
    <View style={styles.left}>{left}</View>
    <View style={styles.right}>{right}</View>
  </View>
);

interface TextItemProps {
  text: string;
  value: string;
  /**
   * Turns the label into a button that opens help; the value stays plain.
   */
  helpData?: HelpData;
  /** Of the value. */
  style?: StyleProp<TextStyle>;
}

export function TextCardItem({ text, value, helpData, style }: TextItemProps) {
  const label = <Text style={styles.label}>{text}</Text>;
  return (
    <CardItem
      left={helpData ? <Helpful helpData={helpData}>{label}</Helpful> : label}
      right={<Text style={[styles.value, style]}>{value}</Text>}
    />
  );
}

/**
 * The description is drawn where leftDesc or rightDesc asks for it: under both sides if both are
 * set, and nowhere if neither is.
 */
interface DescribedItemProps extends ItemProps {
  desc: ReactNode;
  leftDesc?: boolean;
  rightDesc?: boolean;
}

export const WithDescCardItem = ({
  left,
  right,
  desc,
  leftDesc = false,
  rightDesc = false,
}: DescribedItemProps) => (
  <CardItem
    left={
      <>
        {left}
        {leftDesc && desc}
      </>
    }
    right={
      <>
        {right}
        {rightDesc && desc}
      </>
    }
  />
);

const styles = StyleSheet.create({
  card: { marginBottom: 15, borderRadius: 8, backgroundColor: color.white },
  padding: { padding: 21 },
  divider: { height: size.pixel, marginVertical: 15, backgroundColor: color.line },
  item: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  left: { flexShrink: 1, marginRight: 12 },
  right: { flexShrink: 1, alignItems: 'flex-end' },
  label: { color: color.label, fontSize: 15, lineHeight: 21 },
  value: { color: color.stakingETH2, fontSize: 15, lineHeight: 21, textAlign: 'right' },
});
