/*
 * Lets the user edit the OP_RETURN text of a Bitcoin transfer on a screen of its own. The text
 * stays a local draft until the doSave handler checks it, hands it to onOpReturnChange and closes
 * the screen.
 */
import { useState } from 'react';
import type { ChainType } from '@/app/base/chainTypes';
import { showAlert } from '@/app/base/showAlert';
import { NavigationService } from '@/app/navigation/NavigationService';
import { useScreenHandlers, withScreenComponent } from '@/app/navigation/withScreenComponent';
import { useFirstPress } from '@/components/Common/useFirstPress';
import { rules } from '@/components/SignFlow/validation/rules';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { AdvancedDataPage, getAdvancedDataHeader } from './AdvancedDataPage';

interface Props {
  /** The form's text. */
  opReturn?: string;
  onOpReturnChange?: (opReturn: string) => void;
  chainType?: ChainType;
}

function TransferAdvanceSettingBitcoinScreen({
  opReturn = '',
  onOpReturnChange,
  chainType = 'BITCOIN',
}: Props) {
  // The prop only sets the starting text; leaving without saving drops the draft and the form
  // keeps its old text.
  const [currentText, setCurrentText] = useState(opReturn);

  // A second press within 300 ms of the last is ignored, so a double tap can't pop two screens.
  useScreenHandlers({
    doSave: useFirstPress(() => {
      // An empty text skips the rule, which lets the user remove the data again. A refused text
      // keeps the screen open.
      const isValid = !currentText || rules.isValidOpReturn({ opReturn: currentText }, chainType);
      if (!isValid) return showAlert(null, t('invalid_opreturn'));
      track('transfer_send$advancemodel', { is_result: true });
      onOpReturnChange?.(currentText);
      NavigationService.pop();
    }),
  });

  return (
    <AdvancedDataPage
      caption="OP_RETURN"
      helpArticle="360035983674"
      value={currentText}
      onChangeText={setCurrentText}
    />
  );
}

TransferAdvanceSettingBitcoinScreen.navigationOptions = getAdvancedDataHeader;

/** The text that a Bitcoin transfer leaves in the chain. */
export const TransferAdvanceSettingBitcoin = withScreenComponent(TransferAdvanceSettingBitcoinScreen);
