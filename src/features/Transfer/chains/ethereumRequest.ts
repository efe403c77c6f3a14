import { isToken } from '@/base/addresses/addresses';
import { chainTypes } from '@/base/chainTypes';
import { fromUnitToDecimal } from '@/base/format/numbers';
import { addHexPrefix } from '@/chains/ethereum/callData';
import { buildTransferData } from '@/chains/ethereum/client';
import { logSignFlow } from '@/features/Transfer/transferRules';
import type { TransferForm } from '@/features/Transfer/useTransferForm';
import type { FeeGears } from '@/store/models/types';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import type { EthereumCall, EthereumFee, TransactionParams } from '@/wallet/signRequest/signParams';
import type { PreviewParams } from '@/wallet/signRequest/signRequest';

/** Tokens are sent by a call to their contract. */
function getCall({ token, now }: TransferForm): EthereumCall {
  const { to, amount, data } = now();
  if (isToken(token.address)) {
    const call = buildTransferData(to, amount, token.decimal);
    return { to: addHexPrefix(token.address), value: '0', data: addHexPrefix(call) };
  }
  return { to, value: fromUnitToDecimal(amount, token.decimal).toFixed(), data };
}

interface Fee {
  signParams: EthereumFee;
  previewParams: PreviewParams;
}

/** Asks for the signature of what the form holds, with the fee that it shows. */
export async function showSignFlow(form: TransferForm, fee: Fee): Promise<void> {
  const { wallet, token, getMainToken, network, handleSignComplete } = form;
  const { memo } = form.now();
  const { address: contractAddress, decimal, symbol } = token;
  const signParams: TransactionParams<'ETHEREUM'> = {
    chainType: chainTypes.ETHEREUM,
    chainId: network.chainId,
    ...fee.signParams,
    ...getCall(form),
  };
  const previewParams: PreviewParams = {
    from: wallet.address,
    contractAddress,
    decimal,
    symbol,
    memo,
    feeCustomizable: false,
    feeToken: getMainToken(),
    ...fee.previewParams,
  };
  logSignFlow({ signParams, previewParams });
  await signFlowService.ethereumSignTransaction(signParams, previewParams, {
    previewType: 'PreviewTransfer',
    onSignComplete: handleSignComplete,
  });
}

export const getSpeed = (feeGears: FeeGears | undefined, gearIndex: number): string =>
  feeGears?.gears[gearIndex]?.speed ?? 'CUSTOM';
