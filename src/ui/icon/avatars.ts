import type { IconSource } from '@/ui/icon/draw';
import { pictures } from '@/ui/icon/pictures';

/** The pictures that a wallet's `avatar` can name by its key. */
export const defaultAvatars: Readonly<Record<string, IconSource>> = {
  0: pictures.defaultAvatar0,
  1: pictures.defaultAvatar1,
  2: pictures.defaultAvatar2,
  3: pictures.defaultAvatar3,
  4: pictures.defaultAvatar4,
  5: pictures.defaultAvatar5,
  6: pictures.defaultAvatar6,
  7: pictures.defaultAvatar7,
  8: pictures.defaultAvatar8,
  9: pictures.defaultAvatar9,
  10: pictures.defaultAvatar10,
};

/** The avatar of a new wallet; several wallets may have the same one. */
export function pickRandomAvatar(): string {
  const keys = Object.keys(defaultAvatars);
  return keys[Math.floor(Math.random() * keys.length)] ?? '0';
}
