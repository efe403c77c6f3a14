/*
 * Keeps the state of a form that is being sent: the busy flag, the loading notice, and the alert
 * when it fails. One object per component holds the flag and the function that hides the notice.
 * Success and failure both pass through formLoading, which resets the two together, before
 * anything else happens. A check of the values that fails ends in the same alert.
 */
import { useRef, useState } from 'react';
import { type TextKey, t } from '@/i18n/translate';
import { Form, Overlay } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import type { FormRules } from '@/ui/form/validate';
import { type Page, usePage } from '@/ui/navigation/usePage';

/** A form's busy flag; it holds the new value at once, so that it also stops a second press. */
export interface LoadingForm {
  readonly isLoading: boolean;
  setLoading: (isLoading: boolean) => void;
  readonly page: Page;
  hideNotice: () => unknown;
}

export function useLoadingForm(): LoadingForm {
  // The state's value isn't read; setting it just makes the component render, as the flag itself
  // lives in the form object.
  const [, setShown] = useState(false);
  const page = usePage();
  const form = useRef<LoadingForm>(undefined);
  // Made once, so the same object serves all renders and keeps the page of the first.
  form.current ??= makeForm(page, setShown);
  return form.current;
}

function makeForm(page: Page, onChange: (isLoading: boolean) => void): LoadingForm {
  let isLoading = false;
  return {
    // A getter, so that code holding the form reads the present value; taking the field out of the
    // object would freeze it.
    get isLoading() {
      return isLoading;
    },
    setLoading(value) {
      isLoading = value;
      onChange(value);
    },
    page,
    // Lets formLoading end a form that never showed a notice, as when checkForm fails before
    // anything is sent.
    hideNotice: () => {},
  };
}

export function formLoading(form: LoadingForm, isLoading: boolean, text = 'Loading'): void {
  form.setLoading(isLoading);
  if (isLoading) form.hideNotice = form.page.showLoading(text);
  else void form.hideNotice();
}

export function formSuccess(form: LoadingForm, callback?: () => void): void {
  formLoading(form, false);
  callback?.();
}

const VEIL = 'rgba(255, 255, 255, 0.8)';

/** Tells why a form could not be sent. */
export function formFail(form: LoadingForm, message: string, onClose?: () => void): void {
  formLoading(form, false);
  Overlay.show({ containerStyle: { backgroundColor: VEIL } });
  // Shared by the button and by dismissal, so that the veil goes either way.
  const close = () => {
    void Overlay.close();
    onClose?.();
  };
  showAlert(null, message, [{ text: t('understood'), onPress: close }], {
    cancelable: true,
    onDismiss: close,
  });
}

/** Shows the message of the first rule that the values break. */
export function checkForm<Values extends object>(
  form: LoadingForm,
  rules: FormRules<Values, TextKey>,
  values: Values,
): boolean {
  return Form.validate(rules, values, (_, { messages }) => {
    const [first] = Object.values<TextKey[] | undefined>(messages).flat();
    // One message only, since each call opens a veil and an alert.
    if (first) formFail(form, t(first));
  });
}
