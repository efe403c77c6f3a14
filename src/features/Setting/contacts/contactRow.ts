import { color, StyleSheet, size } from '@/ui/style';

/** How the lists of the address book look. */
export const contactRow = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  row: {
    minHeight: 64,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 20,
    paddingVertical: 12,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
  },
  logo: { width: 36, height: 36 },
  texts: { flex: 1, minWidth: 0, marginLeft: 14 },
  name: { color: color.t2, fontSize: 16, lineHeight: 22, fontWeight: '500' },
  line: { color: color.t4, fontSize: 12, lineHeight: 17 },
});
