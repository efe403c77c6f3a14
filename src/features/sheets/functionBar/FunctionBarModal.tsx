/*
 * Shows the first level of entries below the function bar in a gesture sheet. The header gets the
 * title through tt, while the body receives the parameters unchanged and reports the raw title as
 * the origin of a press.
 */
import { StyleSheet as platformStyles } from 'react-native';
import { tt } from '@/i18n/translate';
import { Overlay } from '@/ui/modal/Backdrops';
import { GestureLayout } from '@/ui/modal/Layout';
import { withModal } from '@/ui/modal/withModal';
import { color } from '@/ui/style';
import { FunctionBarModalBody, type FunctionBarParams } from './FunctionBarModalBody';

interface Props {
  route: { params: FunctionBarParams };
}

const Content = ({ route: { params } }: Props) => (
  <GestureLayout title={tt(params.title)} style={styles.ground}>
    <FunctionBarModalBody {...params} />
  </GestureLayout>
);

/**
 * Has to stand above the export, which reads the overlay style while the module loads.
 */
const styles = platformStyles.create({
  ground: { backgroundColor: color.ground },
  overlay: { backgroundColor: '#323848' },
});

export const FunctionBarModal = withModal(Content, { overlay: <Overlay.Preset style={styles.overlay} /> });
