import { Pressable, Text } from 'react-native';
import { DECREASE_ALLOWANCE_METHOD_ID, DECREASE_APPROVAL_METHOD_ID } from '@/base/constants';
import { toBN } from '@/base/math';
import { decodeApproveData, encodeApproveData } from '@/chains/ethereum/callData';
import { RowLabel } from '@/features/Common/RowLabel';
import { formatApproveValue } from '@/features/SignFlow/steps/formatApproveValue';
import { t } from '@/i18n/translate';
import { toPostView } from '@/services/support/pages';
import type { NetworkRecord } from '@/store/models/types';
import { getAddressUrl, getExplorer } from '@/store/networks/explorers';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';
import { ApproveWarning } from './ApproveWarning';
import { askAllowance } from './askAllowance';
import { RowAction } from './RowAction';
import { getLeaveControl, StepFrame } from './StepFrame';

interface Props {
  /** The call data to be signed, and those that were asked for. */
  data?: string | null;
  originData?: string | null;
  symbol?: string;
  decimal?: number;
  /** The network of the request. */
  currentNetwork?: NetworkRecord;
  onChangeData: (data: string) => void;
  handleCancel: () => void;
}

const LABEL_WIDTH = 112;
/** A changed amount is written as a plain approval, which would turn a decrease into a grant. */
const isDecrease = (data?: string | null) =>
  [DECREASE_ALLOWANCE_METHOD_ID, DECREASE_APPROVAL_METHOD_ID].some((methodId) => data?.startsWith(methodId));

/** Who may spend how much of a token; the user can change the amount. */
export function ApproveDetail(props: Props) {
  const { data, originData, symbol, decimal, currentNetwork, onChangeData, handleCancel } = props;
  const { spenderAddress = '', value = '0' } = decodeApproveData(data) ?? {};
  const asked = decodeApproveData(originData)?.value ?? '0';
  const isEditable = Boolean(decimal) && toBN(asked).gt(0) && !isDecrease(originData);

  const change = () =>
    askAllowance(decimal ?? 0, (amount) => onChangeData(encodeApproveData(spenderAddress, amount)));

  const explorer = getExplorer(currentNetwork?.blockExplorers);
  const amountText = formatApproveValue(value, symbol, decimal);

  return (
    <StepFrame
      header={{ title: t('allowance_detail'), left: getLeaveControl(undefined, handleCancel) }}
      footer={<ApproveWarning />}
    >
      {isEditable ? (
        <RowLabel label={t('allowance_amount')} width={LABEL_WIDTH}>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={`${t('change_allowance_amount')}: ${amountText}`}
            onPress={change}
            style={styles.editable}
          >
            <Text style={styles.amount}>{amountText}</Text>
            <Image source={icon.editable} style={styles.edit} />
          </Pressable>
        </RowLabel>
      ) : (
        <RowLabel label={t('allowance_amount')} width={LABEL_WIDTH} value={amountText} />
      )}
      <RowAction
        label={t('allowance_address')}
        width={LABEL_WIDTH}
        value={spenderAddress}
        onPress={explorer && (() => toPostView(getAddressUrl(explorer, spenderAddress), ''))}
      />
    </StepFrame>
  );
}

const styles = StyleSheet.create({
  editable: { flexDirection: 'row', alignItems: 'center' },
  amount: { flexShrink: 1, color: color.t2, fontSize: 14, lineHeight: 20 },
  edit: { width: 16, height: 16, marginLeft: 8 },
});
