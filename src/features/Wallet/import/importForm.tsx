import { useEffect, useRef } from 'react';
import type { ChainType } from '@/base/chainTypes';
import { PrimaryActionButton } from '@/features/Common/PrimaryActionButton';
import type { NewPassword } from '@/features/Common/passwordRules';
import { t } from '@/i18n/translate';

/** What the import screen gives to its forms. */
export interface ImportFormProps {
  chainType: ChainType;
  /** Of the chain's default network. */
  chainId: number | string;
  /** What was scanned or handed over for the main field. */
  importContent: string;
}

/** Hands over what is scanned while the form is open; a text that comes again changes nothing. */
export function useScannedContent(content: string, take: (text: string) => void): void {
  const taken = useRef(content);
  useEffect(() => {
    if (content === taken.current) return;
    taken.current = content;
    take(content);
  });
}

interface ButtonProps {
  testID: string;
  /** The main field's text. */
  content: string;
  password: NewPassword;
  submission: { isDisabled: boolean };
  onPress: () => void;
}

export const ConfirmButton = ({ testID, content, password, submission, onPress }: ButtonProps) => (
  <PrimaryActionButton
    testID={testID}
    title={t('confirm')}
    disabled={!content || !password.password || !password.passwordConfirm || submission.isDisabled}
    onPress={onPress}
  />
);
