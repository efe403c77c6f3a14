/*
 * Shows the quiz banner with a picture that matches the stored locale, and passes presses and
 * closing to the start-up tasks.
 */
import { useSelector } from 'react-redux';
import { closeQuiz, goQuizPage } from '@/app/start/startupTasks';
import { selectLocale } from '@/app/store/deviceSelectors';
import { t } from '@/i18n/translate';
import { icon, StyleSheet } from '@/libs/eui/style';
import { ImageBanner } from './ImageBanner';

function getPicture(locale: string) {
  // Must come before the wider test, which matches zh-CN too. A locale such as zh-HK falls through
  // to the zhTw picture.
  if (/zh-CN/i.test(locale)) return icon.quizEntryZhCn;
  return /zh/i.test(locale) ? icon.quizEntryZhTw : icon.quizEntryEn;
}

/** Invites the user to the quiz about safety. */
export function QuizEntryBanner() {
  const locale = useSelector(selectLocale);
  return (
    <ImageBanner
      source={getPicture(locale)}
      label={t('assets_quiz_title')}
      bannerStyle={styles.banner}
      onPress={goQuizPage}
      onClose={closeQuiz}
    />
  );
}

const styles = StyleSheet.create({ banner: { height: 80 } });
