import { color, StyleSheet } from '@/ui/style';

/** What all staking pages have in common. */
export const pageStyles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.ground },
  content: { paddingTop: 8, paddingHorizontal: 17, paddingBottom: 30 },
  text: { color: color.t13, fontSize: 13, lineHeight: 19 },
  block: { marginTop: 15, borderRadius: 12, overflow: 'hidden', backgroundColor: color.white },
});

/** Of rows with a picture. */
export const rowStyle = StyleSheet.create({ contentStyle: { marginLeft: 12 } });
