/*
 * Holds what frames a staking page: the header with its title, progress bar and help link, and the
 * footer with the button that leads on. The header puts the smaller parts together and leaves out
 * those it gets no data for. A help link wraps whatever it is given, adds an icon and opens an
 * article, unless the caller brings its own action.
 */
import type { ReactNode } from 'react';
import { Pressable, Text, View } from 'react-native';
import { toHelpCenter } from '@/services/support/pages';
import { Button } from '@/ui/buttons/Button';
import { Image } from '@/ui/icon/Image';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { color, icon, StyleSheet } from '@/ui/style';

export const Title = ({ children }: { children: ReactNode }) => (
  <Text accessibilityRole="header" style={styles.title}>
    {children}
  </Text>
);

export const SubTitle = ({ children }: { children: ReactNode }) => (
  <Text style={styles.subTitle}>{children}</Text>
);

export const WithHelpIcon = ({ children }: { children: ReactNode }) => (
  <View style={styles.row}>
    {children}
    <Image source={icon.helpGrayMin} style={styles.help} />
  </View>
);

export interface HelpData {
  title?: string;
  /** The article's id. */
  addr: string;
}

interface HelpfulProps {
  children: ReactNode;
  helpData: HelpData;
  /**
   * Replaces opening the article. Passing undefined still opens it, since a default parameter
   * steps in for undefined, so Header can hand on its optional handler unchecked.
   */
  onPress?: () => void;
}

export const Helpful = ({
  children,
  helpData: { title, addr },
  onPress = () => toHelpCenter(title, addr),
}: HelpfulProps) => (
  <Pressable accessibilityRole="button" hitSlop={8} onPress={onPress} style={styles.shrink}>
    <WithHelpIcon>{children}</WithHelpIcon>
  </Pressable>
);

/**
 * Shared by the track's length, the bar's offset and the bar's own width; they must stay equal for
 * the bar to fill exactly one stage.
 */
const STAGE_WIDTH = 12;

interface ProgressProps {
  /** From 1. */
  stage: number;
  total: number;
  color: string;
}

/**
 * The track is as long as all stages together, and the bar covers the present one, not those
 * already done. For stage 2 of 4 the track is 12 * 4 = 48 long and the bar starts at 12 * (2 - 1)
 * = 12, both times StyleSheet.ratio. At stage 4 it starts at 36 and ends with the track.
 */
export function Progress({ stage, total, color: barColor }: ProgressProps) {
  // Such a stage would put the bar outside the track. The error is thrown while rendering, so the
  // caller must keep the stage within 1 and total; 0 of 3 and 4 of 3 both fail.
  if (stage < 1 || stage > total) {
    throw new Error('Stage cannot be greater than total or less than 1.');
  }
  return (
    <View
      accessibilityRole="progressbar"
      aria-valuemin={1}
      aria-valuenow={stage}
      aria-valuemax={total}
      style={[styles.track, { width: STAGE_WIDTH * total * StyleSheet.ratio }]}
    >
      <View
        style={[
          styles.bar,
          { left: STAGE_WIDTH * (stage - 1) * StyleSheet.ratio, backgroundColor: barColor },
        ]}
      />
    </View>
  );
}

interface HeaderProps {
  title: string;
  subTitle?: string;
  /**
   * Has an effect only together with a subTitle, as the help link wraps that text.
   */
  subTitleHelpData?: HelpData;
  onSubTitleHelpDataPress?: () => void;
  progress?: ProgressProps;
  /**
   * Stands at the right end of the subtitle's row, and is drawn even without a subtitle.
   */
  endWith?: ReactNode;
}

/** What a staking page is about, and how far the user has come. */
export function Header({
  title,
  subTitle,
  subTitleHelpData,
  onSubTitleHelpDataPress,
  progress,
  endWith,
}: HeaderProps) {
  // Null for a missing or an empty subtitle, which also keeps the help link from being drawn
  // around nothing.
  const text = subTitle ? <SubTitle>{subTitle}</SubTitle> : null;
  return (
    <View style={styles.header}>
      <Title>{title}</Title>
      {progress && <Progress {...progress} />}
      <View style={styles.spread}>
        {text && subTitleHelpData ? (
          <Helpful helpData={subTitleHelpData} onPress={onSubTitleHelpDataPress}>
            {text}
          </Helpful>
        ) : (
          text
        )}
        {endWith}
      </View>
    </View>
  );
}

export function Footer({ children }: { children: ReactNode }) {
  // The inset is added to the 8, so the content keeps that distance even where the inset is 0.
  const paddingBottom = useBottomInset() + 8;
  return <View style={[styles.footer, { paddingBottom }]}>{children}</View>;
}

interface NextStepProps {
  /**
   * A plain string, because it becomes the title of the button and not its child.
   */
  children: string;
  onPress: () => void;
  background?: string;
  disabled?: boolean;
}

/** The button that leads on, below the page. */
export const NextStep = ({
  children,
  onPress,
  background = color.stakingETH2,
  disabled = false,
}: NextStepProps) => (
  <Footer>
    <Button
      size="large"
      testID="nextStep"
      title={children}
      color={background}
      disabled={disabled}
      onPress={onPress}
    />
  </Footer>
);

const styles = StyleSheet.create({
  title: { color: color.t2, fontSize: 25, lineHeight: 34, fontWeight: '700' },
  subTitle: { flexShrink: 1, color: color.t13, fontSize: 13, lineHeight: 19 },
  row: { flexDirection: 'row', alignItems: 'center' },
  shrink: { flexShrink: 1 },
  help: { width: 14, height: 14, marginLeft: 4 },
  track: { height: 5, marginTop: 10, borderRadius: 3, backgroundColor: color.line },
  bar: { position: 'absolute', width: STAGE_WIDTH, height: 5, borderRadius: 3 },
  header: { paddingHorizontal: 2, paddingBottom: 16 },
  spread: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', marginTop: 8 },
  footer: { paddingTop: 8, paddingHorizontal: 10, backgroundColor: color.white },
});
