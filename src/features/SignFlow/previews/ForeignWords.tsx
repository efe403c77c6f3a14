import { isolateText, textOf } from '@/base/text';
import { RowLabel } from '@/features/Common/RowLabel';
import { t } from '@/i18n/translate';

interface Props {
  /** How the asker calls itself. */
  name?: unknown;
  /** What it says that the request is for. */
  purpose?: unknown;
  /** Of the labels, in design points. */
  width?: number;
}

/** What the asker says of itself and of its request. It stands below all facts, and is never long. */
export function ForeignWords({ name, purpose, width }: Props) {
  const words = [
    [t('name'), name],
    [t('order_info'), purpose],
  ] as const;
  return words.map(([label, text]) => {
    const line = isolateText(textOf(text));
    return line ? <RowLabel key={label} label={label} width={width} value={line} numberOfLines={2} /> : null;
  });
}
