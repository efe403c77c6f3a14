import { useState } from 'react';
import { type LayoutChangeEvent, PixelRatio } from 'react-native';
import { RowLabel } from '@/features/Common/RowLabel';
import { StyleSheet } from '@/ui/style';
import { MAX_LABEL_WIDTH, MIN_LABEL_WIDTH } from './labelWidth';

export interface MeasuredRow {
  label: string;
  value?: string;
  /** A second line. */
  detail?: string;
}

/** Rows whose label column is as wide as the widest label, within its bounds. */
export function MeasuredRows({ rows }: { rows: MeasuredRow[] }) {
  const [width, setWidth] = useState<number>();
  const measure = ({ nativeEvent }: LayoutChangeEvent) => {
    const most = MAX_LABEL_WIDTH * PixelRatio.getFontScale();
    const wanted = Math.min(nativeEvent.layout.width / StyleSheet.ratio, most);
    setWidth((current) => Math.max(current ?? MIN_LABEL_WIDTH, wanted));
  };
  return rows.map(({ label, value, detail }) => (
    <RowLabel
      key={label}
      label={label}
      width={width ?? 'auto'}
      value={[value, detail].filter(Boolean).join('\n')}
      onLabelLayout={measure}
    />
  ));
}
