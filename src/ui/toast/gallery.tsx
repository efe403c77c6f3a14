import { View } from 'react-native';
import { Button } from '@/ui/buttons/Button';
import type { GallerySection } from '@/ui/Gallery';
import { Toast } from './Toast';

const open = {
  Info: () => Toast.info('The address was copied'),
  Warning: () => Toast.warning(['The network is slow at the moment.', 'Balances may be out of date.']),
  Success: () => Toast.success('Transfer sent'),
  'Loading box': () => {
    Toast.loading('Signing');
    setTimeout(() => Toast.hide(), 2500);
  },
  'Info box': () => Toast.show({ message: 'No more transactions', model: 'alert', align: 'bottom' }),
  'Warning box': () =>
    Toast.show({ type: 'warning', message: 'Wrong password', model: 'alert', align: 'center' }),
  'Loading banner': () => {
    Toast.show({ type: 'loading', message: 'Waiting for the device' });
    setTimeout(() => Toast.hide(), 2500);
  },
};

export const toastGallery: GallerySection = {
  title: 'Toast',
  items: {
    Kinds: () => (
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 8 }}>
        {Object.entries(open).map(([title, show]) => (
          <Button key={title} size="small" title={title} onPress={show} />
        ))}
      </View>
    ),
  },
};
