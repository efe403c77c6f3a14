import { Text, View } from 'react-native';
import { color, StyleSheet, size } from '@/ui/style';
import { ProtocolTokenRow } from './ProtocolTokenRow';
import type { ProtocolItem } from './protocol';

interface Props {
  title: string;
  group: ProtocolItem[];
  currencySymbol: string;
}

/** The tokens of these stand in pools, which are kept apart. */
const POOLS = 'Liquidity';

/** All positions of one kind. */
export const ProtocolItemGroup = ({ title, group, currencySymbol }: Props) => (
  <View style={styles.group}>
    <Text style={styles.title}>{title}</Text>
    {group.map(({ tokens = [] }, position) => (
      // Positions have no name of their own; their order never changes.
      // biome-ignore lint/suspicious/noArrayIndexKey: see above
      <View key={position} style={title === POOLS && styles.pool}>
        {tokens.map((token, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a pool may hold a token twice
          <ProtocolTokenRow key={`${token.address}${index}`} token={token} currencySymbol={currencySymbol} />
        ))}
      </View>
    ))}
  </View>
);

const styles = StyleSheet.create({
  group: { marginTop: 20 },
  title: { marginBottom: 4, paddingHorizontal: 15, color: color.t4, fontSize: 12, lineHeight: 18 },
  pool: { borderBottomWidth: size.pixel, borderBottomColor: color.t8 },
});
