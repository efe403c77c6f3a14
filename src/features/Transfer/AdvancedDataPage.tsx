/*
 * Draws the page for typing raw transfer data and builds the header that saves it. The page keeps
 * no state: the text comes in as `value` and each edit goes out through `onChangeText`, so the
 * screen around it owns the draft. Saving takes another path: the header button reaches the screen
 * through its route, where a handler named `doSave` has to be registered.
 */
import { Pressable, Text, View } from 'react-native';
import { FormPage } from '@/features/Common/FormPage';
import { t } from '@/i18n/translate';
import { toHelpCenter } from '@/services/support/pages';
import { FormTextArea } from '@/ui/form/FormTextArea';
import { Image } from '@/ui/icon/Image';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import type { ScreenProps } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';

interface Props {
  /**
   * Shown above the field and also read out by screen readers as the field's label.
   */
  caption: string;
  helpArticle: string;
  value: string;
  /**
   * Receives the text as typed, unchecked; the screens that use this page validate it only on
   * save.
   */
  onChangeText: (text: string) => void;
}

/** The page on which raw data of a transfer is typed. */
export const AdvancedDataPage = ({ caption, helpArticle, value, onChangeText }: Props) => (
  <FormPage contentStyle={styles.content}>
    <View style={styles.caption}>
      <Text style={styles.captionText}>{caption}</Text>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('help_center')}
        testID="advancedHelp"
        hitSlop={10}
        onPress={() => toHelpCenter('', helpArticle)}
      >
        <Image source={icon.helpGrayMin} style={styles.help} />
      </Pressable>
    </View>
    <FormTextArea
      testID="customHexData"
      accessibilityLabel={caption}
      autoComplete="off"
      autoFocus
      numberOfLines={3}
      placeholder={t('hexadecimal_data')}
      spellCheck={false}
      value={value}
      onChangeText={onChangeText}
      containerStyle={styles.box}
    />
  </FormPage>
);

/** The header with the button that calls the screen's `doSave`. */
export const getAdvancedDataHeader = ({ route }: Required<ScreenProps>) => ({
  title: t('advanced_mode'),
  // The id must equal the key that the screen passes to `useScreenHandlers`; renaming one without
  // the other cuts the button off from its handler.
  headerRight: () => renderHeaderButtons(route, { id: 'doSave', title: t('save'), tintColor: color.main }),
});

const styles = StyleSheet.create({
  content: { paddingHorizontal: 20, paddingVertical: 20 },
  caption: { flexDirection: 'row', alignItems: 'center', marginBottom: 10, paddingLeft: 10 },
  captionText: { color: color.label, fontSize: 13, fontWeight: '500' },
  help: { width: 14, height: 14, marginLeft: 4 },
  box: {
    paddingHorizontal: 20,
    paddingVertical: 15,
    borderColor: color.t7,
    borderRadius: 8,
    backgroundColor: color.white,
  },
});
