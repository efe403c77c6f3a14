import { useRef } from 'react';
import { Text, View } from 'react-native';
import type { GallerySection } from '@/ui/Gallery';
import { color } from '@/ui/style';
import { ActionSheet, type ActionSheetHandle } from './ActionSheet';
import { Blur } from './Blur';
import { Button } from './Button';
import { Loading } from './Loading';
import { LottieLoading } from './LottieLoading';
import { Progress } from './Progress';

const row = { flexDirection: 'row', flexWrap: 'wrap', gap: 10 } as const;

function Sheet({ count, title }: { count: number; title: string }) {
  const sheet = useRef<ActionSheetHandle>(null);
  const options = Array.from({ length: count }, (_, index) => `Option ${index + 1}`);
  return (
    <View>
      <Button size="small" title={title} onPress={() => sheet.current?.show()} />
      <ActionSheet
        ref={sheet}
        title="What would you like to do with this wallet?"
        cancelText="Cancel"
        options={options}
        activeIndex={1}
        disabledItems={[2]}
        redDotIndex={0}
      />
    </View>
  );
}

export const buttonsGallery: GallerySection = {
  title: 'Buttons and loading',
  items: {
    'Button, types': () => (
      <View style={row}>
        <Button title="Primary" />
        <Button title="Success" type="success" />
        <Button title="Warning" type="warning" />
        <View style={{ backgroundColor: color.t9, padding: 6 }}>
          <Button title="Ghost" type="ghost" />
        </View>
      </View>
    ),
    'Button, sizes and states': () => (
      <View style={{ gap: 10 }}>
        <Button title="Large" size="large" />
        <View style={row}>
          <Button title="Small" size="small" />
          <Button title="Disabled" disabled />
          <Button title="Loading" loading />
        </View>
      </View>
    ),
    'Action sheet': () => (
      <View style={row}>
        <Sheet count={4} title="Four options" />
        <Sheet count={9} title="Nine options" />
      </View>
    ),
    'Loading, LottieLoading': () => (
      <View style={[row, { alignItems: 'center' }]}>
        <Loading />
        <LottieLoading />
      </View>
    ),
    Progress: () => (
      <View style={{ gap: 10 }}>
        <Progress progress={0.35} />
        <Progress progress={1} color="#30b151" />
      </View>
    ),
    Blur: () => (
      <View style={{ height: 80, padding: 10 }}>
        <Text>Below the blur</Text>
        <Blur>
          <Text style={{ color: '#fff', textAlign: 'center', marginTop: 40 }}>Above it</Text>
        </Blur>
      </View>
    ),
  },
};
