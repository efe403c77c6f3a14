import { View } from 'react-native';
import { useLayerContent } from '@/ui/overlay/layers';
import { size } from '@/ui/theme/size';

export const TOAST_SHOW = 'ToastShow';
export const TOAST_HIDE = 'ToastHide';

/** The layer above everything else; touches pass where the toast itself takes none. */
export function ToastContainer() {
  const content = useLayerContent(TOAST_SHOW, TOAST_HIDE);
  return content ? (
    <View pointerEvents="box-none" style={size.absoluteFillObject}>
      {content}
    </View>
  ) : null;
}
