import { useState } from 'react';
import { Text, View } from 'react-native';
import { toChecksumAddress } from '@/base/addresses/addresses';
import { decodeApproveData } from '@/chains/ethereum/callData';
import { useLoader } from '@/features/Common/useLoader';
import { describeToken, type TokenDescription } from '@/features/SignFlow/flows/transactionData';
import type { PreviewProps, PreviewRegistry } from '@/features/SignFlow/flowTypes';
import { describeGasFee } from '@/features/SignFlow/previews/fees';
import { PreviewFrame } from '@/features/SignFlow/previews/PreviewFrame';
import { DataRow } from '@/features/SignFlow/steps/DataRow';
import { RowAction } from '@/features/SignFlow/steps/RowAction';
import { RowLabel } from '@/features/SignFlow/steps/RowLabel';
import { t } from '@/i18n/translate';
import { genAssetTokenId } from '@/store/models/ids';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { Separator } from '@/ui/elements/Separator';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';
import { formatApproveValue } from '@/wallet/decoding/decode';
import type { ApproveAndSwap } from '@/wallet/signRequest/approveAndSwap';
import { getCoin } from '@/wallet/signRequest/coin';
import type { SignParams } from '@/wallet/signRequest/signRequest';

const LABEL_WIDTH = 112;
const MAX_LENGTH = 10;

/** Decimals go where there is no room for them, whole digits never. */
export function shortenAmount(amount: unknown): string {
  const text = String(amount ?? '');
  const [whole = ''] = text.split('.');
  const isWholeAlone = whole.length >= MAX_LENGTH - 1;
  return isWholeAlone ? whole : text.slice(0, MAX_LENGTH);
}

/** The token as the phone or its contract describes it, whatever the page says. */
function useApprovedToken({ chainType, from = '', currentNetwork }: PreviewProps, { to }: SignParams) {
  const [described, setDescribed] = useState<TokenDescription>({});
  const id = genAssetTokenId({
    chainType,
    chainId: currentNetwork?.chainId,
    walletAddress: from,
    tokenAddress: to ?? '',
  });
  const token = selectAssetTokenById(id);
  useLoader(token || !currentNetwork ? null : to, {
    load: async () => (currentNetwork ? describeToken(currentNetwork, to ?? '') : {}),
    apply: setDescribed,
  });
  return token ?? described;
}

/** What the signed approval allows, beside the page's own words. */
function ApprovalRows({ preview, approveTx }: { preview: PreviewProps; approveTx: SignParams }) {
  const { symbol, decimal } = useApprovedToken(preview, approveTx);
  const { spenderAddress, value = '0' } = decodeApproveData(approveTx.data) ?? {};
  return (
    <>
      <RowLabel
        label={t('allowance_amount')}
        width={LABEL_WIDTH}
        value={formatApproveValue(value, symbol, decimal)}
      />
      <RowLabel
        label={t('allowance_address')}
        width={LABEL_WIDTH}
        value={toChecksumAddress(spenderAddress, 'ETHEREUM')}
      />
      <RowLabel label={t('contract')} width={LABEL_WIDTH} value={approveTx.to} />
      <RowAction
        label={t('miner_fee')}
        width={LABEL_WIDTH}
        {...describeGasFee(approveTx, getCoin(preview))}
      />
      <Separator />
    </>
  );
}

/** A swap on the exchange, with the allowance that it needs. */
export function PreviewApproveAndSwap(preview: PreviewProps) {
  const { approveTx, orderTx } = preview.signParams as unknown as ApproveAndSwap;
  const { approveTokenSymbol: symbol, inputTokenAmount, inputTokenSymbol, outputTokenSymbol } = preview;
  return (
    <PreviewFrame title=" " preview={preview}>
      <View style={styles.top}>
        <Image source={approveTx ? icon.swapApprove : icon.swapOnly} style={styles.icon} />
        {approveTx ? (
          <Text style={styles.title}>{t('approve_$symbol_to_quandrel_swap', { symbol })}</Text>
        ) : null}
      </View>
      <RowLabel label={t('trade_price')} width={LABEL_WIDTH}>
        <View style={styles.price}>
          <Text style={styles.amount}>{`${inputTokenAmount} ${inputTokenSymbol}`}</Text>
          <Image source={icon.exchangeRight} style={styles.arrow} />
          <Text style={styles.amount}>
            {`${shortenAmount(preview.outputTokenAmount)} ${outputTokenSymbol}`}
          </Text>
        </View>
      </RowLabel>
      {approveTx ? <ApprovalRows preview={preview} approveTx={approveTx} /> : null}
      <DataRow label={t('data')} width={LABEL_WIDTH} data={orderTx.data ?? ''} />
    </PreviewFrame>
  );
}

/** The preview that a request names as its `previewType`. */
export const approveAndSwapPreviews: PreviewRegistry = { PreviewApproveAndSwap };

const styles = StyleSheet.create({
  top: { alignItems: 'center', paddingBottom: 16 },
  icon: { width: 64, height: 64 },
  title: { marginTop: 12, color: color.t2, fontSize: 15, lineHeight: 22, textAlign: 'center' },
  price: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  amount: { color: color.t2, fontSize: 14, lineHeight: 20 },
  arrow: { width: 16, height: 16, marginHorizontal: 6 },
});
