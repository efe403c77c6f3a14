/*
 * Gives the gallery its samples of the small interface elements, each as a function that renders
 * one on demand. The date samples go through a small owner with state, because the picker shows a
 * date it is given and reports changes back; the others need no state.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import type { GallerySection } from '@/ui/Gallery';
import { color } from '@/ui/style';
import { Toast } from '@/ui/toast/Toast';
import { DatePicker } from './DatePicker';
import type { DateMode } from './dateColumns';
import { Placeholder } from './Placeholder';
import { Separator } from './Separator';
import { Triangle } from './Triangle';

/**
 * The four sides and the four corners, which are all the keys of the triangle's table of shapes.
 */
const DIRECTIONS = ['up', 'right', 'down', 'left', 'up-left', 'up-right', 'down-left', 'down-right'];
const KINDS = ['Default', 'NoAssets', 'NoResult', 'NoConnection', 'InvalidPlatform'];

/**
 * Holds the date and passes it back to the picker, with the result printed below. It starts at 28
 * February 2026, 9:30, which lies within the bounds and on a step of five minutes; moving the
 * month from there shows how the day behaves.
 */
function Dates({ mode, use12Hours }: { mode?: DateMode; use12Hours?: boolean }) {
  const [date, setDate] = useState(new Date(2026, 1, 28, 9, 30));
  return (
    <View>
      <DatePicker
        mode={mode}
        use12Hours={use12Hours}
        minuteStep={5}
        value={date}
        minDate={new Date(2024, 5, 15)}
        maxDate={new Date(2028, 2, 10, 12)}
        onChange={setDate}
      />
      <Text style={{ textAlign: 'center' }}>{date.toLocaleString()}</Text>
    </View>
  );
}

export const elementsGallery: GallerySection = {
  title: 'Elements',
  items: {
    DatePicker: () => <Dates />,
    'DatePicker, time on a 12-hour clock': () => <Dates mode="time" use12Hours />,
    // Only the NoConnection sample passes a link title of its own; the others pass undefined.
    Placeholder: () => (
      <View style={{ flexDirection: 'row', flexWrap: 'wrap' }}>
        {KINDS.map((type) => (
          <View key={type} style={{ width: '50%', height: 200 }}>
            <Placeholder
              type={type}
              containerStyle={{ paddingBottom: 0 }}
              linkTitle={type === 'NoConnection' ? 'Try again' : undefined}
              onPress={() => Toast.info('Again')}
            />
          </View>
        ))}
      </View>
    ),
    Separator: () => <Separator />,
    // Width and height differ, so that a swap of the two would show.
    Triangle: () => (
      <View style={{ flexDirection: 'row', gap: 14 }}>
        {DIRECTIONS.map((direction) => (
          <Triangle key={direction} direction={direction} width={20} height={14} color={color.main} />
        ))}
      </View>
    ),
  },
};
