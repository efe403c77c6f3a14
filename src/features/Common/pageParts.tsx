import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { type HeaderButton, type HeaderRoute, renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { defaultScreenOptions } from '@/ui/navigation/options';
import { color, icon, StyleSheet } from '@/ui/style';

/** A header that is one with its page. */
export const getPlainHeader = (backgroundColor: string) => ({
  title: '',
  headerTitle: () => null,
  headerShadowVisible: false,
  headerStyle: [defaultScreenOptions.headerStyle, { backgroundColor, borderBottomWidth: 0, elevation: 0 }],
});

/** The information button of a header; it calls the screen's `goHelp`. */
export const renderHelpButton = (route: HeaderRoute, label: string) => {
  const button: HeaderButton = { id: 'goHelp', icon: icon.infoBlack, label };
  return { headerRight: () => renderHeaderButtons(route, button) };
};

export const PageTitle = ({ title, text }: { title: string; text?: string }) => (
  <View style={styles.head}>
    <Text accessibilityRole="header" style={styles.title}>
      {title}
    </Text>
    {text ? <Text style={styles.text}>{text}</Text> : null}
  </View>
);

export const DottedLine = ({ children }: { children: ReactNode }) => (
  <View style={styles.line}>
    <View style={styles.dot} />
    <Text style={styles.lineText}>{children}</Text>
  </View>
);

const styles = StyleSheet.create({
  head: { marginBottom: 24 },
  title: { color: color.t2, fontSize: 24, lineHeight: 32, fontWeight: '600' },
  text: { marginTop: 8, color: color.t4, fontSize: 14, lineHeight: 21 },
  line: { flexDirection: 'row', marginTop: 8 },
  dot: { width: 5, height: 5, marginTop: 8, marginRight: 10, borderRadius: 2.5, backgroundColor: color.main },
  lineText: { flex: 1, color: color.t4, fontSize: 14, lineHeight: 21 },
});
