import { useState } from 'react';
import {
  getReceiver,
  isUpperCaseEqual,
  type ReceiverQuery,
  toChecksumAddress,
} from '@/base/addresses/addresses';
import { cashPrefix } from '@/base/addresses/cashAddress';
import { type ChainType, isBitcoinCash, isCosmos, isEos, isEthereum } from '@/base/chainTypes';
import { ADDRESS_ATOM } from '@/base/constants';
import { fromDecimalToUnit } from '@/base/format/numbers';
import type { Numeric } from '@/base/math';
import { isolateText } from '@/base/text';
import { satoshisToBitcoin } from '@/chains/bitcoin/helpers';
import { atoms } from '@/chains/cosmos/format';
import { getOperator } from '@/chains/ethereum/callData';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { DataRow } from '@/features/SignFlow/steps/DataRow';
import { RowAction } from '@/features/SignFlow/steps/RowAction';
import { RowLabel } from '@/features/SignFlow/steps/RowLabel';
import { isContainZWSP } from '@/features/Transfer/receiver/domains';
import { t } from '@/i18n/translate';
import { genAssetTokenId } from '@/store/models/ids';
import type { AssetTokenRecord } from '@/store/models/types';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { Separator } from '@/ui/elements/Separator';
import { getBitcoinDecimal, getBitcoinSymbol, getCoin } from '@/wallet/signRequest/coin';
import { AmountLine } from './AmountLine';
import { getCoinPayment, getSigned, isTokenTransfer } from './coin';
import { DAppInfoCard } from './DAppInfoCard';
import { describeFee } from './fees';
import { getLabelWidth } from './labelWidth';
import { PreviewFrame } from './PreviewFrame';
import { RiskBanner } from './RiskBanner';
import { Warning } from './Warning';

const LABELS = ['order_info', 'payee_address', 'payer_address', 'miner_fee', 'memo'];

interface Payment {
  amount: string;
  symbol?: string;
}

function getEthereumPayment(preview: PreviewProps): Payment {
  const { value, decimal, symbol } = preview;
  if (isTokenTransfer(preview)) return { amount: fromDecimalToUnit(value, decimal).toFixed(), symbol };
  const coin = getCoin(preview);
  return {
    amount: fromDecimalToUnit(getSigned(preview).value, coin.decimal).toFixed(),
    symbol: coin.symbol,
  };
}

/** Where the signed fields name the amount, they count. `token` is the wallet's own record. */
function getPayment(preview: PreviewProps, token: AssetTokenRecord | null): Payment {
  const { chainType, decimal, symbol, contractAddress = ADDRESS_ATOM } = preview;
  const signed = getSigned(preview);
  const amount = (signed.amount ?? preview.amount) as Numeric;
  switch (chainType) {
    case 'ETHEREUM':
      return getEthereumPayment(preview);
    case 'BITCOIN':
    case 'LITECOIN':
    case 'BITCOINCASH': {
      const params = { ...signed, chainType };
      return {
        amount: fromDecimalToUnit(amount, getBitcoinDecimal(params, preview)).toFixed(),
        symbol: getBitcoinSymbol(params, preview),
      };
    }
    case 'NERVOS':
      return { amount: satoshisToBitcoin(amount).toFixed(), symbol };
    case 'KUSAMA':
    case 'POLKADOT':
      return { amount: fromDecimalToUnit(amount, decimal).toFixed(), symbol };
    case 'COSMOS':
      if (contractAddress === ADDRESS_ATOM) return { amount: atoms(amount).toFixed(), symbol };
      // Of a coin that the wallet doesn't know, the decimals aren't known either.
      return token
        ? { amount: fromDecimalToUnit(amount, token.decimal).toFixed(), symbol: token.symbol }
        : { amount: String(amount), symbol: contractAddress };
    default:
      return { amount: String(preview.amount ?? ''), symbol };
  }
}

const formatAddress = (address: string, chainType: ChainType) =>
  toChecksumAddress(isBitcoinCash(chainType) ? cashPrefix(address) : address, chainType);

interface CallRowsProps {
  preview: PreviewProps;
  /** The address that the preview names already. */
  receiver: string;
  width: number;
}

/** Which contract is called and what it is told, where no other row says it. */
function CallRows({ preview, receiver, width }: CallRowsProps) {
  const { to, data } = getSigned(preview);
  if (!data || data === '0x') return null;
  const operator = getOperator(data);
  return (
    <>
      {to && !isUpperCaseEqual(to, receiver) ? (
        <RowLabel label={t('contract')} width={width} value={to} />
      ) : null}
      {isTokenTransfer(preview) ? null : <DataRow label={t('data')} data={data} width={width} />}
      {operator ? (
        <RowLabel
          label={t('allowance_address')}
          width={width}
          value={toChecksumAddress(operator, 'ETHEREUM')}
        >
          <Warning text={t('approve_security_default_second_confirm_2')} />
        </RowLabel>
      ) : null}
    </>
  );
}

function Content(preview: PreviewProps & { receiver: string }) {
  const { chainType, chainId, from = '', contractAddress = '', isNFTTransfer, receiver } = preview;
  const [width] = useState(() => getLabelWidth(LABELS.map((label) => t(label))));
  const token = selectAssetTokenById(
    genAssetTokenId({ chainType, chainId, walletAddress: from, tokenAddress: contractAddress }),
  );
  const { amount, symbol: givenSymbol } = getPayment(preview, token);
  // Neither blank lines nor foreign writing in a token's name may move amount and payee.
  const symbol = givenSymbol && isolateText(String(givenSymbol));
  // It can move tokens that are kept on Bitcoin.
  const { opReturn } = (getSigned(preview).extra ?? {}) as { opReturn?: string };
  const isCoinHidden = isEthereum(chainType) && (isNFTTransfer || isTokenTransfer(preview));
  const payment = isCoinHidden ? getCoinPayment(preview) : undefined;
  const isCallShown = isEthereum(chainType) && !isNFTTransfer && !(token && isTokenTransfer(preview));
  const fee = describeFee(preview, token ?? {});
  const canSwitch = Boolean(preview.senderCustomizable);
  const memo = isCosmos(chainType) ? getSigned(preview).memo : isEos(chainType) && preview.memo;

  return (
    <PreviewFrame title={t('pay_detail')} preview={preview} isConfirmDisabled={token?.transferable === false}>
      <DAppInfoCard
        mini
        logo={preview.dappLogo}
        url={preview.dappUrl}
        desc={preview.dappName && isolateText(String(preview.dappName))}
      />
      <RiskBanner message={token?.message} messageType={token?.messageType} />
      {isNFTTransfer ? null : <AmountLine amount={amount} symbol={symbol} />}
      <RowLabel
        label={t('order_info')}
        width={width}
        value={isolateText(String(preview.orderInfo || '')) || t('transfer_$symbol', { symbol })}
      />
      {payment ? <RowLabel label={t('payment_amount')} width={width} value={payment} /> : null}
      <RowLabel
        label={t('payee_address')}
        width={width}
        value={receiver ? formatAddress(receiver, chainType) : '-'}
      >
        {isEthereum(chainType) && isContainZWSP(preview.rawAddress) ? (
          <Warning text={t('zwsp_text')} />
        ) : null}
      </RowLabel>
      {isCallShown ? <CallRows preview={preview} receiver={receiver} width={width} /> : null}
      {opReturn ? <DataRow label="OP_RETURN" data={opReturn} width={width} /> : null}
      <RowAction
        label={t('payer_address')}
        width={width}
        value={formatAddress(from, chainType)}
        detail={canSwitch ? preview.walletName : undefined}
        onPress={canSwitch ? () => preview.jumpTo('walletSwitcher') : undefined}
      />
      {fee ? (
        <>
          <Separator />
          <RowAction label={t('miner_fee')} width={width} {...fee} />
        </>
      ) : null}
      {memo ? (
        <>
          <Separator />
          <RowLabel label={t('memo')} width={width} value={String(memo)} />
        </>
      ) : null}
    </PreviewFrame>
  );
}

/** A transfer of a coin or a token on any chain, or another call that a page asks for. */
export function PreviewTransfer(preview: PreviewProps) {
  const [receiver] = useState(() => {
    const { to = isEthereum(preview.chainType) ? undefined : preview.to } = getSigned(preview);
    return getReceiver({ ...preview, to } as ReceiverQuery) ?? '';
  });
  return <Content {...preview} receiver={receiver} />;
}
