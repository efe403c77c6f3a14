import { FlashList } from '@shopify/flash-list';
import { useState } from 'react';
import { View } from 'react-native';
import { Button } from '@/ui/buttons/Button';
import { getStyledSeparator } from '@/ui/elements/Separator';
import type { GallerySection } from '@/ui/Gallery';
import { Modal } from '@/ui/modal/Modal';
import { color, icon, size } from '@/ui/style';
import { Toast } from '@/ui/toast/Toast';
import { Label } from './Label';
import { List } from './List';
import { SettingItem } from './SettingItem';
import { Switch } from './Switch';

function Settings() {
  const [isOn, setIsOn] = useState(true);
  return (
    <View style={{ backgroundColor: color.t9, paddingBottom: 20 }}>
      <List>
        <SettingItem title="Currency" extraAfter="USD" onPress={() => Toast.info('Currency')} />
        <SettingItem
          title="Hide balances"
          description="Amounts show as ****"
          hasArrow={false}
          extraAfter={<Switch value={isOn} onValueChange={setIsOn} />}
        />
        {false}
        <SettingItem title="Contacts" thumb={icon.addressBook} onPress={() => Toast.info('Contacts')} />
      </List>
    </View>
  );
}

const ROWS = Array.from({ length: 5000 }, (_, index) => index + 1);
const RowSeparator = getStyledSeparator({ marginLeft: 52 });

function LongList() {
  const [isShown, setIsShown] = useState(false);
  return (
    <View>
      <Button size="small" title="5000 rows" onPress={() => setIsShown(true)} />
      <Modal
        isVisible={isShown}
        position="bottom"
        swipeToClose={false}
        onModalHide={() => setIsShown(false)}
        style={{ height: size.windowHeight * 0.8, backgroundColor: color.white }}
      >
        <FlashList
          data={ROWS}
          keyExtractor={String}
          ItemSeparatorComponent={RowSeparator}
          renderItem={({ item }) => (
            <List.Item
              title={`Token ${item}`}
              description="Ethereum"
              thumb={icon.ethLogo}
              extraAfter={String(item * 3)}
              hasArrow={false}
              style={{ borderBottomWidth: 0 }}
              onPress={() => Toast.info(`Token ${item}`)}
            />
          )}
        />
      </Modal>
    </View>
  );
}

export const listGallery: GallerySection = {
  title: 'Lists',
  items: {
    'List of SettingItem': () => <Settings />,
    'List.Item': () => (
      <List>
        <List.Item
          title="Ethereum"
          description="0x5b38…ddC4"
          thumb={icon.ethLogo}
          extraAfter="1.25"
          onPress={() => Toast.info('Ethereum')}
        />
        <List.Item title="Disabled" disabled onPress={() => Toast.info('Never')} />
        <List.Item
          title="Without an arrow"
          hasArrow={false}
          extraBefore="1."
          extraBeforeStyle={{ marginRight: 8 }}
        />
      </List>
    ),
    'A long list': () => <LongList />,
    Switch: () => (
      <View style={{ flexDirection: 'row', gap: 30, padding: 6 }}>
        <Switch accessibilityLabel="Off" />
        <Switch value accessibilityLabel="On" />
        <Switch disabled accessibilityLabel="Disabled" />
        <Switch value disabled accessibilityLabel="On and disabled" />
      </View>
    ),
    Label: () => (
      <View style={{ flexDirection: 'row', gap: 8 }}>
        <Label text="default" />
        <Label type="warning" text="warning" />
        <Label type="BITCOIN" text="BITCOIN" onPress={() => Toast.info('BITCOIN')} />
        <Label type="unknown" text="unknown" />
      </View>
    ),
  },
};
