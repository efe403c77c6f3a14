import { useEffect, useRef, useState } from 'react';
import { messageOf } from '@/base/text';
import { isValidNewAccountName } from '@/chains/eos/accounts';
import { tt } from '@/i18n/translate';

const PAUSE = 300;

/** Why no account can get the name; empty for one that is free. */
export async function findNameProblem(name: string): Promise<string> {
  try {
    await isValidNewAccountName(name);
    return '';
  } catch (error) {
    return tt(messageOf(error));
  }
}

/** A field for the name of a new account, which is checked while the user types. */
export function useAccountName() {
  const text = useRef('');
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const [isValidating, setIsValidating] = useState(false);
  const [errorMsg, setErrorMsg] = useState('');
  useEffect(() => () => clearTimeout(timer.current), []);

  const handleChangeAccountName = (name: string) => {
    text.current = name;
    clearTimeout(timer.current);
    setIsValidating(name !== '');
    if (!name) return setErrorMsg('');
    timer.current = setTimeout(async () => {
      const problem = await findNameProblem(name);
      if (text.current !== name) return;
      setErrorMsg(problem);
      setIsValidating(false);
    }, PAUSE);
  };

  return {
    /** As it stands in the field. */
    getAccountName: () => text.current,
    handleChangeAccountName,
    isValidating,
    errorMsg,
  };
}
