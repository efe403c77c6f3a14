/*
 * Lets the user edit the call data of a transfer on a page of its own. The form's value seeds a
 * local draft, and only the header's save button, through `doSave`, passes it back. Invalid data
 * raises an alert and keeps the page open with the draft intact.
 */
import { useState } from 'react';
import { isValidData } from '@/chains/ethereum/callData';
import { useFirstPress } from '@/features/Common/useFirstPress';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { useScreenHandlers, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { AdvancedDataPage, getAdvancedDataHeader } from './AdvancedDataPage';

interface Props {
  /** The form's call data. */
  data?: string;
  onChangeData?: (data: string) => void;
}

function TransferAdvanceSettingEthereumScreen({ data = '', onChangeData }: Props) {
  const [currentData, setCurrentData] = useState(data);

  useScreenHandlers({
    doSave: useFirstPress(() => {
      // Empty text has no shortcut here: `isValidData` decides on it as on other input.
      if (!isValidData(currentData)) return showAlert(null, t('invalid_data'));
      track('transfer_send$advancemodel', { is_result: true });
      // The form gets the data before the page closes.
      onChangeData?.(currentData);
      NavigationService.pop();
    }),
  });

  return (
    <AdvancedDataPage
      caption="Data"
      helpArticle="900000869606"
      value={currentData}
      onChangeText={setCurrentData}
    />
  );
}

TransferAdvanceSettingEthereumScreen.navigationOptions = getAdvancedDataHeader;

/** The call data that goes along with a transfer of ether. */
export const TransferAdvanceSettingEthereum = withScreenComponent(TransferAdvanceSettingEthereumScreen);
