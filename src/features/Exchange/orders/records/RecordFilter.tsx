import { useState } from 'react';
import { FlatList, Platform, useWindowDimensions, View } from 'react-native';
import { t } from '@/i18n/translate';
import { Image, Modal, Placeholder, PopupHeader } from '@/ui';
import { ListItem } from '@/ui/list/ListItem';
import { color, icon, StyleSheet, size } from '@/ui/style';

interface Props {
  visible: boolean;
  symbols: string[];
  /** The empty text stands for all tokens. */
  selected: string;
  onSelect: (symbol: string) => void;
  /** Called once the sheet has gone, whatever closed it. */
  onClosed: () => void;
}

/** Of the window. */
const HEIGHT = 0.55;
/** By which the sheet rises less than the keyboard. */
const KEYBOARD_OVERLAP = 35;

const nameOf = (symbol: string) => symbol || t('all');

/** The sheet in which the user picks the token whose orders are listed. */
export function RecordFilter({ visible, symbols, selected, onSelect, onClosed }: Props) {
  const [text, setText] = useState('');
  const [isClosing, setIsClosing] = useState(false);
  const { height } = useWindowDimensions();
  const close = () => setIsClosing(true);
  const found = ['', ...symbols].filter((symbol) =>
    nameOf(symbol).toUpperCase().includes(text.trim().toUpperCase()),
  );
  return (
    <Modal
      isVisible={visible && !isClosing}
      position="bottom"
      avoidKeyboard={Platform.OS === 'android'}
      keyboardOverlap={KEYBOARD_OVERLAP}
      accessibilityLabel={t('search_token')}
      onModalHide={() => {
        setText('');
        setIsClosing(false);
        onClosed();
      }}
    >
      <View style={[styles.sheet, { height: height * HEIGHT }]}>
        <PopupHeader
          headerStyle={styles.header}
          header={{
            searchInput: {
              value: text,
              placeholder: t('search_token'),
              cancelText: t('cancel'),
              onChangeText: setText,
              onCancel: close,
            },
          }}
        />
        <FlatList
          data={found}
          keyExtractor={(symbol) => symbol}
          keyboardShouldPersistTaps="handled"
          automaticallyAdjustKeyboardInsets
          contentContainerStyle={styles.rows}
          ListEmptyComponent={<Placeholder type="NoResult" />}
          renderItem={({ item: symbol }) => (
            <ListItem
              title={nameOf(symbol)}
              isChosen={symbol === selected}
              hasArrow={false}
              testID={`filter-${symbol || 'all'}`}
              extraAfter={
                symbol === selected ? <Image source={icon.checkBlue} style={size.iconMini} /> : undefined
              }
              onPress={() => {
                onSelect(symbol);
                close();
              }}
            />
          )}
        />
      </View>
    </Modal>
  );
}

const styles = StyleSheet.create({
  sheet: {
    flexShrink: 1,
    borderTopLeftRadius: 12,
    borderTopRightRadius: 12,
    overflow: 'hidden',
    backgroundColor: color.white,
  },
  header: { paddingTop: 12, height: 52 },
  rows: { flexGrow: 1 },
});
