import { useEffect, useRef, useState } from 'react';

interface State<Answer> {
  /** Nothing until it is there. */
  answer?: Answer;
  hasFailed?: boolean;
}

/** What a page asks for when it opens, and again for another subject or when the user retries. */
export function useAnswer<Answer>(load: () => Promise<Answer>, subject: string | number = '') {
  const [state, setState] = useState<State<Answer>>({});
  const [tries, setTries] = useState(0);
  const latestLoad = useRef(load);
  latestLoad.current = load;
  // biome-ignore lint/correctness/useExhaustiveDependencies: subject and tries stand for the request
  useEffect(() => {
    let isOpen = true;
    const show = (next: State<Answer>) => isOpen && setState(next);
    setState({});
    latestLoad.current().then(
      (answer) => show({ answer }),
      () => show({ hasFailed: true }),
    );
    return () => {
      isOpen = false;
    };
  }, [subject, tries]);
  return { ...state, retry: () => setTries(tries + 1) };
}
