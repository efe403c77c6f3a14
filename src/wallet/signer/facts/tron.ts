import { toBN } from '@/base/math';
import { isolateText } from '@/base/text';
import { getTronToken, type TronContractValue } from '@/wallet/decoding/decode';
import { convertAddressFromHex, convertAssetNameToTokenId } from '@/wallet/decoding/tronCallData';
import { readContracts } from '@/wallet/decoding/tronTransaction';
import type { SealedTransactionOf } from '@/wallet/signer/sealed';
import { getChainCoin } from './coins';
import type { Asset, Deed, Facts } from './facts';
import type { FactSource } from './source';
import { isTokenCall, readTokenCall } from './tokenCalls';

const toAddress = (digits: string) => convertAddressFromHex(`41${digits}`);

function findToken(contract: string, { ask }: FactSource): Asset {
  const token = ask(`tron ${contract}`, () => getTronToken(contract));
  if (!token) return { symbol: contract, contract };
  const { symbol, decimal, tokenType } = token;
  return {
    symbol: isolateText(symbol) || contract,
    decimal: tokenType === 'trc721' ? null : decimal,
    contract,
  };
}

function readCall(value: TronContractValue, source: FactSource): Deed[] {
  const { contract_address = '', call_value, call_token_value, token_id } = value;
  const contract = convertAddressFromHex(contract_address);
  const data = value.data ? `0x${value.data.replace(/^0x/, '')}` : '';
  const deed = isTokenCall(data) && readTokenCall(data, findToken(contract, source), toAddress);
  const deeds: Deed[] = [deed || { kind: 'call', contract, data }];
  const pay = (asset: Asset, amount: unknown) => {
    const text = toBN(String(amount ?? 0)).toFixed();
    if (toBN(text).gt(0)) deeds.push({ kind: 'payment', asset, amount: text, to: contract });
  };
  pay(getChainCoin('TRON'), call_value);
  if (call_token_value) pay(findToken(String(token_id), source), call_token_value);
  return deeds;
}

/** What a Tron transaction does, contract by contract. */
export function readTron({ input }: SealedTransactionOf<'TRON'>, source: FactSource): Facts {
  const deeds = readContracts(input.rawData).flatMap(({ type = '', parameter }): Deed[] => {
    const value = parameter?.value ?? {};
    const { to_address = '', amount = 0, asset_name = '' } = value;
    const pay = (asset: Asset): Deed[] => [
      { kind: 'payment', asset, amount: toBN(amount).toFixed(), to: convertAddressFromHex(to_address) },
    ];
    if (type === 'TransferContract') return pay(getChainCoin('TRON'));
    if (type === 'TransferAssetContract')
      return pay(findToken(convertAssetNameToTokenId(asset_name), source));
    if (type === 'TriggerSmartContract') return readCall(value, source);
    const rows = Object.entries(value).map(([label, entry]): [string, string] => [
      label,
      typeof entry === 'object' ? JSON.stringify(entry) : String(entry),
    ]);
    return [{ kind: 'action', name: type, rows }];
  });
  return { deeds };
}
