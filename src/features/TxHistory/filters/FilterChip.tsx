/*
 * Draws a small rounded button with a title and a down arrow. It keeps no state: the caller passes
 * the title, the press handler and isChosen, which turns border, text and arrow to the main colour
 * together.
 */
import { Pressable, Text } from 'react-native';
import { Image } from '@/ui';
import { color, icon, StyleSheet, size } from '@/ui/style';

interface Props {
  title: string;
  isChosen: boolean;
  testID?: string;
  onPress: () => void;
}

/** Opens a filter and tells whether it is in use. */
export const FilterChip = ({ title, isChosen, testID, onPress }: Props) => (
  <Pressable
    testID={testID}
    accessibilityRole="button"
    hitSlop={6}
    onPress={onPress}
    style={[styles.chip, isChosen && styles.chosen]}
  >
    <Text style={[styles.text, isChosen && styles.chosenText]}>{title}</Text>
    <Image source={icon.down} tintColor={isChosen ? color.main : color.t4} style={styles.arrow} />
  </Pressable>
);

/**
 * chosen and chosenText hold just a colour, so they must follow chip and text in the style arrays
 * to win.
 */
const styles = StyleSheet.create({
  chip: {
    height: 30,
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: 12,
    paddingRight: 8,
    borderWidth: size.pixel,
    borderRadius: 15,
    borderColor: color.border,
    backgroundColor: color.white,
  },
  chosen: { borderColor: color.main },
  text: { color: color.t2, fontSize: 13 },
  chosenText: { color: color.main },
  arrow: { width: 14, height: 14, marginLeft: 6 },
});
