/*
 * Asks the user to accept a risk and answers the caller through one of two callbacks.
 * `showTokenRiskWarning` sends both as route parameters, and `useSheetExit` settles at unmount
 * whether a cancel is still owed. `perOpening` mounts the content anew for a second request, so
 * the caller before gets its cancel.
 */
import { ScrollView, Text, View } from 'react-native';
import { SheetClose } from '@/features/sheets/shared/SheetHeader';
import { perOpening, useSheetExit } from '@/features/sheets/shared/sheetExit';
import { t } from '@/i18n/translate';
import { Button, Image } from '@/ui';
import { Overlay } from '@/ui/modal/Backdrops';
import { useModalContext } from '@/ui/modal/context';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { withModal, withModalName } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet } from '@/ui/style';

export interface TokenRiskWarningParams {
  /**
   * Called while the sheet is still open, before it is told to close.
   */
  onOk: () => void;
  /** Called once when the user leaves in any other way. */
  onCancel: () => void;
}

interface Props {
  route: { params: TokenRiskWarningParams };
}

function Content({ route }: Props) {
  const { onOk, onCancel } = route.params;
  const { offset = 0 } = useModalContext();
  const bottomInset = useBottomInset();
  const exit = useSheetExit(onCancel);

  const confirm = () => {
    // A second press while the sheet is leaving stops here, so `onOk` isn't called twice.
    if (!exit.isOpen()) return;
    // Settled before `onOk` runs: should that call take the sheet away itself, the unmount finds
    // no step to run and `onCancel` stays silent.
    exit.settle();
    onOk();
    exit.leave();
  };

  // The close icon passes `onCancel` as the next step, so it runs once the sheet has gone.
  return (
    <View style={[styles.sheet, { paddingBottom: offset + Math.max(bottomInset, MARGIN) }]}>
      <View style={styles.header}>
        <SheetClose onPress={() => exit.leave(onCancel)} />
      </View>
      <ScrollView style={styles.card} contentContainerStyle={styles.content}>
        <Image source={icon.riskWarningModalIcon} />
        <Text accessibilityRole="header" style={styles.title}>
          {t('risk_token_warning_modal_title')}
        </Text>
        <Text style={styles.text}>{t('risk_token_warning_modal_content')}</Text>
      </ScrollView>
      <Button size="large" color={color.main} title={t('ok_text')} onPress={confirm} style={styles.button} />
    </View>
  );
}

/** Warns before risky tokens are shown. */
export const TokenRiskWarningModal = withModal(perOpening(Content), {
  height: 335,
  overlay: <Overlay.Secondary />,
  disableGesture: true,
});

export const showTokenRiskWarning = (params: TokenRiskWarningParams): void =>
  NavigationService.navigate(withModalName('TokenRiskWarningModal', params));

/**
 * The least room under the button. A bottom inset counts only where it is larger, and the modal's
 * `offset` is added to whichever wins.
 */
const MARGIN = StyleSheet.getScaledValue('height', 20);

const styles = StyleSheet.create({
  sheet: { flex: 1, backgroundColor: color.ground },
  header: { height: 45, justifyContent: 'center', alignItems: 'flex-start', paddingHorizontal: 15 },
  card: {
    width: 351,
    flex: 1,
    marginBottom: 14,
    alignSelf: 'center',
    borderRadius: 8,
    backgroundColor: color.white,
  },
  content: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: 12 },
  title: { marginTop: 14, fontSize: 17, lineHeight: 24, fontWeight: '500', color: color.t2 },
  text: { width: 305, marginTop: 8, fontSize: 14, lineHeight: 21, textAlign: 'center', color: color.t13 },
  button: { width: 351, alignSelf: 'center' },
});
