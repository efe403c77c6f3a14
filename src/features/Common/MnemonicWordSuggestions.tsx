import { useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { color, StyleSheet, size } from '@/ui/style';
import { useCanType } from './keyboard';
import { suggestWords } from './mnemonicWords';
import type { MnemonicEntry } from './useMnemonicEntry';

interface Props {
  entry: Pick<MnemonicEntry, 'isFocused' | 'getEditingWord' | 'pick'>;
}

/** The row above the keyboard with the words that the typed letters may become. */
export function MnemonicWordSuggestions({ entry }: Props) {
  const canType = useCanType();
  const [pickedLast, setPickedLast] = useState('');
  if (!entry.isFocused || !canType) return null;

  const { word } = entry.getEditingWord();
  const words = word === pickedLast ? [] : suggestWords(word);
  return (
    <View style={styles.row}>
      <ScrollView
        horizontal
        keyboardShouldPersistTaps="always"
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={styles.words}
      >
        {words.map((suggestion) => (
          <Pressable
            key={suggestion}
            accessibilityRole="button"
            testID={`suggestion-${suggestion}`}
            // In a browser a press would take the focus from the field.
            {...KEEP_FOCUS}
            onPress={() => {
              setPickedLast(suggestion);
              entry.pick(suggestion);
            }}
            style={({ pressed }) => [styles.word, pressed && styles.pressed]}
          >
            <Text style={styles.text}>{suggestion}</Text>
          </Pressable>
        ))}
      </ScrollView>
    </View>
  );
}

const KEEP_FOCUS = { onMouseDown: (event: { preventDefault: () => void }) => event.preventDefault() };

const styles = StyleSheet.create({
  row: { height: 46, borderTopWidth: size.pixel, borderTopColor: color.t8, backgroundColor: color.t10 },
  words: { alignItems: 'center', gap: 8, paddingHorizontal: 15 },
  word: {
    height: 32,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderRadius: 16,
    backgroundColor: color.shallowBlue,
  },
  pressed: { opacity: 0.6 },
  text: { color: color.main, fontSize: 15, fontWeight: '500' },
});
