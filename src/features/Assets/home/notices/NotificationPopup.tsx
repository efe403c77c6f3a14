import { useEffect, useRef, useState } from 'react';
import { Pressable, Image as RemoteImage, ScrollView, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n/translate';
import { NotificationType } from '@/services/api/notifications';
import type { NotificationRecord } from '@/services/notifications/records';
import { Image, Modal } from '@/ui';
import { openLink } from '@/ui/navigation/links';
import { color, StyleSheet, size } from '@/ui/style';
import { CloseButton } from './CloseButton';
import { reportPopup } from './reportPopup';

interface Size {
  width: number;
  height: number;
}

const SIDES = 80;
const EDGES = 60;

/** As large as the window lets a picture be, without changing its shape. */
export function fitPicture(picture: Size, window: Size): Size {
  const width = window.width - SIDES;
  const maxHeight = window.height - EDGES;
  const height = (picture.height * width) / picture.width;
  if (height <= maxHeight) return { width, height };
  return { width: (picture.width * maxHeight) / picture.height, height: maxHeight };
}

interface Props {
  noti: NotificationRecord;
  modalVisible: boolean;
  handleModalClose: (noti: NotificationRecord) => void;
  /** Called when the notification's picture can't be shown. */
  onUndrawable?: (noti: NotificationRecord) => void;
}

/** The size of an activity's picture, once it is known. */
function usePictureSize({ noti, onUndrawable }: Props): Size | undefined {
  const [pictureSize, setPictureSize] = useState<Size>();
  const latest = useRef({ noti, onUndrawable });
  latest.current = { noti, onUndrawable };
  const uri = noti.type === NotificationType.Activity ? noti.image : undefined;

  useEffect(() => {
    if (!uri) return;
    let isLeft = false;
    const fail = () => {
      if (!isLeft) latest.current.onUndrawable?.(latest.current.noti);
    };
    RemoteImage.getSize(
      uri,
      (width, height) => {
        if (!width || !height) fail();
        else if (!isLeft) setPictureSize({ width, height });
      },
      fail,
    );
    return () => {
      isLeft = true;
    };
  }, [uri]);
  return pictureSize;
}

function Activity({ noti, handleModalClose, picture }: Props & { picture: Size }) {
  const { height } = useWindowDimensions();
  const close = (result: 0 | 1) => {
    reportPopup(noti, result);
    handleModalClose(noti);
  };
  const open = () => {
    if (noti.url) openLink(noti.url);
    close(1);
  };
  return (
    <View>
      <Pressable
        testID="activity"
        accessibilityRole="button"
        accessibilityLabel={noti.title ?? ''}
        onPress={open}
      >
        <Image
          source={{ uri: noti.image ?? undefined }}
          style={[styles.picture, fitPicture(picture, { width: size.windowWidth, height })]}
        />
      </Pressable>
      <CloseButton onPress={() => close(0)} style={styles.close} />
    </View>
  );
}

const HEAD_AND_MARGINS = 250;
const LEAST_HEIGHT = 100;
const SMALL_SCREEN_HEIGHT = 200;

function Announcement({ noti, handleModalClose }: Props) {
  const { height } = useWindowDimensions();
  const { top, bottom } = useSafeAreaInsets();
  const room = height - HEAD_AND_MARGINS * StyleSheet.ratio - top - bottom;
  const maxHeight = room <= LEAST_HEIGHT ? SMALL_SCREEN_HEIGHT : room;
  return (
    <View style={styles.panel}>
      <CloseButton
        style={styles.panelClose}
        onPress={() => {
          reportPopup(noti, 1);
          handleModalClose(noti);
        }}
      />
      <Text style={styles.category}>{t('notice')}</Text>
      <Text accessibilityRole="header" style={styles.title}>
        {noti.title}
      </Text>
      <ScrollView style={{ maxHeight }}>
        <Text style={styles.content}>{noti.content}</Text>
      </ScrollView>
    </View>
  );
}

function Popup(props: Props) {
  const { noti, modalVisible, handleModalClose } = props;
  const picture = usePictureSize(props);
  const isActivity = noti.type === NotificationType.Activity;
  if (isActivity && !picture) return null;
  return (
    <Modal
      isVisible={modalVisible}
      backdropPressToClose={false}
      swipeToClose={false}
      onModalHide={() => handleModalClose(noti)}
      accessibilityLabel={noti.title ?? undefined}
    >
      {isActivity && picture ? <Activity {...props} picture={picture} /> : <Announcement {...props} />}
    </Modal>
  );
}

/** Shows an activity as its picture and any other notification as text. */
export const NotificationPopup = (props: Props) => <Popup key={props.noti.id} {...props} />;

const styles = StyleSheet.create({
  picture: { borderRadius: 12 },
  close: { top: -12, right: -12 },
  panel: { width: 315, padding: 20, borderRadius: 16, backgroundColor: color.white },
  panelClose: { top: 16, right: 16 },
  category: { marginBottom: 12, fontSize: 13, lineHeight: 18, color: color.main, textAlign: 'center' },
  title: {
    marginBottom: 10,
    fontSize: 15,
    lineHeight: 22,
    fontWeight: '600',
    color: color.t2,
    textAlign: 'center',
  },
  content: { fontSize: 14, lineHeight: 22, color: color.t4 },
});
