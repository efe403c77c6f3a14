import { Text } from 'react-native';
import { useSelector } from 'react-redux';
import { closeQuiz, goQuizPage } from '@/features/Identity/quiz';
import { t } from '@/i18n/translate';
import { selectLocale } from '@/store/deviceSelectors';
import { color, icon, StyleSheet } from '@/ui/style';
import { ImageBanner } from './ImageBanner';

function getPicture(locale: string) {
  if (/zh-CN/i.test(locale)) return icon.quizEntryZhCn;
  return /zh/i.test(locale) ? icon.quizEntryZhTw : icon.quizEntryEn;
}

/** Invites the user to the quiz about safety. */
export function QuizEntryBanner() {
  const locale = useSelector(selectLocale);
  const title = t('assets_quiz_title');
  return (
    <ImageBanner
      source={getPicture(locale)}
      label={title}
      bannerStyle={styles.banner}
      onPress={goQuizPage}
      onClose={closeQuiz}
    >
      <Text numberOfLines={2} style={styles.title}>
        {title}
      </Text>
    </ImageBanner>
  );
}

const styles = StyleSheet.create({
  // The picture's own.
  banner: { aspectRatio: 345 / 80 },
  // Beside the picture's shield.
  title: {
    marginLeft: 72,
    marginRight: 40,
    color: color.white,
    fontSize: 15,
    lineHeight: 21,
    fontWeight: '500',
  },
});
