import { StyleSheet as platformStyles } from 'react-native';
import { NavigationService } from '@/app/navigation/NavigationService';
import { hasTranslation, t } from '@/i18n/translate';
import { Layout, Overlay, withModal } from '@/libs/eui/modal/withModal';
import { SheetClose, SheetHeader, SheetTitle } from '@/sheets/shared/SheetHeader';
import { FunctionBarModalBody, type FunctionBarParams } from './FunctionBarModalBody';

interface Props {
  route: { params: FunctionBarParams };
}

const Content = ({ route: { params } }: Props) => (
  <>
    <SheetHeader left={<SheetClose onPress={() => NavigationService.pop()} />} style={styles.ground}>
      <SheetTitle style={styles.title} text={hasTranslation(params.title) ? t(params.title) : params.title} />
    </SheetHeader>
    <Layout style={styles.ground}>
      <FunctionBarModalBody {...params} />
    </Layout>
  </>
);

const styles = platformStyles.create({
  ground: { backgroundColor: '#F7F8F9' },
  title: { fontSize: 15 },
  overlay: { backgroundColor: '#323848' },
});

export const SubFunctionBarModal = withModal(Content, { overlay: <Overlay.Preset style={styles.overlay} /> });
