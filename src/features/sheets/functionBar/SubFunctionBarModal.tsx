/*
 * Shows a deeper level of function bar entries with the same body as the first sheet, but under a
 * header with a close button. Closing pops one screen, so with several levels open only the
 * topmost goes.
 */
import { StyleSheet as platformStyles } from 'react-native';
import { SheetClose, SheetHeader, SheetTitle } from '@/features/sheets/shared/SheetHeader';
import { hasTranslation, t } from '@/i18n/translate';
import { Overlay } from '@/ui/modal/Backdrops';
import { Layout } from '@/ui/modal/Layout';
import { withModal } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color } from '@/ui/style';
import { FunctionBarModalBody, type FunctionBarParams } from './FunctionBarModalBody';

interface Props {
  route: { params: FunctionBarParams };
}

/**
 * The title may be a text key or plain text from the configuration, so it is translated only if a
 * translation exists and is shown as it stands otherwise.
 */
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

/**
 * Must come before the export, which needs the overlay style at load time.
 */
const styles = platformStyles.create({
  ground: { backgroundColor: color.ground },
  title: { fontSize: 15 },
  overlay: { backgroundColor: '#323848' },
});

export const SubFunctionBarModal = withModal(Content, { overlay: <Overlay.Preset style={styles.overlay} /> });
