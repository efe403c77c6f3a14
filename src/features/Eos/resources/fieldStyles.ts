import { color, StyleSheet, size } from '@/ui/style';

/** Of the fields of the resource forms. */
export const fieldStyles = StyleSheet.create({
  field: { paddingVertical: 12, borderBottomWidth: size.pixel, borderBottomColor: color.t8 },
  header: { flexDirection: 'row', alignItems: 'flex-start', justifyContent: 'space-between', gap: 12 },
  label: { flexShrink: 0, color: color.label, fontSize: 13, lineHeight: 19, fontWeight: '500' },
  aside: { flexShrink: 1, color: color.t4, fontSize: 12, lineHeight: 19, textAlign: 'right' },
  input: {
    minHeight: 32,
    marginTop: 6,
    padding: 0,
    color: color.t2,
    fontSize: 16,
  },
  note: { color: color.t4, fontSize: 12, lineHeight: 18 },
});
