import { isETHAddress } from '@/base/addresses/addresses';
import type { ChainId } from '@/base/caip2';
import { isAddress } from '@/base/chains';
import { type ChainType, isEthereum, isTron } from '@/base/chainTypes';
import { addHexPrefix } from '@/chains/ethereum/callData';
import { createNetworkNode } from '@/chains/ethereum/networkNode';
import { isEOA } from '@/chains/tron/client';
import { t, tt } from '@/i18n/translate';
import { api } from '@/services/api/api';
import type { NetworkRecord } from '@/store/models/types';
import { color } from '@/ui/style';
import { isContainZWSP } from './domains';
import { mayBeName } from './mayBeName';
import { getAddressFromDomain } from './resolveName';

export interface RiskTip {
  /** "block", "warning", "normal" or another word of the backend. */
  type: string;
  message: string;
}

export interface ContractTip {
  type: 'contract';
  message: string;
}

export interface NameServiceTip {
  /** The service's name in lower case. */
  type: string;
  labelName?: string;
  backgroundColor?: string;
  isContainZWSP: boolean;
  /** As the user typed it. */
  domain: string;
  address: string;
}

/** What is known of a receiver; null was not asked for, undefined was asked for and not found. */
export interface ReceiverTips {
  risk: RiskTip | null | undefined;
  contract: ContractTip | null | undefined;
  nameService: NameServiceTip | null;
}

export interface ReceiverQuery {
  text: string;
  chainType: ChainType;
  chainId?: ChainId;
  /** The network that the sending wallet stands on. */
  network?: NetworkRecord;
  /** Resolve names and nothing else. */
  onlyENS?: boolean;
}

/** Nothing for an address that only looks like a name, as EOS accounts with a dot do. */
async function resolveName({ text, chainType, chainId }: ReceiverQuery): Promise<NameServiceTip | null> {
  const resolved = await getAddressFromDomain(text, chainType, chainId).catch((error) => {
    if (isAddress(text, chainType)) return null;
    throw error;
  });
  if (!resolved) return null;
  const { address, serviceName, labelName, backgroundColor } = resolved;
  return {
    type: serviceName.toLowerCase(),
    labelName,
    backgroundColor,
    isContainZWSP: isContainZWSP(text),
    domain: text,
    address,
  };
}

async function lookUpRisk(address: string, network: NetworkRecord): Promise<ReceiverTips['risk']> {
  if (!isAddress(address, network.chainType)) return null;
  const [info] = await api.address.getInfo([{ address, caip2: network.caip2 }]);
  return info && { type: info.type, message: info.message ? tt(info.message) : '' };
}

async function findContract(
  address: string,
  chainType: ChainType,
  network: NetworkRecord,
): Promise<ReceiverTips['contract']> {
  const hasContracts = isEthereum(chainType) || isTron(chainType);
  if (!hasContracts || !isAddress(address, chainType)) return null;
  const isPersonal = isTron(chainType)
    ? await isEOA(address)
    : await createNetworkNode(network).isPersonalAddress(address);
  return isPersonal ? undefined : { type: 'contract', message: t('contract_address_tip') };
}

/** People may leave out the "0x" of an address, nodes and the backend don't know it without. */
export const toFullAddress = (text: string, chainType: ChainType): string =>
  isETHAddress(text) ? addHexPrefix(text, chainType) : text;

/** Finds out about a receiver step by step; a failure ends the search and leaves what was found before. */
export async function checkReceiver(query: ReceiverQuery): Promise<{ tips: ReceiverTips; error?: unknown }> {
  const { chainType, network, onlyENS } = query;
  const text = query.text.trim();
  const tips: ReceiverTips = { risk: null, contract: null, nameService: null };
  try {
    if (await mayBeName(text, chainType)) tips.nameService = await resolveName({ ...query, text });
    const address = toFullAddress(tips.nameService?.address ?? text, chainType);
    if (!onlyENS && network) {
      tips.risk = await lookUpRisk(address, network);
      tips.contract = await findContract(address, chainType, network);
    }
    return { tips };
  } catch (error) {
    return { tips, error };
  }
}

// How the findings are shown

/** Label words that differ from the type. */
export const TIP_TYPE_TEXT_MAP: Record<string, string> = { block: 'blocked' };

const tipColors = { block: '#F45D5D', warning: '#FFBE54', contract: color.info, normal: '#6BC7A1' };

export const isTypedTip = (type: string): type is keyof typeof tipColors => Object.hasOwn(tipColors, type);

export interface DisplayTip {
  type: string;
  label: string;
  color: string;
  message: string;
  /** A name, with what is worth telling of it. */
  name?: NameServiceTip;
}

const colorOf = (type: string) => tipColors[isTypedTip(type) ? type : 'normal'];

/** The findings in the order of their weight. */
export function listDisplayTips({ risk, contract, nameService }: ReceiverTips): DisplayTip[] {
  const tips: DisplayTip[] = [];
  if (risk)
    tips.push({ ...risk, label: TIP_TYPE_TEXT_MAP[risk.type] ?? risk.type, color: colorOf(risk.type) });
  if (contract) tips.push({ ...contract, label: t('contract'), color: tipColors.contract });
  if (nameService) {
    const { type, labelName, backgroundColor, address } = nameService;
    tips.push({
      type,
      label: labelName || type.toUpperCase(),
      color: backgroundColor || colorOf(type),
      message: address,
      name: nameService,
    });
  }
  return tips;
}
