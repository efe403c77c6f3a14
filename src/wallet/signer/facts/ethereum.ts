import { isChecksumEqual, toChecksumAddress } from '@/base/addresses/addresses';
import { toBN } from '@/base/math';
import { decodeDeposit, isDepositContract } from '@/chains/zksync/deposits';
import type { SealedTransactionOf } from '@/wallet/signer/sealed';
import { getCoin } from '@/wallet/signRequest/coin';
import { findEthereumNetwork } from '@/wallet/signRequest/requestNetwork';
import { findToken } from './ethereumTokens';
import type { Asset, Deed, Facts } from './facts';
import type { FactSource } from './source';
import { readTokenCall } from './tokenCalls';
import { readSafeCall } from './typedData/safe';

const CHAIN = 'ETHEREUM';

const toAddress = (digits: string) => toChecksumAddress(`0x${digits}`, CHAIN);

export function readEthereum({ input, request }: SealedTransactionOf<'ETHEREUM'>, source: FactSource): Facts {
  const { to, value, chainId, gasLimit, gasPrice, maxFeePerGas } = input;
  const data = input.data && input.data !== '0x' ? input.data : '';
  const coin: Asset = getCoin({
    currentNetwork: findEthereumNetwork(chainId),
    feeToken: { symbol: source.told?.coin },
  });
  const contract = toChecksumAddress(to, CHAIN);
  const place = { chainId, owner: request.address, source };
  const findAsset = (token: string) => findToken(place, token, source);
  const deeds: Deed[] = [];
  const hasCoins = toBN(value).gt(0);
  const deposit = isDepositContract(chainId, to) ? decodeDeposit(data, value) : undefined;
  if (deposit) {
    const { token, amount, to: payee } = deposit;
    deeds.push({ kind: 'payment', asset: findAsset(token), amount, to: payee });
    deeds.push({ kind: 'call', contract, data: '' });
  } else if (data || !to) {
    const owner = toChecksumAddress(request.address, CHAIN);
    const read = to
      ? (readSafeCall(place, contract, data, hasCoins) ??
        readTokenCall(data, { contract, owner, findToken: findAsset, toAddress }))
      : undefined;
    deeds.push(...(read ?? [{ kind: 'call' as const, ...(to && { contract }), data }]));
  }
  // Coins go along with any call.
  if (!deposit && (hasCoins || deeds.length === 0)) {
    deeds.push({ kind: 'payment', asset: coin, amount: value, to: contract });
  }
  const isOwn = (from?: string) => isChecksumEqual(CHAIN, from, request.address);
  const price = maxFeePerGas ?? gasPrice;
  return {
    deeds: deeds.map((deed) =>
      deed.kind === 'payment' && isOwn(deed.from) ? { ...deed, from: undefined } : deed,
    ),
    ...(gasLimit && price && { fee: { amount: toBN(gasLimit).times(price).toFixed(), asset: coin } }),
  };
}
