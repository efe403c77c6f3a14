import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { Image } from '@/ui';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { BottomSheetModal } from './BottomSheetModal';

interface Choice {
  name: string;
  description?: string;
  isChosen: boolean;
}

interface Props {
  label: string;
  /** The choice as the row tells it. */
  value?: string;
  choices: readonly Choice[];
  onChoose: (index: number) => void;
  testID?: string;
}

/** A row that opens a sheet with its choices. */
export function ChoiceRow({ label, value, choices, onChoose, testID }: Props) {
  const [isOpen, setIsOpen] = useState(false);
  const choose = (index: number) => {
    setIsOpen(false);
    onChoose(index);
  };

  const list = (
    <View role="radiogroup" aria-label={label} style={styles.list}>
      {choices.map(({ name, description, isChosen }, index) => (
        <Pressable
          key={name}
          role="radio"
          aria-checked={isChosen}
          onPress={() => choose(index)}
          style={({ pressed }) => [styles.choice, index > 0 && styles.divided, pressed && styles.pressed]}
        >
          <View style={styles.texts}>
            <Text style={styles.name}>{name}</Text>
            {description ? <Text style={styles.description}>{description}</Text> : null}
          </View>
          {isChosen ? <Image source={icon.checkBlue} style={styles.mark} /> : null}
        </Pressable>
      ))}
    </View>
  );

  return (
    <>
      <Pressable
        accessibilityRole="button"
        testID={testID}
        onPress={() => setIsOpen(true)}
        style={({ pressed }) => [styles.row, pressed && styles.pressed]}
      >
        <Text style={styles.label}>{label}</Text>
        <Text numberOfLines={1} style={styles.value}>
          {value}
        </Text>
        <Image source={icon.arrowRightGray} style={styles.arrow} />
      </Pressable>
      <BottomSheetModal visible={isOpen} title={label} Content={list} onClosed={() => setIsOpen(false)} />
    </>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 54,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 20,
    backgroundColor: color.white,
  },
  pressed: { backgroundColor: color.t9 },
  label: { color: color.t2, fontSize: 15 },
  value: { flex: 1, marginLeft: 16, color: color.t4, fontSize: 14, textAlign: 'right' },
  arrow: { width: 16, height: 16, marginLeft: 6 },
  list: { marginHorizontal: 15, borderRadius: 8, overflow: 'hidden', backgroundColor: color.white },
  choice: { minHeight: 58, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 20 },
  divided: { borderTopWidth: size.pixel, borderTopColor: color.t8 },
  texts: { flex: 1, paddingVertical: 10 },
  name: { color: color.t2, fontSize: 15, lineHeight: 21 },
  description: { marginTop: 2, color: color.t4, fontSize: 13, lineHeight: 18 },
  mark: { width: 20, height: 20 },
});
