import { isETHAddress, toChecksumAddress } from '@/base/addresses/addresses';
import { cashPrefix, isCashAddress } from '@/base/addresses/cashAddress';
import { type ChainType, chainTypes } from '@/base/chainTypes';
import { CASE_IDS } from '@/base/codes/caseIds';
import { readQuery, withoutQuery, writeQuery } from '@/base/codes/query';
import { ADDRESS_BCH, ADDRESS_BTC, ADDRESS_ETH } from '@/base/constants';

export interface UrlSchemeParts {
  protocol?: string;
  userCaseId?: string;
  subUserCaseId?: string;
  targetAddress?: string;
  chainId?: number | string | null;
  contractFunction?: string;
  params?: Record<string, unknown>;
}

const isGiven = (value: unknown) => value !== undefined && value !== null && value !== '';

/** Writes a URI that `Scheme` reads. A native asset needs no `contractAddress`: it is removed from `params`. */
export function encodeUrlScheme({
  protocol = 'ethereum',
  userCaseId,
  subUserCaseId,
  targetAddress,
  chainId,
  contractFunction,
  params = {},
}: UrlSchemeParts): string {
  if ([ADDRESS_ETH, ADDRESS_BTC, ADDRESS_BCH].includes(params.contractAddress as string)) {
    delete params.contractAddress;
  }
  return [
    `${protocol}:`,
    userCaseId && userCaseId !== CASE_IDS.pay.id ? `${userCaseId}-` : '',
    subUserCaseId ? `${subUserCaseId}-` : '',
    targetAddress ? toChecksumAddress(targetAddress, protocol.toUpperCase()) : '',
    isGiven(chainId) ? `@${chainId}` : '',
    contractFunction ? `/${contractFunction}` : '',
    `?${writeQuery(params)}`,
  ].join('');
}

/** The protocols in the order in which they are tried, and how the target of each begins. */
const protocols: { name: RegExp; chainType: ChainType; target: RegExp }[] = [
  { name: /^bitcoin:/i, chainType: chainTypes.BITCOIN, target: /^[a-z\d]+/i },
  { name: /^(bitcoincash|bchtest):/i, chainType: chainTypes.BITCOINCASH, target: /^[a-z\d]+/i },
  { name: /^ethereum:/i, chainType: chainTypes.ETHEREUM, target: /^0x[\da-f]{40}/i },
  { name: /^eos:/i, chainType: chainTypes.EOS, target: /^[a-z1-5.]{1,11}[a-z1-5]/i },
  { name: /^cosmos:/i, chainType: chainTypes.COSMOS, target: /^cosmos[a-z\d]+/i },
];

const knownCases: string[] = Object.values(CASE_IDS).map(({ id }) => id);
const casesWithTarget: string[] = [CASE_IDS.pay.id, CASE_IDS.sign.id];

/** A typing mistake in an address of mixed case shows in its checksum, which the canonical form would hide. */
function toTarget(text: string, chainType: ChainType): string | undefined {
  if (chainType === chainTypes.ETHEREUM) {
    const address = text.replace(/^0x/i, '0x');
    return isETHAddress(address) ? toChecksumAddress(address, chainType) : undefined;
  }
  return chainType === chainTypes.BITCOINCASH && isCashAddress(text) ? cashPrefix(text) : text;
}

/**
 * One URI of the app: protocol ":" [user case "-"] [sub case "-"] [target] ["@" chain id] ["/" function]
 * "?" query. It comes from outside, so a target that may be cut off or mistyped makes the whole URI invalid.
 */
export class Scheme {
  originUrl: string;
  protocol = '';
  chainType: ChainType | undefined;
  userCaseId = '';
  subUserCaseId = '';
  targetAddress = '';
  chainId: string | undefined;
  contractFunction: string | undefined;
  params: Record<string, string> = {};
  invalid = true;

  constructor(url?: string | null) {
    this.originUrl = url ?? '';
    this.decodeScheme(this.originUrl);
  }

  decodeScheme(url: string): void {
    const text = url.trim();
    const kind = protocols.find(({ name }) => name.test(text));
    if (!kind) return;

    let rest = withoutQuery(text.slice(text.indexOf(':') + 1));
    const take = (pattern: RegExp): string | undefined => {
      const [found, part = found] = rest.match(pattern) ?? [];
      if (found) rest = rest.slice(found.length);
      return part;
    };

    const protocol = text.slice(0, text.indexOf(':'));
    this.protocol = /^bchtest$/i.test(protocol) ? 'bitcoincash' : protocol;
    this.chainType = kind.chainType;
    this.userCaseId = take(/^([a-z_]+)-/i) ?? CASE_IDS.pay.id;
    this.subUserCaseId = take(/^([a-z_]+)-/i) ?? '';

    const written = take(kind.target);
    const isWhole = !written || !/^[a-z\d.]/i.test(rest);
    const target = written && toTarget(written, kind.chainType);
    this.targetAddress = target || written || '';

    this.chainId = take(/^@(\d+)/);
    const isEthereum = kind.chainType === chainTypes.ETHEREUM;
    if (isEthereum) this.contractFunction = take(/^\/(\w+)/);
    // Without its chain or function the URI would pay something else.
    const hasUnreadPart = isEthereum && /[@/]/.test(rest);
    this.params = readQuery(text);

    this.invalid =
      !isWhole ||
      hasUnreadPart ||
      Boolean(written && !target) ||
      (this.contractFunction !== undefined && this.contractFunction !== 'transfer') ||
      !knownCases.includes(this.userCaseId) ||
      (casesWithTarget.includes(this.userCaseId) && !this.targetAddress);
  }
}
