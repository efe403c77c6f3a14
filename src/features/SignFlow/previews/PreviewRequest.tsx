import { isBigNumber } from '@/base/math';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { RowLabel } from '@/features/SignFlow/steps/RowLabel';
import { t } from '@/i18n/translate';
import { PreviewFrame } from './PreviewFrame';

const flowFields = new Set([
  ...['confirmColor', 'confirmText', 'loading', 'currentNetwork', 'feeGears', 'feeToken'],
  ...['customized', 'gearIndex', 'isAddressPassed', 'l1Fee', 'logo', 'originGas', 'walletName'],
]);

function toText(value: unknown): string {
  if (isBigNumber(value)) return value.toFixed();
  return typeof value === 'object' ? JSON.stringify(value, null, 2) : String(value);
}

const isShown = ([name, value]: [string, unknown]) =>
  value !== undefined &&
  value !== null &&
  value !== '' &&
  typeof value !== 'function' &&
  !flowFields.has(name);

/** Shows a request as it is, member by member. */
export function PreviewRequest(props: PreviewProps) {
  const members = Object.entries((props.signParams as object | undefined) ?? props).filter(isShown);
  return (
    <PreviewFrame title={t('sign_detail')} preview={props}>
      {members.map(([name, value]) => (
        <RowLabel key={name} label={name} width={150} value={toText(value)} />
      ))}
    </PreviewFrame>
  );
}
