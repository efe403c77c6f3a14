import { Text } from 'react-native';
import { ellipsisAddress } from '@/base/format/text';
import type { AssetTokenRecord } from '@/store/models/types';
import { color, StyleSheet } from '@/ui/style';

/** Tells a token apart that a list calls otherwise than its contract does. */
export const ContractLabel = ({ isMisnamed, address }: Pick<AssetTokenRecord, 'isMisnamed' | 'address'>) =>
  isMisnamed ? (
    <Text numberOfLines={1} style={styles.text}>
      {ellipsisAddress(address, 6, 4)}
    </Text>
  ) : null;

const styles = StyleSheet.create({
  text: { fontSize: 12, lineHeight: 16, color: color.t4 },
});
