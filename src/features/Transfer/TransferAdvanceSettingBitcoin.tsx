/*
 * Lets the user edit the OP_RETURN text of a transfer on a page of its own. Edits stay in a local
 * draft until the header's save button runs `doSave`, which checks the draft, hands it to the form
 * and goes back. Leaving without saving therefore doesn't change the form.
 */
import { useState } from 'react';
import type { ChainType } from '@/base/chainTypes';
import { useFirstPress } from '@/features/Common/useFirstPress';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { useScreenHandlers, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { rules } from '@/wallet/signRequest/validation/rules';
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
  // The prop only seeds the draft; a later change of `opReturn` doesn't overwrite what is being
  // typed.
  const [currentText, setCurrentText] = useState(opReturn);

  useScreenHandlers({
    doSave: useFirstPress(() => {
      // Empty text skips the rule, so that a user can remove an OP_RETURN entered earlier.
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
