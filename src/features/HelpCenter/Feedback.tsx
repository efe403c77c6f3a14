import { useState } from 'react';
import { Keyboard, Pressable, StatusBar, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { captureMessage } from '@/base/errorReporter';
import { messageOf } from '@/base/text';
import { isValidEmail } from '@/base/validators';
import { BottomBar, FormPage } from '@/features/Common/FormPage';
import { formFail, formLoading, formSuccess, useLoadingForm } from '@/features/Common/form';
import { PrimaryActionButton } from '@/features/Common/PrimaryActionButton';
import { t, tt } from '@/i18n/translate';
import { pickImage } from '@/platform/imagePicker';
import { createRequest, uploadFiles } from '@/services/support/tickets';
import { updateFeedbackEmail } from '@/store/deviceActions';
import { selectFeedbackEmail } from '@/store/deviceSelectors';
import { dispatch } from '@/store/storeAccessor';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { Image, NewFormInput } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { useClose } from '@/ui/navigation/useClose';
import { useScreenHandlers, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';
import { showSuccess } from '@/ui/toast/successToast';

const MOST_PICTURES = 5;

interface Picture {
  uri: string;
  /** In base64. */
  data: string;
  fileName: string;
}

interface PicturesProps {
  pictures: Picture[];
  onChange: (pictures: Picture[]) => void;
}

function Pictures({ pictures, onChange }: PicturesProps) {
  const add = async () => {
    try {
      const picked = await pickImage({ media: 'photo', allowsEditing: true });
      if (!picked) return;
      onChange([...pictures, { uri: picked.uri, data: picked.base64, fileName: picked.fileName }]);
    } catch (error) {
      showAlert(null, tt(messageOf(error)));
    }
  };
  return (
    <View style={styles.block}>
      <Text style={styles.label}>{`${t('feedback_attachments')} ${pictures.length}/${MOST_PICTURES}`}</Text>
      <View style={styles.pictures}>
        {pictures.map((picture, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the same picture may be there twice
          <View key={index} testID="attachment" style={styles.place}>
            <Image source={{ uri: picture.uri }} style={styles.picture} />
            <Pressable
              accessibilityRole="button"
              accessibilityLabel={t('delete')}
              testID="deleteAttachment"
              hitSlop={8}
              onPress={() => onChange(pictures.filter((other) => other !== picture))}
              style={styles.badge}
            >
              <Image source={icon.deleteImage} style={styles.badgeIcon} />
            </Pressable>
          </View>
        ))}
        {pictures.length < MOST_PICTURES && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t('select_picture')}
            testID="addAttachment"
            onPress={add}
            style={styles.place}
          >
            <Image source={icon.addImage} style={styles.picture} />
          </Pressable>
        )}
      </View>
    </View>
  );
}

interface Values {
  subject: string;
  comment: string;
  email: string;
  pictures: Picture[];
}

async function send({ subject, comment, email, pictures }: Values, term?: string): Promise<void> {
  const attachments = await uploadFiles(pictures);
  await createRequest({
    email,
    subject,
    comment,
    attachments,
    currentAddress: selectCurrentWallet()?.address ?? '',
    tags: term ? [term.replaceAll(' ', '_')] : [],
  });
}

function FeedbackScreen({ term }: { term?: string }) {
  const rememberedEmail = useSelector(selectFeedbackEmail);
  const [values, setValues] = useState<Values>({
    subject: '',
    comment: '',
    pictures: [],
    email: rememberedEmail,
  });
  const change = (fields: Partial<Values>) => setValues((current) => ({ ...current, ...fields }));
  const form = useLoadingForm();
  const close = useClose();
  useScreenHandlers({ onDidFocus: () => StatusBar.setHidden(false) });

  const submit = async () => {
    Keyboard.dismiss();
    if (form.isLoading) return;
    const { email } = values;
    if (!isValidEmail(email)) {
      showAlert(null, t('invalid_feedback_email'));
      return;
    }
    formLoading(form, true, t('submitting'));
    try {
      await send(values, term);
    } catch (error) {
      formFail(form, t('feedback_fail'));
      captureMessage(`submit_feedback_fail: ${messageOf(error)}`);
      return;
    }
    dispatch(updateFeedbackEmail(email));
    formSuccess(form);
    // A second press before the page leaves would send it again.
    form.setLoading(true);
    showSuccess(t('feedback_success'), close);
  };

  const { subject, comment, email, pictures } = values;
  const canSubmit = subject.trim() !== '' && comment.trim() !== '' && email !== '';
  return (
    <FormPage
      contentStyle={styles.content}
      footer={
        <BottomBar style={styles.bar}>
          <PrimaryActionButton
            testID="submitFeedback"
            title={t('submit')}
            disabled={!canSubmit || form.isLoading}
            onPress={submit}
          />
        </BottomBar>
      }
    >
      <NewFormInput
        testID="feedbackSubject"
        placeholder={t('feedback_subject')}
        value={subject}
        onChangeText={(text) => change({ subject: text })}
        wrapperStyle={styles.block}
      />
      <NewFormInput
        testID="feedbackComment"
        placeholder={t('feedback_comment')}
        multiline
        numberOfLines={6}
        value={comment}
        onChangeText={(text) => change({ comment: text })}
        wrapperStyle={styles.block}
        containerStyle={styles.area}
        inputStyle={styles.areaInput}
      />
      <Pictures pictures={pictures} onChange={(changed) => change({ pictures: changed })} />
      <NewFormInput
        testID="feedbackEmail"
        placeholder={t('feedback_email')}
        keyboardType="email-address"
        autoComplete="email"
        autoCorrect={false}
        value={email}
        onChangeText={(text) => change({ email: text })}
        wrapperStyle={styles.block}
      />
    </FormPage>
  );
}

FeedbackScreen.displayName = 'Feedback';
FeedbackScreen.navigationOptions = () => ({ title: t('feedback') });

/** Asks the help desk. */
export const Feedback = withScreenComponent(FeedbackScreen);

const styles = StyleSheet.create({
  content: { paddingHorizontal: 15, paddingVertical: 20 },
  bar: { paddingTop: 12 },
  block: { marginBottom: 16 },
  label: { marginBottom: 10, paddingLeft: 10, color: color.label, fontSize: 13, fontWeight: '500' },
  area: { height: 150, alignItems: 'flex-start', paddingVertical: 14 },
  areaInput: { height: 122, lineHeight: 20, textAlignVertical: 'top' },
  pictures: { flexDirection: 'row', flexWrap: 'wrap' },
  place: { marginRight: 10, marginBottom: 10 },
  picture: { width: 58, height: 58, borderRadius: 6 },
  badge: { position: 'absolute', top: -6, right: -6 },
  badgeIcon: { width: 18, height: 18 },
});
