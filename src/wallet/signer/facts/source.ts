import type { Asset } from './facts';

/**
 * Answers what the signed bytes don't say, such as a token's name. Undefined while the answer is on its way, and
 * for good where there is none.
 */
export type Ask = <Answer>(question: string, load: () => Promise<Answer>) => Answer | undefined;

export interface FactSource {
  ask: Ask;
  told?: Told;
}

/** How a scanned code names what it moves. It counts on a phone that can't ask, for what that doesn't know. */
export interface Told {
  token?: Partial<Asset>;
  /** The coin of the network. */
  coin?: string;
}

/** The questions of one request, each asked once. */
export type Answers = Map<string, unknown>;

/** Reads until no question is open. At once where nothing has to be asked, or all of it is known already. */
export function readWith<Result>(
  read: (source: FactSource) => Result,
  answers: Answers,
): Result | Promise<Result> {
  const open = new Map<string, Promise<unknown>>();
  const ask: Ask = <Answer>(question: string, load: () => Promise<Answer>) => {
    if (answers.has(question)) return answers.get(question) as Answer | undefined;
    const keep = (answer?: Answer) => answers.set(question, answer);
    if (!open.has(question))
      open.set(
        question,
        load().then(keep, () => keep()),
      );
    return undefined;
  };
  const result = read({ ask });
  return open.size > 0 ? Promise.all(open.values()).then(() => readWith(read, answers)) : result;
}

/** For a phone that signs offline. */
export const askNobody: Ask = () => undefined;
