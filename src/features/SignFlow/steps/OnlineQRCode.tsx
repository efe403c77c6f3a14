import { useMemo } from 'react';
import { Text, View } from 'react-native';
import { COLD_WALLET_MIN_VERSION } from '@/base/codes/offlineSigning';
import { drawQRCode, QRCode } from '@/features/Common/QRCode';
import type { StepText } from '@/features/SignFlow/flowTypes';
import { t } from '@/i18n/translate';
import { toHelpCenter } from '@/services/support/pages';
import { Loading } from '@/ui/buttons/Loading';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { SignFlowConfirmButton } from './SignFlowConfirmButton';
import { getLeaveControl, StepFrame } from './StepFrame';

interface Props {
  /** What the cold device is to sign. */
  schemeString?: string;
  handleConfirm: () => void;
  handleCancel: () => void;
  index?: number;
  i18Text?: StepText;
}

const OFFLINE_SIGNING_ARTICLE = '360003147833';
const CODE_SIZE = 185;

function tryToDraw(text?: string) {
  if (!text) return {};
  try {
    return { drawing: drawQRCode(text) };
  } catch (error) {
    return { problem: (error as Error).message };
  }
}

/** A watch wallet shows its request to the cold device that holds the keys. */
export function OnlineQRCode({ schemeString, handleConfirm, handleCancel, index, i18Text }: Props) {
  const { drawing, problem } = useMemo(() => tryToDraw(schemeString), [schemeString]);
  return (
    <StepFrame
      header={{
        title: i18Text?.title ?? t('offline_sign'),
        left: getLeaveControl(index, handleCancel),
        right: {
          content: <Image source={icon.infoBlack} style={size.icon} />,
          action: () => toHelpCenter(undefined, OFFLINE_SIGNING_ARTICLE),
          accessibilityLabel: t('help_center'),
        },
      }}
      contentStyle={styles.content}
      footer={
        <SignFlowConfirmButton
          testID="onlineQRCodeNext"
          title={i18Text?.button ?? t('next')}
          confirmColor={color.coldWallet}
          disabled={!schemeString}
          onPress={() => handleConfirm()}
        />
      }
    >
      <View style={styles.code}>
        {drawing && <QRCode drawing={drawing} size={CODE_SIZE} />}
        {!schemeString && <Loading />}
      </View>
      {!problem && (
        <Text style={styles.instruction}>{i18Text?.content ?? t('open_offline_wallet_to_sign')}</Text>
      )}
      <Text style={styles.notice}>
        {problem
          ? `${t('generating_qrcode_error')}\n${problem}`
          : t('make_sure_cold_wallet_great_than_$version', { version: COLD_WALLET_MIN_VERSION })}
      </Text>
    </StepFrame>
  );
}

const styles = StyleSheet.create({
  content: { alignItems: 'center' },
  code: { width: CODE_SIZE, height: CODE_SIZE, alignItems: 'center', justifyContent: 'center' },
  instruction: { marginTop: 16, color: color.t2, fontSize: 15, lineHeight: 22, textAlign: 'center' },
  notice: { marginTop: 8, color: '#B87400', fontSize: 13, lineHeight: 19, textAlign: 'center' },
});
