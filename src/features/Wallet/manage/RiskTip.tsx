/*
 * Puts two answers before a copy: the left button goes on with it, while the right button and the
 * dialog's own decline both count as a refusal. Whether the dialog is visible is up to the caller,
 * and so is the copying.
 */
import { t } from '@/i18n/translate';
import { BottomDialog } from '@/ui/dialog/BottomDialog';
import { color, icon } from '@/ui/style';

interface Props {
  isViewRiskTip: boolean;
  headTitle: string;
  description: string;
  onStillCopyClick?: () => void;
  onForgetItCopy?: () => void;
}

/**
 * Stands in for a handler that was left out.
 */
const doNothing = () => {};

/** Stands before the copy of a secret. */
export const RiskTip = ({
  isViewRiskTip,
  headTitle,
  description,
  onStillCopyClick = doNothing,
  onForgetItCopy = doNothing,
}: Props) => (
  <BottomDialog
    visible={isViewRiskTip}
    position="bottom"
    onDecline={onForgetItCopy}
    headTitle={headTitle}
    icon={icon.warn}
    title={t('risk_tip')}
    titleStyle={{ color: color.red }}
    description={description}
    leftButton={{ testID: 'stillCopy', title: t('still_copy'), onPress: onStillCopyClick }}
    rightButton={{ testID: 'forgetCopy', title: t('forget_it_copy'), onPress: onForgetItCopy }}
  />
);
