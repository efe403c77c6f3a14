import type { ReactNode } from 'react';
import { ScrollView, type StyleProp, View, type ViewStyle } from 'react-native';
import { Image } from '@/ui/icon/Image';
import { TouchPause, useHasBeenSeen } from '@/ui/modal/TouchPause';
import { PopupHeader, type PopupHeaderDescription } from '@/ui/popup/PopupHeader';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { ReadFirstContext, useReadFirst, useReading } from './reading';

interface StepLayoutProps {
  header: ReactNode;
  /** Stays at the bottom of the sheet while the content scrolls. */
  footer?: ReactNode;
  contentStyle?: StyleProp<ViewStyle>;
  /** What the step has the user confirm: nothing does before the end of the content has been seen. */
  deeds?: string;
  /** Below the content. It only says again what that has told, so it needn't be seen. */
  appendix?: ReactNode;
  children?: ReactNode;
}

/** The left control of a step: the first one closes the sheet, the others go back. */
export const getLeaveControl = (index: number | undefined, action: () => void) => ({
  content: <Image source={index === 0 ? icon.close : icon.back} style={size.icon} />,
  action,
});

/** The common form of the steps: a header, content that scrolls when it must, and what confirms it. */
export function StepLayout({ header, footer, contentStyle, deeds, appendix, children }: StepLayoutProps) {
  const { scroll, content, readFirst } = useReading(deeds);
  return (
    <ReadFirstContext.Provider value={readFirst}>
      <View style={styles.step}>
        {header}
        <View style={styles.step}>
          <ScrollView
            {...scroll}
            keyboardShouldPersistTaps="handled"
            style={styles.body}
            contentContainerStyle={styles.filled}
          >
            <View ref={content} style={[styles.content, contentStyle]}>
              {children}
            </View>
            {appendix ? <View style={styles.appendix}>{appendix}</View> : null}
          </ScrollView>
          {footer ? <View style={styles.footer}>{footer}</View> : null}
          <TouchPause />
        </View>
      </View>
    </ReadFirstContext.Provider>
  );
}

/** Its left control works at once, whatever has opened the sheet. */
export function StepHeader(header: PopupHeaderDescription) {
  const hasBeenSeen = useHasBeenSeen();
  const readFirst = useReadFirst();
  const { action, isConfirming } = header.right ?? {};
  const act = action && isConfirming ? () => readFirst(action) : action;
  const right = header.right && { ...header.right, action: hasBeenSeen ? act : undefined };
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
  filled: { flexGrow: 1 },
  content: { flexGrow: 1, paddingHorizontal: 20, paddingTop: 16, paddingBottom: 8 },
  appendix: { paddingHorizontal: 20, paddingBottom: 8 },
  footer: { paddingHorizontal: 20, paddingTop: 8, paddingBottom: 16 },
});
