import { useState } from 'react';
import { ellipsisAddress } from '@/base/format/text';
import { Separator } from '@/ui/elements/Separator';
import { RowAction } from './RowAction';

interface Props {
  label: string;
  data: string;
  /** Of the label, in design points. */
  width?: number;
}

/** Data that the request carries; a tap shows the whole. */
export function DataRow({ label, data, width }: Props) {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      <RowAction
        label={label}
        width={width}
        value={isOpen ? data : ellipsisAddress(data, 18, 8)}
        onPress={() => setIsOpen(!isOpen)}
      />
      <Separator />
    </>
  );
}
