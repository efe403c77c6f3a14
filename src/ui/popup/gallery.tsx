import { useState } from 'react';
import { Text, View } from 'react-native';
import { Button } from '@/ui/buttons/Button';
import type { GallerySection } from '@/ui/Gallery';
import { Image } from '@/ui/icon/Image';
import { icon, size } from '@/ui/style';
import { Toast } from '@/ui/toast/Toast';
import { NavTitle } from './NavTitle';
import { Popup } from './Popup';
import { PopupHeader } from './PopupHeader';
import { SearchInput } from './SearchInput';

function Search({ cancelText }: { cancelText?: string }) {
  const [value, setValue] = useState('');
  return (
    <SearchInput
      placeholder="Search"
      value={value}
      onChangeText={setValue}
      onSearch={(text) => Toast.info(text || '(empty)')}
      cancelText={cancelText}
      onCancel={() => setValue('')}
    />
  );
}

function PopupDemo() {
  const [visible, setVisible] = useState(false);
  const close = () => setVisible(false);
  return (
    <View>
      <Button size="small" title="Open a popup" onPress={() => setVisible(true)} />
      <Popup
        visible={visible}
        onClosed={close}
        header={{
          title: 'Select an account',
          right: { content: <Image source={icon.close} style={size.icon} />, action: close },
        }}
      >
        <View style={{ height: 200, alignItems: 'center', justifyContent: 'center' }}>
          <Text>The content</Text>
        </View>
      </Popup>
    </View>
  );
}

export const popupGallery: GallerySection = {
  title: 'Popups and headers',
  items: {
    Popup: () => <PopupDemo />,
    PopupHeader: () => (
      <View>
        <PopupHeader header={{ title: 'Only a title' }} />
        <PopupHeader
          header={{
            title: 'With a subtitle',
            subTitle: 'Ethereum',
            left: { content: <Image source={icon.back} style={size.icon} /> },
            right: { content: 'Done' },
          }}
        />
        <PopupHeader header={{ searchInput: { placeholder: 'Search alone', cancelText: 'Cancel' } }} />
      </View>
    ),
    SearchInput: () => (
      <View style={{ gap: 10 }}>
        <Search />
        <Search cancelText="Cancel" />
      </View>
    ),
    NavTitle: () => <NavTitle title="Uniswap" subTitle="Ethereum Mainnet" />,
  },
};
