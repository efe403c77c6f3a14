import { Pressable, type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { FormTextArea, type FormTextAreaProps, Image } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';

interface Props extends Omit<FormTextAreaProps, 'onPress'> {
  label: string;
  /** Explains what the field takes. */
  onPress?: () => void;
  wrapperStyle?: StyleProp<ViewStyle>;
}

const MIN_HEIGHT = StyleSheet.getScaledValue('minHeight', 60);

/** The main field of an import form, under its name. */
export function ImportTextArea({ label, onPress, autoGrow = true, wrapperStyle, ...field }: Props) {
  return (
    <View style={[styles.wrapper, wrapperStyle]}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={label}
        hitSlop={TOUCH_MARGIN}
        onPress={onPress}
        disabled={!onPress}
        style={styles.label}
      >
        <Text style={styles.labelText}>{label}</Text>
        {onPress ? <Image source={icon.helpGrayMin} style={styles.help} /> : null}
      </Pressable>
      <FormTextArea
        accessibilityLabel={label}
        autoComplete="off"
        spellCheck={false}
        containerStyle={styles.box}
        {...field}
        autoGrow={autoGrow}
        minHeight={MIN_HEIGHT}
      />
    </View>
  );
}

const TOUCH_MARGIN = { top: 10, bottom: 6 };

const styles = StyleSheet.create({
  wrapper: { marginBottom: 20 },
  label: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start', marginBottom: 10 },
  labelText: { paddingLeft: 10, color: color.label, fontSize: 13, fontWeight: '500' },
  help: { width: 14, height: 14, marginLeft: 4 },
  box: {
    paddingHorizontal: 20,
    paddingVertical: 15,
    borderColor: color.t7,
    borderRadius: 8,
    backgroundColor: color.white,
  },
});
