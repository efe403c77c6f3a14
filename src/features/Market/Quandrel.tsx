import { memo } from 'react';
import { Text, useWindowDimensions, View } from 'react-native';
import { ExchangeView, type ExchangeViewProps } from '@/features/Exchange/ExchangeView';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet, size } from '@/ui/style';
import { feedbackButton, moreButton } from './MarketHeader';

/** What the buttons at both ends take of the header. */
const HEADER_ENDS = 112;

function Title() {
  const { width } = useWindowDimensions();
  return (
    <View style={[styles.title, { width: Math.min(width, size.windowWidth) - HEADER_ENDS }]}>
      <View style={styles.slot}>{feedbackButton}</View>
      <Text accessibilityRole="header" numberOfLines={1} style={styles.name}>
        Quandrel
      </Text>
      <View style={styles.slot} />
    </View>
  );
}

/** The exchange on a screen of its own. */
export const Quandrel = withScreenComponent(
  Object.assign(
    memo((props: ExchangeViewProps) => <ExchangeView {...props} />),
    {
      displayName: 'Quandrel',
      navigationOptions: () => ({ headerTitle: () => <Title />, headerRight: () => moreButton }),
    },
  ),
);

const styles = StyleSheet.create({
  title: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  slot: { width: 44 },
  name: { flexShrink: 1, color: color.t2, fontSize: 17, lineHeight: 24, fontWeight: '500' },
});
