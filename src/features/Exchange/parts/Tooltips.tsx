import { memo } from 'react';
import { Text, View } from 'react-native';

interface Props {
  tips: string;
  toolTipVisible: boolean;
  /** Hears when the bubble has gone. */
  setToolTipVisible: (isVisible: boolean) => void;
}

/** A bubble to the left of the icon that it explains; it goes by itself. */
export const Tooltips = memo(function Tooltips({ tips, toolTipVisible }: Props) {
  return toolTipVisible ? (
    <View>
      <Text>{tips}</Text>
    </View>
  ) : null;
});
