/*
 * Offers samples of the overlay and of tips on both sides of an anchor, for trying them by hand.
 * Each sample goes through the public `show` and `close` calls, so the matching containers must be
 * mounted for anything to appear.
 */
import { useRef } from 'react';
import { type LayoutRectangle, Text, View } from 'react-native';
import { Button } from '@/ui/buttons/Button';
import type { GallerySection } from '@/ui/Gallery';
import { Overlay } from './Overlay';
import { Tip } from './Tip';

/**
 * The white background hides the app, so the content brings its own button to get out again.
 */
const showOverlay = () =>
  Overlay.show({
    containerStyle: { backgroundColor: '#fff' },
    children: <Button title="Close the overlay" onPress={() => Overlay.close()} />,
  });

function Anchor({ align }: { align: 'top' | 'bottom' }) {
  const anchor = useRef<View>(null);
  // Measured at the press, since scrolling may have moved the anchor since it was drawn.
  const show = () =>
    anchor.current?.measureInWindow((...[x, y, width, height]: number[]) => {
      const box = { x, y, width, height } as LayoutRectangle;
      Tip.hide();
      // Points at the middle of the edge facing the bubble: an anchor at 20, 300 that is 100 wide
      // and 30 high gives 70, 300 for 'top' and 70, 330 for 'bottom'.
      Tip.show({
        align,
        position: { x: box.x + box.width / 2, y: align === 'top' ? box.y : box.y + box.height },
        title: <Text style={{ fontWeight: '500', marginBottom: 4 }}>A title of its own</Text>,
        text: 'This address has received money from many strangers within a short time.',
      });
    });
  return (
    <View ref={anchor}>
      <Button size="small" title={`Tip, ${align}`} onPress={show} />
    </View>
  );
}

export const overlayGallery: GallerySection = {
  title: 'Overlay and tips',
  items: {
    Overlay: () => <Button size="small" title="Cover the app" onPress={showOverlay} />,
    Tip: () => (
      <View style={{ flexDirection: 'row', justifyContent: 'space-around' }}>
        <Anchor align="top" />
        <Anchor align="bottom" />
      </View>
    ),
  },
};
