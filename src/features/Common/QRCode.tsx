import { create } from 'qrcode';
import { View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { t } from '@/i18n/translate';
import { color, StyleSheet } from '@/ui/style';

interface Drawing {
  /** In cells. */
  size: number;
  path: string;
}

/**
 * Draws the dark cells of a QR code; a text that is too long throws. Long texts read better in large cells than
 * with a strong correction ("L"); a code with a logo in its middle needs more ("M").
 */
export function drawQRCode(text: string, errorCorrectionLevel: 'L' | 'M' = 'L'): Drawing {
  const { size, data } = create(text, { errorCorrectionLevel }).modules;
  let path = '';
  for (let row = 0; row < size; row += 1) {
    for (let start = 0; start < size; start += 1) {
      let end = start;
      while (end < size && data[row * size + end]) end += 1;
      if (end > start) path += `M${start} ${row}h${end - start}v1h${start - end}z`;
      start = end;
    }
  }
  return { size, path };
}

interface Props {
  drawing: Drawing;
  /** In design points. */
  size: number;
  ink?: string;
}

export function QRCode({ drawing, size, ink = color.black }: Props) {
  const side = size * StyleSheet.ratio;
  return (
    <View accessible role="img" aria-label={t('qrcode')} style={{ width: side, height: side }}>
      <Svg width={side} height={side} viewBox={`0 0 ${drawing.size} ${drawing.size}`}>
        <Path d={drawing.path} fill={ink} />
      </Svg>
    </View>
  );
}
