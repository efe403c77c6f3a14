/*
 * Shows the shared header parts with fixed sample content: a title row stands above a `Layout`
 * holding one block, and `withModal` wraps both in a sheet 450 high with the secondary overlay
 * behind it.
 */
import { View } from 'react-native';
import { SheetHeader, SheetTitle } from '@/features/sheets/shared/SheetHeader';
import { Overlay } from '@/ui/modal/Backdrops';
import { Layout } from '@/ui/modal/Layout';
import { withModal } from '@/ui/modal/withModal';
import { color, StyleSheet } from '@/ui/style';

const Content = () => (
  <>
    <SheetHeader>
      <SheetTitle style={styles.title} text="hello world" />
    </SheetHeader>
    <Layout>
      <View style={styles.block} />
    </Layout>
  </>
);

/** A sheet with a header above the body. */
export const MyModal = withModal(Content, { height: 450, overlay: <Overlay.Secondary /> });

const styles = StyleSheet.create({
  title: { color: '#091e42' },
  block: { height: 400, backgroundColor: color.white },
});
