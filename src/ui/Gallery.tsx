import type { ReactNode } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { buttonsGallery } from './buttons/gallery';
import { dialogGallery } from './dialog/gallery';
import { elementsGallery } from './elements/gallery';
import { formGallery } from './form/gallery';
import { fragmentGallery } from './fragment/gallery';
import { iconGallery } from './icon/gallery';
import { listGallery } from './list/gallery';
import { modalGallery } from './modal/gallery';
import { overlayGallery } from './overlay/gallery';
import { popupGallery } from './popup/gallery';
import { color, font, StyleSheet, size } from './style';
import { toastGallery } from './toast/gallery';

export interface GallerySection {
  title: string;
  /** Draws each component or state under its name. */
  items: Record<string, () => ReactNode>;
}

const sections: GallerySection[] = [
  buttonsGallery,
  toastGallery,
  overlayGallery,
  modalGallery,
  dialogGallery,
  formGallery,
  popupGallery,
  listGallery,
  elementsGallery,
  fragmentGallery,
  iconGallery,
];

/** Every component of the kit in its states, for those who build the app. */
export function Gallery() {
  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.content}>
      {sections.map(({ title, items }) => (
        <View key={title} style={styles.section}>
          <Text accessibilityRole="header" style={styles.title}>
            {title}
          </Text>
          {Object.entries(items).map(([name, draw]) => (
            <View key={name} style={styles.item}>
              <Text style={styles.name}>{name}</Text>
              {draw()}
            </View>
          ))}
        </View>
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  content: { padding: 12, paddingTop: size.statusBarHeight + size.safeAreaTopHeight + 12 },
  section: { marginBottom: 16, padding: 14, borderRadius: 12, backgroundColor: color.white },
  title: { ...font.titleStyle, marginBottom: 6 },
  item: { paddingVertical: 10, borderTopWidth: size.pixel, borderTopColor: color.t8 },
  name: { ...font.subTitleStyle, marginBottom: 8 },
});
