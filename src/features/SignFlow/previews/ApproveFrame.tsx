import type { ReactNode } from 'react';
import { Pressable, Text } from 'react-native';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { ApproveWarning } from '@/features/SignFlow/steps/ApproveWarning';
import { t } from '@/i18n/translate';
import { toHelpCenter } from '@/services/support/pages';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';
import type { Deed } from '@/wallet/signer/facts/facts';
import { type ApproveRow, ApproveRowList } from './ApproveRowList';
import { DeedRows } from './DeedRows';
import { PreviewFrame } from './PreviewFrame';

const HELP_ARTICLE = '900000420726';
const buttonColors = { cancel: color.alarm, request: color.info };

interface Props {
  preview: PreviewProps;
  /** The request takes an allowance back. */
  isCancel: boolean;
  isConfirmDisabled?: boolean;
  /** Says who asks. */
  asker: ReactNode;
  description: string;
  rows: ApproveRow[];
  /** What else the signature does. */
  others: Deed[];
  /** Below the rows. */
  children?: ReactNode;
}

/** The form of the previews of allowances on every chain. */
export const ApproveFrame = ({
  preview,
  isCancel,
  isConfirmDisabled,
  asker,
  description,
  rows,
  others,
  children,
}: Props) => (
  <PreviewFrame
    title={t(isCancel ? 'cancel_allowance' : 'request_allowance')}
    preview={preview}
    hasNetwork={false}
    isConfirmDisabled={isConfirmDisabled}
    confirmColor={isCancel ? buttonColors.cancel : buttonColors.request}
  >
    {asker}
    <Pressable
      accessibilityRole="link"
      onPress={() => toHelpCenter('', HELP_ARTICLE)}
      style={styles.description}
    >
      <Text style={styles.text}>{description}</Text>
      <Image source={icon.helpGrayMin} style={styles.help} />
    </Pressable>
    <ApproveRowList list={rows} />
    {others.map((deed, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: deeds have their places
      <DeedRows key={index} deed={deed} chainType={preview.chainType} />
    ))}
    <ApproveWarning style={styles.warning} />
    {children}
  </PreviewFrame>
);

const styles = StyleSheet.create({
  description: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', marginBottom: 8 },
  text: { flexShrink: 1, color: color.t2, fontSize: 15, lineHeight: 22, textAlign: 'center' },
  help: { width: 14, height: 14, marginLeft: 6 },
  warning: { marginTop: 12 },
});
