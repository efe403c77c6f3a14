import { StyleSheet } from '@/ui/style';

/** The first one is what new wallets get. */
export const BITCOIN_ADDRESS_TYPES = ['SegWit', 'Legacy'] as const;

/** The look of the advanced settings in an import form. */
export const advancedStyles = StyleSheet.create({ wrapperStyle: { borderRadius: 8, overflow: 'hidden' } });
