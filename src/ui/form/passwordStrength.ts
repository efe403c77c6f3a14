import { ZxcvbnFactory } from '@zxcvbn-ts/core';
import { adjacencyGraphs, dictionary } from '@zxcvbn-ts/language-common';

export interface PasswordStrength {
  /** From 0, guessed at once, to 4, out of reach. */
  score: number;
}

const LONGEST_READ = 64;

let estimator: ZxcvbnFactory | undefined;

export function getPasswordStrength(password: string): PasswordStrength {
  estimator ??= new ZxcvbnFactory({
    graphs: adjacencyGraphs,
    dictionary: { ...dictionary, own: ['velmora', 'wallet', 'bitcoin', 'ethereum', 'crypto'] },
  });
  const { score } = estimator.check(password.slice(0, LONGEST_READ));
  // It holds on to the last text that it was given.
  estimator.check('');
  return { score };
}
