import { color } from '@/ui/theme/color';

/** The header of every staking screen passes into the page below it. */
export const commonHeaderStyle = {
  backgroundColor: color.ground,
  borderBottomWidth: 0,
  shadowOpacity: 0,
  elevation: 0,
};
