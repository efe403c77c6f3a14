/*
 * Adds a gallery section that shows a tinted icon, a picture behind text, and the whole icon table
 * as a grid of named cells.
 */
import { Text, View } from 'react-native';
import type { GallerySection } from '@/ui/Gallery';
import { color, icon, StyleSheet } from '@/ui/style';
import { Image, ImageBackground } from './Image';

const MOST = 60;

export const iconGallery: GallerySection = {
  title: 'Icons',
  items: {
    Tinted: () => <Image source={icon.back} tintColor={color.main} />,
    ImageBackground: () => (
      <ImageBackground source={icon.identityOnboard} style={styles.ground}>
        <Text>Above the picture</Text>
      </ImageBackground>
    ),
    All: () => (
      <View style={{ flexDirection: 'row', flexWrap: 'wrap' }}>
        {Object.entries(icon).map(([name, source]) => {
          // One factor for both sides keeps the proportions, and the 1 keeps small icons from
          // growing: 300 by 300 gives 60 / 300 = 0.2 and so 60 by 60, while 24 by 24 would give
          // 2.5 and stays as it is.
          const scale = Math.min(1, MOST / source.width, MOST / source.height);
          return (
            <View key={name} style={styles.cell}>
              <Image source={source} style={{ width: source.width * scale, height: source.height * scale }} />
              <Text numberOfLines={1} style={styles.name}>
                {name}
              </Text>
            </View>
          );
        })}
      </View>
    ),
  },
};

const styles = StyleSheet.create({
  ground: { height: 70, padding: 10 },
  cell: {
    width: '25%',
    height: 86,
    alignItems: 'center',
    justifyContent: 'flex-end',
    backgroundColor: '#E9EEF3',
  },
  name: { marginVertical: 4, color: color.t4, fontSize: 8 },
});
