import { findByChain, type WalletChainType } from '@/base/chainTypes';
import { readEosAmount } from '@/chains/eos/amounts';
import {
  isTransactionMode,
  type PreviewParams,
  type SignMode,
  type SignParams,
  signModes,
} from '@/wallet/signRequest/signRequest';

type Fields = Record<string, unknown>;

interface Check {
  record: Fields;
  fields: string[];
}

type RequestCheck = (signMode: SignMode, signParams: SignParams, previewParams: PreviewParams) => Check;

/** For chains where the same fields are checked in every request. */
const checkFields =
  (...fields: string[]): RequestCheck =>
  (_signMode, signParams, previewParams) => ({ record: { ...previewParams, ...signParams }, fields });

const checkEthereum: RequestCheck = (signMode, signParams, previewParams) => {
  const record: Fields = { ...previewParams, ...signParams };
  switch (signMode) {
    case signModes.onlineTransaction:
    case signModes.offlineTransaction: {
      const fields =
        signMode === signModes.onlineTransaction
          ? ['to', 'value', 'tokenBalance', 'ethFee', 'tokenBalanceAndFee', 'memo']
          : ['to', 'value'];
      const { value, to } = previewParams;
      return { record: { ...record, value: value || record.value, to: to || record.to }, fields };
    }
    case signModes.onlineSignAddColdWallet:
    case signModes.offlineSignAddColdWallet:
      return { record: { ...record, toSignTypedData: record.typedData }, fields: ['toSignTypedData'] };
    default:
      return {
        record: { ...record, toSignMessage: record.message || record.data },
        fields: ['toSignMessage'],
      };
  }
};

interface EosAction {
  name?: string;
  data?: unknown;
  [field: string]: unknown;
}

const checkEos: RequestCheck = (signMode, signParams, previewParams) => {
  const record: Fields = { ...previewParams, ...signParams };
  if (!isTransactionMode(signMode)) return { record, fields: [] };
  const fields = ['from', 'to', 'eosBalance', 'amount', 'memo'];
  const [action] = (record.actions ?? []) as EosAction[];
  if (!action) return { record, fields };
  const { memo, to, quantity }: Fields = { ...action, ...(action.data as Fields | undefined) };
  const checked = { ...record, memo: memo ?? '' };
  if (action.name !== 'transfer') return { record: checked, fields: ['from'] };
  return { record: { ...checked, to, amount: readEosAmount(quantity) }, fields };
};

const coinFields = ['outputs', 'internalUsed', 'fee', 'to', 'memo'];
const checkBitcoin = checkFields(...coinFields, 'opReturn');
const checkOmni = checkFields(...coinFields);
const checkSubstrate = checkFields('from', 'amount', 'substrateBalance');

const requestChecks: Record<WalletChainType, RequestCheck> = {
  ETHEREUM: checkEthereum,
  BITCOIN: (...request) => (request[1].protocol === 'OMNI' ? checkOmni : checkBitcoin)(...request),
  LITECOIN: checkFields(...coinFields),
  BITCOINCASH: checkBitcoin,
  EOS: checkEos,
  COSMOS: checkFields('from', 'to', 'amount', 'cosmosBalance', 'cosmosFee', 'cosmosBalanceAndFee', 'memo'),
  TRON: checkFields('from', 'to', 'amount'),
  NERVOS: checkFields('from', 'to', 'amount'),
  KUSAMA: checkSubstrate,
  POLKADOT: checkSubstrate,
  FILECOIN: checkFields(),
  TEZOS: checkFields(),
};

/** What is checked before the sheet opens; nothing for a chain that signs nothing. */
export const findRequestCheck = (chainType: unknown): RequestCheck | undefined =>
  findByChain(requestChecks, chainType);
