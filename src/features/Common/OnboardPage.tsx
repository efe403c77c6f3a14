import type { ReactNode } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { type TextKey, t } from '@/i18n/translate';
import { Button, Image } from '@/ui';
import { ButtonBar } from '@/ui/buttons/ButtonBar';
import { GestureHeader } from '@/ui/modal/Layout';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet, size } from '@/ui/style';

const close = () => NavigationService.pop();

export const BackButton = () => (
  <Pressable accessibilityRole="button" accessibilityLabel={t('close')} hitSlop={20} onPress={close}>
    <Image source={icon.close} style={size.icon} />
  </Pressable>
);

interface FrameProps {
  learnMore?: (() => void) | null;
  /** The sheet has a grab bar and is left by a button. */
  hasGestureHeader?: boolean;
  leaveTitle?: string;
  leave?: () => void;
  children: ReactNode;
}

/** A page with its buttons below. */
export function OnboardPageFrame({
  learnMore,
  hasGestureHeader,
  leaveTitle = t('continue'),
  leave = close,
  children,
}: FrameProps) {
  return (
    <View style={styles.frame}>
      <View style={styles.page}>{children}</View>
      <ButtonBar>
        {learnMore && (
          <Button
            size="large"
            title={t('learn_more')}
            onPress={learnMore}
            color={color.shallowBlue}
            textStyle={styles.blueText}
          />
        )}
        {hasGestureHeader && <Button size="large" title={leaveTitle} onPress={leave} color={color.main} />}
      </ButtonBar>
    </View>
  );
}

export interface Benefit {
  title: TextKey;
  desc: readonly TextKey[];
}

export const BenefitList = ({ benefits }: { benefits: readonly Benefit[] }) =>
  benefits.map((benefit) => (
    <View key={benefit.title}>
      <Text style={styles.benefit}>{t(benefit.title)}</Text>
      {benefit.desc.map((line) => (
        <View key={line} style={styles.line}>
          <View style={styles.dot} />
          <Text style={styles.lineText}>{t(line)}</Text>
        </View>
      ))}
    </View>
  ));

interface ContentProps {
  headerTitle: string;
  title: string;
  desc: string;
  benefits: readonly Benefit[];
  learnMore?: (() => void) | null;
  hasGestureHeader?: boolean;
}

/** Introduces a network. */
export const OnboardPageContent = ({
  headerTitle,
  title,
  desc,
  benefits,
  learnMore,
  hasGestureHeader = true,
}: ContentProps) => (
  <OnboardPageFrame learnMore={learnMore} hasGestureHeader={hasGestureHeader}>
    {hasGestureHeader && <GestureHeader gestureHeaderStyle={styles.white} />}
    <View style={styles.header}>
      {!hasGestureHeader && <BackButton />}
      <Text accessibilityRole="header" numberOfLines={1} style={styles.headerTitle}>
        {headerTitle}
      </Text>
      {!hasGestureHeader && <View style={size.icon} />}
    </View>
    <ScrollView showsVerticalScrollIndicator={false} contentContainerStyle={styles.body}>
      <Text style={styles.title}>{title}</Text>
      <Text style={styles.desc}>{desc}</Text>
      <BenefitList benefits={benefits} />
    </ScrollView>
  </OnboardPageFrame>
);

const styles = StyleSheet.create({
  frame: { flex: 1, backgroundColor: color.white },
  page: { flex: 1 },
  white: { backgroundColor: color.white },
  blueText: { color: color.blueText },
  header: { height: 44, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 15 },
  headerTitle: { flex: 1, fontSize: 17, fontWeight: '500', textAlign: 'center', color: color.t2 },
  body: { paddingHorizontal: 20, paddingTop: 10, paddingBottom: 30 },
  title: { fontSize: 21, lineHeight: 29, fontWeight: '600', color: color.t2 },
  desc: { marginTop: 10, fontSize: 15, lineHeight: 23, color: color.t4 },
  benefit: {
    marginTop: 26,
    marginBottom: 4,
    fontSize: 17,
    lineHeight: 24,
    fontWeight: '500',
    color: color.t2,
  },
  line: { flexDirection: 'row', marginTop: 8 },
  dot: { width: 5, height: 5, marginTop: 9, marginRight: 10, borderRadius: 5, backgroundColor: color.main },
  lineText: { flex: 1, fontSize: 15, lineHeight: 23, color: color.t4 },
});
