import { SafetyMode } from '@/features/SignFlow/safetyMode';
import { StepHeader } from '@/features/SignFlow/steps/StepFrame';
import { t } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import type { PopupHeaderSlot } from '@/ui/popup/PopupHeader';
import { icon, size } from '@/ui/style';

type Action = () => void;

const makeIcon = (source: keyof typeof icon) => <Image source={icon[source]} style={size.icon} />;

/** Leads from a biometric confirmation to the password, else to the biometric settings. */
const makeRight = (isBiometric: boolean, action: Action): PopupHeaderSlot =>
  isBiometric
    ? { content: t('password'), action, isConfirming: true }
    : { content: makeIcon('fingerPrintGray'), action, accessibilityLabel: t('biometry_auth_setting') };

interface SignHeaderProps {
  safetyMode: SafetyMode;
  title: string;
  leftIcon?: 'close' | 'back';
  leftAction: Action;
  rightAction?: Action;
}

export const SignHeader = ({
  safetyMode,
  title,
  leftIcon = 'close',
  leftAction,
  rightAction,
}: SignHeaderProps) => (
  <StepHeader
    title={title}
    left={{ content: makeIcon(leftIcon), action: leftAction }}
    right={rightAction && makeRight(safetyMode === SafetyMode.derivedKey, rightAction)}
  />
);

interface HeaderProps {
  enableDK?: boolean;
  onClose: Action;
  handleRightAction?: Action;
}

export const Header = ({ enableDK = false, onClose, handleRightAction }: HeaderProps) => (
  <SignHeader
    safetyMode={enableDK ? SafetyMode.derivedKey : SafetyMode.password}
    title={t('tx_preview')}
    leftAction={onClose}
    rightAction={handleRightAction}
  />
);
