import type { AssetTokenRecord } from '@/store/models/types';

type Draw = (token: AssetTokenRecord) => unknown;

let draw: Draw = () => undefined;

/** The UI kit says what stands for a token without a logo of its own. */
export function setTokenPicture(next: Draw): void {
  draw = next;
}

export const getTokenPicture: Draw = (token) => draw(token);
