/*
 * Shows a network's first icon as a round 32-point picture, with the custom node logo as the
 * default source.
 */
import type { NetworkRecord } from '@/app/models/types';
import { CacheImage } from '@/components/Common/CacheImage';
import { icon, StyleSheet } from '@/libs/eui/style';

export const NetworkIcon = ({ iconUrls }: Pick<NetworkRecord, 'iconUrls'>) => (
  <CacheImage source={{ uri: iconUrls?.[0] }} defaultSource={icon.customNodeLogo} style={styles.icon} />
);

const styles = StyleSheet.create({ icon: { width: 32, height: 32, borderRadius: 16 } });
