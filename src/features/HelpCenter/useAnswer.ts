import { useEffect, useRef, useState } from 'react';
import { doNothing } from '@/base/errorReporter';

/** What a page asks for when it opens, and again for another subject; nothing until then and after a failure. */
export function useAnswer<Answer>(
  load: () => Promise<Answer>,
  subject: string | number = '',
): Answer | undefined {
  const [answer, setAnswer] = useState<Answer>();
  const latestLoad = useRef(load);
  latestLoad.current = load;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the subject stands for the request
  useEffect(() => {
    let isOpen = true;
    setAnswer(undefined);
    latestLoad.current().then((found) => isOpen && setAnswer(found), doNothing);
    return () => {
      isOpen = false;
    };
  }, [subject]);
  return answer;
}
