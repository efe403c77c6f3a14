import { useState } from 'react';
import { captureException } from '@/base/errorReporter';
import { type BigNumber, toBN } from '@/base/math';
import { buildApproveTxAsync } from '@/chains/tron/client';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { askAllowance } from '@/features/SignFlow/steps/askAllowance';
import { PreviewLoading } from '@/features/SignFlow/steps/PreviewLoading';
import { validAmountDecimals } from '@/features/Transfer/transferRules';
import { t } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import { icon, StyleSheet } from '@/ui/style';
import { Toast } from '@/ui/toast/Toast';
import { ActionEnum, formatApproveValue, type TronContractValue } from '@/wallet/decoding/decode';
import { type Allowance, type AllowanceType, readAllowance } from '@/wallet/decoding/tronActions';
import { readContracts } from '@/wallet/decoding/tronTransaction';
import { ApproveFrame } from './ApproveFrame';
import { RefusedRequest } from './RefusedRequest';
import { useReading } from './useReading';

export interface TronActionProps<Type extends ActionEnum> {
  preview: PreviewProps;
  value: TronContractValue;
  type: Type;
}

const changeTexts: Partial<Record<ActionEnum, string>> = {
  [ActionEnum.INCREASE_ALLOWANCE]: 'increase_$amount',
  [ActionEnum.INCREASE_APPROVAL]: 'increase_$amount',
  [ActionEnum.DECREASE_ALLOWANCE]: 'decrease_$amount',
  [ActionEnum.DECREASE_APPROVAL]: 'decrease_$amount',
};

function formatAmount(type: ActionEnum, { amount, symbol, decimal, tokenId }: Allowance): string {
  const text = tokenId ?? formatApproveValue(amount, symbol, decimal);
  const change = changeTexts[type];
  return change ? t(change, { amount: text }) : text;
}

/** Without decimals the number may name a piece of a collection. Only a plain approval of nothing ends an allowance. */
const isEnd = (type: AllowanceType, { tokenId, decimal, amount }: Allowance) =>
  type === ActionEnum.APPROVE && !tokenId && decimal > 0 && toBN(amount).isZero();

function Content({ preview, value, type, first }: TronActionProps<AllowanceType> & { first: Allowance }) {
  const { dappUrl, dappLogo, onRawTxChange } = preview;
  const [info, setInfo] = useState(first);
  const [isBuilding, setIsBuilding] = useState(false);
  const { spenderAddress, symbol, decimal, tokenId, coins } = info;
  const isCancel = isEnd(type, first);
  const isEditable = type === ActionEnum.APPROVE && !isCancel && !tokenId && decimal > 0;

  const change = async (amount: BigNumber) => {
    setIsBuilding(true);
    const toast = Toast.loading(t('loading'));
    try {
      const { contract_address: contract = '', owner_address } = value;
      const from = String(owner_address);
      const rawTx = await buildApproveTxAsync({ contract, from, spender: spenderAddress, amount });
      const [built] = readContracts(rawTx.raw_data_hex);
      setInfo(await readAllowance(built?.parameter?.value ?? {}, type));
      onRawTxChange?.(rawTx);
    } catch (error) {
      captureException(error);
    } finally {
      toast.hide();
      setIsBuilding(false);
    }
  };

  const names = { domain: dappUrl ?? '', token: symbol || 'UNKNOWN' };
  return (
    <ApproveFrame
      preview={preview}
      isCancel={isCancel}
      // Until it is there, the old amount would be signed.
      isConfirmDisabled={isBuilding}
      asker={
        <Image source={dappLogo ? { uri: String(dappLogo) } : icon.defaultTokenLogo} style={styles.logo} />
      }
      description={t(
        isCancel ? '$domain_request_cancel_$token_allowance' : '$domain_request_$token_allowance',
        names,
      )}
      rows={[
        { key: t('allowance_address'), value: spenderAddress },
        {
          key: tokenId ? 'Token ID' : t('allowance_amount'),
          value: formatAmount(type, info),
          isEditable,
          onPress: () =>
            askAllowance(
              decimal,
              (amount) => void change(amount),
              (text) => validAmountDecimals(text, decimal),
            ),
        },
        ...coins.map((coin) => ({ key: t('payment_amount'), value: `${coin.amount} ${coin.symbol}` })),
        { key: t('network_fee'), value: t('need_to_consume_few_resource') },
      ]}
    />
  );
}

/** Who may spend how much of a Tron token from now on. */
export function PreviewTronApprove(props: TronActionProps<AllowanceType>) {
  const { preview, value, type } = props;
  const { isDone, result: first } = useReading(() =>
    readAllowance(value, type).catch((error) => {
      captureException(error);
      throw error;
    }),
  );
  if (!isDone) return <PreviewLoading handleCancel={preview.handleCancel} />;
  if (!first) return <RefusedRequest {...preview} />;
  return <Content {...props} first={first} />;
}

const styles = StyleSheet.create({
  logo: { alignSelf: 'center', width: 56, height: 56, marginBottom: 12, borderRadius: 28 },
});
