/*
 * Puts ready-made content on a coloured card in a bottom modal and shares that card as a PNG. On
 * the share button the card's ref goes to captureView, and the url that comes back goes to the
 * system's share sheet. Only the view that holds the ref is captured, so the buttons and the space
 * for the top inset stay out of the picture. A flag read at the first render picks both the ground
 * and the footer.
 */
import { type ReactNode, useContext, useRef, useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { doNothing } from '@/base/errorReporter';
import { messageOf } from '@/base/text';
import { t, tt } from '@/i18n/translate';
import { captureView } from '@/platform/screenCapture';
import { getSitesHost } from '@/services/http/hosts';
import { openShareSheet } from '@/services/support/sharing';
import { Button, Image, Modal, Toast } from '@/ui';
import { ButtonBar } from '@/ui/buttons/ButtonBar';
import { line } from '@/ui/icon/draw';
import { color, StyleSheet } from '@/ui/style';
import { drawQRCode, QRCode } from './QRCode';

interface Props {
  visible: boolean;
  /** Handed to the system's share sheet. */
  title: string;
  /**
   * An element that is already made, not a component, in spite of its capital letter.
   */
  Content: ReactNode;
  /**
   * Runs from the cancel button alone: the backdrop, the swipe and the back button are switched
   * off below, and sharing leaves the card open.
   */
  onCancel: () => void;
  isLayer2Style?: boolean;
}

const APP_NAME = 'Velmora';
const LAYER2_GROUND = '#1D4570';

export const whiteMark = line('letterV', color.white, 2.6);

/** A card with the app's name under the content, which the user can share as a picture. */
export function ShareImageView({ visible, title, Content, onCancel, isLayer2Style = false }: Props) {
  // State keeps the first value, so a card that is mounted doesn't change its ground or footer
  // when the prop does.
  const [isLayer2] = useState(isLayer2Style);
  // The context is null without a provider around, where the library's own hook would throw; the
  // inset is then 0.
  const topInset = useContext(SafeAreaInsetsContext)?.top ?? 0;
  const card = useRef<View>(null);
  const [isSharing, setIsSharing] = useState(false);

  // A capture that fails is told in a toast, while a share sheet that fails or is left stays
  // silent.
  const handleShare = async () => {
    setIsSharing(true);
    try {
      // Needs a native view behind the ref, which is why the card has collapsable set to false:
      // Android could otherwise flatten it away.
      const url = await captureView(card, { format: 'png', quality: 0.8 });
      // The user may leave the share sheet, or refuse the permission for it.
      await openShareSheet({ title, url, type: 'image/png' }).catch(doNothing);
    } catch (error) {
      Toast.warning(tt(messageOf(error)));
    }
    // Stands after the try, so that the button becomes usable again after a failure too.
    setIsSharing(false);
  };

  // Given to the page and to the card as well, since the picture holds just the card and would
  // have no ground of its own.
  const ground = { backgroundColor: isLayer2 ? LAYER2_GROUND : color.main };
  return (
    <Modal
      isVisible={visible}
      position="bottom"
      backdropPressToClose={false}
      swipeToClose={false}
      backButtonClose={false}
      accessibilityLabel={title}
      style={styles.fill}
    >
      <View style={[styles.fill, { paddingTop: topInset }, ground]}>
        <ScrollView contentContainerStyle={styles.scroll} showsVerticalScrollIndicator={false}>
          <View ref={card} collapsable={false} style={ground} testID="shareCard">
            {Content}
            {isLayer2 ? <Layer2Footer /> : <Footer />}
          </View>
        </ScrollView>
        <ButtonBar>
          <Button type="ghost" size="large" title={t('cancel')} onPress={onCancel} style={styles.cancel} />
          <Button size="large" title={t('share')} loading={isSharing} onPress={handleShare} />
        </ButtonBar>
      </View>
    </Modal>
  );
}

export const ShareImageModal = ShareImageView;

function Footer() {
  // The QR code holds the address as it is, while the text beside it leaves out the scheme.
  const address = getSitesHost();
  return (
    <View style={styles.footer}>
      <Image source={whiteMark} style={styles.mark} />
      <View style={styles.names}>
        <Text style={styles.name}>{APP_NAME}</Text>
        <Text numberOfLines={1} style={styles.address}>
          {address.replace(/^https?:\/\//, '')}
        </Text>
      </View>
      {/* Light on dark: whoever scans the picture gets the code of its content first. */}
      <QRCode drawing={drawQRCode(address)} size={48} ink={color.white} />
    </View>
  );
}

const Layer2Footer = () => (
  <View style={[styles.footer, styles.layer2Footer]}>
    <Image source={whiteMark} style={styles.layer2Mark} />
    <Text style={styles.layer2Name}>{APP_NAME}</Text>
    <View style={styles.divider} />
    <Text style={styles.layer2Text}>{t('tx_detail_share_footer_text')}</Text>
  </View>
);

/**
 * In "scroll", flexGrow lets short content stand in the middle, while content taller than the
 * screen still scrolls.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  scroll: { flexGrow: 1, justifyContent: 'center' },
  footer: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 20, paddingBottom: 20 },
  mark: { width: 40, height: 40 },
  names: { flex: 1, marginLeft: 8, marginRight: 16 },
  name: { color: color.white, fontSize: 18, lineHeight: 25, fontWeight: '600' },
  address: { color: color.white, fontSize: 12, lineHeight: 17, opacity: 0.8 },
  layer2Footer: { justifyContent: 'center' },
  layer2Mark: { width: 16.74, height: 11.72 },
  layer2Name: { marginLeft: 4, color: color.white, fontSize: 12.5, fontWeight: '600' },
  divider: { width: 1, height: 12, marginHorizontal: 8, backgroundColor: color.white, opacity: 0.4 },
  layer2Text: { color: color.white, fontSize: 11 },
  cancel: { backgroundColor: color.t9 },
});
