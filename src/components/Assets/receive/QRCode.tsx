/*
 * Turns a text into a QR code drawn as a single SVG path, with one unit of the view box for each
 * module, which the SVG then scales to the wanted side.
 */
import { create } from 'qrcode';
import { useMemo } from 'react';
import { View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { t } from '@/i18n/translate';
import { color, StyleSheet } from '@/libs/eui/style';

function draw(text: string) {
  // A logo may cover the middle.
  const { size, data } = create(text, { errorCorrectionLevel: 'M' }).modules;
  // The modules come as one flat list, row by row. With size 25, index 30 is column 5 of row 1, so
  // a dark module there gives "M5 1h1v1h-1z".
  const cells = Array.from(data, (isDark, index) =>
    isDark ? `M${index % size} ${Math.floor(index / size)}h1v1h-1z` : '',
  );
  return { path: cells.join(''), viewBox: `0 0 ${size} ${size}` };
}

interface Props {
  text: string;
  /** In design points. */
  size: number;
  ink?: string;
}

export function QRCode({ text, size, ink = color.black }: Props) {
  // The path doesn't depend on size or ink, so only a new text redraws it.
  const { path, viewBox } = useMemo(() => draw(text), [text]);
  const side = size * StyleSheet.ratio;
  return (
    <View accessible role="img" aria-label={t('qrcode')} style={{ width: side, height: side }}>
      <Svg width={side} height={side} viewBox={viewBox}>
        <Path d={path} fill={ink} />
      </Svg>
    </View>
  );
}
