import { color, StyleSheet } from '@/ui/style';

/** The layout of a transfer form. */
export const transferFormStyles = StyleSheet.create({
  content: { paddingHorizontal: 20, paddingTop: 20, paddingBottom: 24 },
  section: { marginBottom: 24 },
  lastField: { borderRadius: 8 },
  link: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start', padding: 10 },
  linkText: { color: color.t13, fontSize: 13, lineHeight: 19 },
  linkArrow: { width: 16, height: 16, marginLeft: 2 },
  next: { paddingHorizontal: 20, paddingVertical: 12 },
});
