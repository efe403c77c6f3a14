import { hexToBytes } from '@noble/hashes/utils.js';
import { base58check } from '@/base/addresses/bitcoinFormat';
import { AssetType, getAssetType } from '@/base/addresses/tronAssets';
import { toSymbol } from '@/base/format/text';
import { toBN } from '@/base/math';
import { isolateText, spellOutMarks, toAscii } from '@/base/text';
import { getTRC10TokenByAddress, getTRC20TokenByAddress } from '@/chains/tron/assets';
import { genAssetTokenId, genWalletId } from '@/store/models/ids';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import {
  isToldTruly,
  readTransaction,
  type TronContract,
  type TronContractValue,
  WORDS,
} from '@/wallet/decoding/tronTransaction';
import type { SealedTransactionOf } from '@/wallet/signer/sealed';
import { getChainCoin } from './coins';
import type { Asset, Deed, Facts } from './facts';
import type { FactSource } from './source';
import { readTokenCall } from './tokenCalls';

const ADDRESS = /\b41[\da-f]{40}\b/g;
/** Nodes take it from pages in the arguments of calls, too. */
const MARK = '41';

/** As people know them. */
const toAddresses = (text: string) =>
  text.replace(ADDRESS, (address) => base58check.encode(hexToBytes(address)));

interface Source extends FactSource {
  signer: string;
}

async function askForToken(address: string): Promise<Asset> {
  const isNumber = getAssetType(address) === AssetType.TRC10;
  const token = await (isNumber ? getTRC10TokenByAddress(address) : getTRC20TokenByAddress(address));
  const { symbol, decimal, tokenType } = token;
  return {
    symbol: toSymbol(symbol) || address,
    decimal: tokenType === 'trc721' ? null : decimal,
    contract: address,
  };
}

/** The wallet's own record counts, else what the chain says. */
function findToken(address: string, { ask, signer }: Source): Asset {
  const chainType = 'TRON';
  const { chainId } = selectNetworkByWallet(
    selectWalletById(genWalletId(chainType, signer)) ?? { chainType },
  );
  const known = selectAssetTokenById(
    genAssetTokenId({ chainType, chainId, walletAddress: signer, tokenAddress: address }),
  );
  if (known) return { symbol: isolateText(known.symbol), decimal: known.decimal, contract: address };
  return ask(`tron ${address}`, () => askForToken(address)) ?? { symbol: address, contract: address };
}

interface Permission {
  keys?: { address: string }[];
}

/** Who else can sign for the account after a change of its permissions. */
function findHolders({ owner, witness, actives = [] }: TronContractValue, signer: string): string[] {
  const permissions = [owner, witness, ...(actives as unknown[])] as (Permission | undefined)[];
  const keys = permissions.flatMap((permission) => permission?.keys ?? []);
  return [...new Set(keys.map(({ address }) => toAddresses(address)))].filter((holder) => holder !== signer);
}

/** A name as it was written; bytes that are no text stay in hexadecimal. */
function toWords(hex: string): string {
  const text = new TextDecoder().decode(hexToBytes(hex));
  return text.includes('\ufffd') ? hex : spellOutMarks(text);
}

const toRow = ([label, member]: [string, unknown]): [string, string] => {
  if (typeof member === 'string' && WORDS.includes(label) && /^([\da-f]{2})+$/.test(member)) {
    return [label, toWords(member)];
  }
  return [label, toAddresses(typeof member === 'object' ? JSON.stringify(member) : String(member))];
};

/** What only the chain's own names tell. */
function readOther({ type = '', parameter }: TronContract, signer: string): Deed {
  const { value = {} } = parameter ?? {};
  if (type.startsWith('#')) return { kind: 'blind', data: String(value.data) };
  const rows = Object.entries(value).map(toRow);
  const contract = value.contract_address && toAddresses(value.contract_address);
  const holders = type === 'AccountPermissionUpdateContract' ? findHolders(value, signer) : [];
  const receivers = type.startsWith('Un')
    ? []
    : toAddresses(String(value.receiver_address ?? '')).match(/^T\w+$/);
  return {
    kind: 'action',
    name: type,
    rows,
    ...(contract && { contract }),
    ...(holders.length > 0 && { holders }),
    ...(receivers?.length && { receivers: [...receivers] }),
  };
}

/** Coins go along with any call. */
function readCoins(value: TronContractValue, contract: string, source: Source): Deed[] {
  const { call_value = 0, call_token_value = 0, token_id } = value;
  const pay = (amount: number | string, getAsset: () => Asset): Deed[] =>
    toBN(amount).gt(0)
      ? [{ kind: 'payment', asset: getAsset(), amount: toBN(amount).toFixed(), to: contract }]
      : [];
  return [
    ...pay(call_value, () => getChainCoin('TRON')),
    ...pay(call_token_value, () => findToken(String(token_id), source)),
  ];
}

function readCall(contract: TronContract, value: TronContractValue, source: Source): Deed[] {
  const address = toAddresses(value.contract_address ?? '');
  const deeds = readTokenCall(`0x${value.data ?? ''}`, {
    contract: address,
    owner: source.signer,
    findToken: (token) => findToken(token, source),
    toAddress: (digits) => toAddresses(`${MARK}${digits}`.toLowerCase()),
    addressMark: MARK,
  });
  return [...(deeds ?? [readOther(contract, source.signer)]), ...readCoins(value, address, source)];
}

/** The description of its methods does nothing; what the contract is given has no address to go to yet. */
function readDeployment(contract: TronContract, value: TronContractValue, source: Source): Deed[] {
  const { new_contract, owner_address, ...coins } = value;
  const { abi, name, origin_address, call_value, ...fields } = (new_contract ?? {}) as TronContractValue;
  const shown = { ...(name !== undefined && { contract_name: name }), ...fields };
  return [
    readOther({ ...contract, parameter: { value: shown } }, source.signer),
    ...readCoins({ ...coins, call_value } as TronContractValue, '', source),
  ];
}

function readContract(contract: TronContract, source: Source): Deed[] {
  const { value = {} } = contract.parameter ?? {};
  const pay = (asset: Asset): Deed[] => [
    {
      kind: 'payment',
      asset,
      amount: toBN(value.amount ?? 0).toFixed(),
      to: toAddresses(value.to_address ?? ''),
    },
  ];
  switch (contract.type) {
    case 'TransferContract':
      return pay(getChainCoin('TRON'));
    case 'TransferAssetContract':
      return pay(findToken(toAscii(value.asset_name ?? ''), source));
    case 'ParticipateAssetIssueContract': {
      const asset_name = toAscii(value.asset_name ?? '');
      return [
        ...pay(getChainCoin('TRON')),
        readOther({ ...contract, parameter: { value: { asset_name } } }, source.signer),
      ];
    }
    case 'CreateSmartContract':
      return readDeployment(contract, value, source);
    case 'TriggerSmartContract':
      return readCall(contract, value, source);
    default:
      return [readOther(contract, source.signer)];
  }
}

/** What a transaction does, contract by contract, as the signer sees it. */
export const readTronDeeds = (contracts: TronContract[], signer: string, source: FactSource): Deed[] =>
  contracts.flatMap((contract) => {
    // Of several accounts that a key can sign for, the contract names the one that pays.
    const owner = toAddresses(String(contract.parameter?.value?.owner_address ?? signer));
    return readContract(contract, { ...source, signer }).map((deed) => {
      if (deed.kind !== 'payment') return deed;
      const { from = owner, ...payment } = deed;
      return { ...payment, ...(from !== signer && { from }) };
    });
  });

/** Refuses a transaction that is told otherwise than it is signed. */
export function readTron({ input, request }: SealedTransactionOf<'TRON'>, source: FactSource): Facts {
  const { contracts, memo, feeLimit } = readTransaction(input.rawData);
  if (contracts.length === 0 || !isToldTruly(request.rawTx.raw_data.contract, contracts)) {
    throw new Error('invalid_tx');
  }
  const deeds = readTronDeeds(contracts, request.address, source);
  return {
    deeds,
    ...(feeLimit && { fee: { amount: feeLimit, asset: getChainCoin('TRON') } }),
    ...(memo && { memo: spellOutMarks(memo) }),
  };
}
