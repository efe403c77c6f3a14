import type { ReactNode } from 'react';
import { ScrollView, type StyleProp, View, type ViewStyle } from 'react-native';
import { Image } from '@/ui/icon/Image';
import { TouchPause, useHasBeenSeen } from '@/ui/modal/TouchPause';
import { PopupHeader, type PopupHeaderDescription } from '@/ui/popup/PopupHeader';
import { color, icon, StyleSheet, size } from '@/ui/style';

interface StepLayoutProps {
  header: ReactNode;
  /** Stays at the bottom of the sheet while the content scrolls. */
  footer?: ReactNode;
  contentStyle?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** The left control of a step: the first one closes the sheet, the others go back. */
export const getLeaveControl = (index: number | undefined, action: () => void) => ({
  content: <Image source={index === 0 ? icon.close : icon.back} style={size.icon} />,
  action,
});

/** The common form of the steps: a header, content that scrolls when it must, and what confirms it. */
export const StepLayout = ({ header, footer, contentStyle, children }: StepLayoutProps) => (
  <View style={styles.step}>
    {header}
    <View style={styles.step}>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        style={styles.body}
        contentContainerStyle={[styles.content, contentStyle]}
      >
        {children}
      </ScrollView>
      {footer ? <View style={styles.footer}>{footer}</View> : null}
      <TouchPause />
    </View>
  </View>
);

/** Its left control works at once, whatever has opened the sheet. */
export function StepHeader(header: PopupHeaderDescription) {
  const hasBeenSeen = useHasBeenSeen();
  const right = header.right && !hasBeenSeen ? { ...header.right, action: undefined } : header.right;
  return <PopupHeader header={{ ...header, right }} titleStyle={styles.title} />;
}

interface Props extends Omit<StepLayoutProps, 'header'> {
  header: PopupHeaderDescription;
}

export const StepFrame = ({ header, ...layout }: Props) => (
  <StepLayout header={<StepHeader {...header} />} {...layout} />
);

const styles = StyleSheet.create({
  step: { flexGrow: 1, flexShrink: 1 },
  title: { color: color.t2, fontSize: 17, fontWeight: '500' },
  body: { flexGrow: 1, flexShrink: 1 },
  content: { flexGrow: 1, paddingHorizontal: 20, paddingTop: 16, paddingBottom: 8 },
  footer: { paddingHorizontal: 20, paddingTop: 8, paddingBottom: 16 },
});
