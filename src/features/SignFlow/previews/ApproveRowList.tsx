import { RowLabel } from '@/features/Common/RowLabel';
import { icon } from '@/ui/style';

export interface ApproveRow {
  /** The label. */
  key: string;
  value: string;
  /** The value can be changed. */
  isEditable?: boolean;
  /** The value leads on. */
  onlyPress?: boolean;
  onPress?: () => void;
}

/** Who gets an allowance, of how much, and what that costs. */
export const ApproveRowList = ({ list }: { list: ApproveRow[] }) =>
  list.map(({ key, value, isEditable, onlyPress, onPress }) => (
    <RowLabel
      key={key}
      label={key}
      value={value}
      action={
        isEditable || onlyPress
          ? { icon: isEditable ? icon.editable : icon.arrowRightGray, onPress }
          : undefined
      }
    />
  ));
