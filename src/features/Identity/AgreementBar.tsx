/*
 * Draws the foot of the create and recover forms: a checkbox, a link that opens the terms, and the
 * submit button. It keeps no state of its own, so the form owns isAgreed and hears of changes
 * through onChangeAgreed.
 */
import { Pressable, Text, View } from 'react-native';
import { BottomBar } from '@/features/Common/FormPage';
import { PrimaryActionButton } from '@/features/Common/PrimaryActionButton';
import { t } from '@/i18n/translate';
import { FormCheckbox } from '@/ui';
import { withModalName } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, StyleSheet } from '@/ui/style';

interface Props {
  /**
   * Goes to TermsModal as a param; nothing in the bar itself depends on it.
   */
  type: 'create' | 'recover';
  title: string;
  isAgreed: boolean;
  onChangeAgreed: (isAgreed: boolean) => void;
  onPress: () => void;
  /**
   * The bar does not tie this to isAgreed, so the form has to count a missing agreement in.
   */
  disabled: boolean;
}

/** The end of the forms that make an identity: the terms and the button. */
export const AgreementBar = ({ type, title, isAgreed, onChangeAgreed, onPress, disabled }: Props) => (
  <BottomBar style={styles.bar}>
    <View style={styles.terms}>
      <FormCheckbox
        testID="agree"
        checked={isAgreed}
        onChange={({ target }) => onChangeAgreed(target.checked)}
      >
        <Text style={styles.text}>{`${t('read_and_agree')}\u00a0`}</Text>
      </FormCheckbox>
      <Pressable
        accessibilityRole="link"
        hitSlop={TOUCH_MARGIN}
        onPress={() => NavigationService.navigate(withModalName('TermsModal', { type }))}
      >
        <Text style={[styles.text, styles.link]}>{t('velmora_terms_of_service')}</Text>
      </Pressable>
    </View>
    <PrimaryActionButton testID="submit" title={title} disabled={disabled} onPress={onPress} />
  </BottomBar>
);

const TOUCH_MARGIN = 8;

/**
 * The link takes the text style first and then sets marginLeft back to 0, as the no-break space
 * after the checkbox text already separates the two.
 */
const styles = StyleSheet.create({
  bar: { paddingTop: 12 },
  terms: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'center',
    marginHorizontal: 20,
    marginBottom: 12,
  },
  text: { marginLeft: 6, flexShrink: 1, color: color.t4, fontSize: 13, lineHeight: 19 },
  link: { marginLeft: 0, color: color.main },
});
