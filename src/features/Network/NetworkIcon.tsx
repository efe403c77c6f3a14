/*
 * Draws the first icon URL of a network as a circle, with the custom node logo as default when
 * there is none.
 */
import { CacheImage } from '@/features/Common/CacheImage';
import type { NetworkRecord } from '@/store/models/types';
import { icon, StyleSheet } from '@/ui/style';

export const NetworkIcon = ({ iconUrls }: Pick<NetworkRecord, 'iconUrls'>) => (
  <CacheImage source={{ uri: iconUrls?.[0] }} defaultSource={icon.customNodeLogo} style={styles.icon} />
);

const styles = StyleSheet.create({ icon: { width: 32, height: 32, borderRadius: 16 } });
