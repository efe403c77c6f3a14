import type { RiskInfo } from '@/store/models/types';
import { checkTokenRiskFromRiskInfo } from '@/store/tokens/risk';
import type { ImageSource } from '@/ui/icon/Image';
import { findIcon, icon } from '@/ui/icon/icon';

const ICON = 'icon.';

/** The picture that a text stands for: an icon of the app ("icon.ethLogo") or a web address. */
function fromText(text: string, fallback: ImageSource): ImageSource {
  if (text.startsWith(ICON)) return findIcon(text.slice(ICON.length));
  return text.startsWith('http') ? { uri: text } : fallback;
}

/** Servers may name anything. */
const isPicture = (logo: unknown): logo is ImageSource => typeof logo === 'object' && logo !== null;

export function formatLogo(logo: unknown): ImageSource {
  if (typeof logo === 'string') return fromText(logo, icon.defaultTokenIcon);
  return isPicture(logo) ? logo : icon.defaultTokenIcon;
}

/** Risky tokens get no picture of their own: it may imitate another token's. */
export function formatTokenLogo(token: {
  logo?: unknown;
  logoUrl?: string;
  riskInfo?: RiskInfo | null;
}): ImageSource {
  const logo = token.logo || token.logoUrl;
  const placeholder = icon.tokenPlaceholder;
  if (checkTokenRiskFromRiskInfo(token.riskInfo)) return placeholder;
  if (typeof logo !== 'string') return isPicture(logo) ? logo : placeholder;
  return logo === 'icon.defaultTokenIcon' ? placeholder : (fromText(logo, placeholder) ?? placeholder);
}
