/*
 * Reads an account's NFTs from two sources: the wallet server lists collections and describes
 * items, while the chain itself confirms who owns an item. NftService binds an account to a
 * network and sends each question to one of the two. Server requests pass through NftProvider;
 * ownership checks are encoded by NftABI and sent as eth_call. A service made with onlyOnChain has
 * no provider, so its server methods reject while the ownership checks work.
 */
import { is } from '@/base/is';
import { isHexString } from '@/chains/ethereum/callData';
import { jsonrpc } from '@/services/http/client';
import { ethRpcClient } from '@/services/http/ethRpcClient';
import { getWalletHost } from '@/services/http/hosts';
import { type AbiMethod, NftABI } from './NftABI';

/**
 * ercType is compared with these values exactly, whereas abiMethod.standard is put in capitals
 * first.
 */
export const ABIStand = { ERC721: 'ERC721', ERC1155: 'ERC1155', NONE: 'NONE' } as const;

/** A collection with the items that the account owns; pages get the server's other fields too. */
export interface NftContract {
  contractAddress: string;
  ercType: string;
  abiMethod?: AbiMethod;
  name?: string;
  symbol?: string;
  marketplaceIds?: unknown;
}

export interface NftItem {
  contractAddress: string;
  tokenId: string;
  caip2?: string;
  name?: string;
  contentType?: string;
  contentUri?: string;
  priceUnit?: string;
  finalPriceInfo?: unknown;
}

interface MarketplaceRecord {
  id: string;
  name: string;
  url: string;
  logoUrl: string;
}

interface ContractList {
  nftContractList?: NftContract[];
  marketplaceMap?: Record<string, MarketplaceRecord>;
}

/**
 * The balance is counted for ERC1155 alone. Checks that ask for an owner report 0 even when
 * isOwner is true, so 0 does not mean that the item is not owned.
 */
export interface Ownership {
  isOwner: boolean;
  balance: number;
}

export class Address {
  constructor(private readonly text: string) {}

  val(): string {
    return this.text;
  }
}

export class Account {
  private constructor(readonly currentAddress: Address) {}

  static fromWalletAddress(address: string): Account {
    return new Account(new Address(address));
  }
}

export class NftMarketplace {
  constructor(
    readonly id: string,
    readonly name: string,
    readonly urlTemplate: string,
    readonly logoUrl: string,
  ) {}

  /** The NFT's page; ids come from outside and stay one part of the path each. */
  buildNftUrl({ contractAddress, tokenId }: Pick<NftItem, 'contractAddress' | 'tokenId'>): string {
    // Replacer functions keep a "$&" in an id from being read as a replacement pattern. Encoding
    // turns the id "a/b" into "a%2Fb", so it cannot add a path segment.
    return this.urlTemplate
      .replace('$contractAddress', () => encodeURIComponent(contractAddress))
      .replace('$tokenId', () => encodeURIComponent(tokenId));
  }
}

/** What the wallet server knows about NFTs. */
export class NftProvider {
  constructor(
    private readonly nftHost: string,
    private readonly client: Pick<typeof jsonrpc, 'get'>,
  ) {}

  /**
   * The server takes its named parameters as one object inside an array.
   */
  private call<Result>(method: string, params: object) {
    return this.client.get<Result | null | undefined>(`${this.nftHost}/jsonrpc`, method, [params]);
  }

  async getUserContracts(accountAddress: string, caip2: string): Promise<ContractList> {
    const answer = await this.call<ContractList>('wallet.getNftContractList', { accountAddress, caip2 });
    // A null answer counts as an account without NFTs, not as a failure.
    return answer ?? { nftContractList: [], marketplaceMap: {} };
  }

  async getUserNft(accountAddress: string, caip2: string, contractAddress: string, tokenId: string) {
    const params = { accountAddress, caip2, tokenId, contractAddress };
    return (await this.call<Partial<NftItem>>('wallet.getNftInfo', params)) || {};
  }
}

/**
 * Also the answer for an unknown ercType, which is given without asking the chain.
 */
const NOT_OWNER: Ownership = { isOwner: false, balance: 0 };
/**
 * What eth_call returns when there is no data, for instance from an address without a contract.
 */
const EMPTY_ANSWER = '0x';

/**
 * Simulates the call against the latest block; no transaction is sent and no signature is needed.
 */
const callContract = (to: string, data: string) =>
  ethRpcClient.request<string>('eth_call', [{ to, data }, 'latest']);

/** The NFTs of one account on one network. */
export class NftService {
  constructor(
    private readonly account: Account,
    private readonly caip2: string,
    private readonly provider?: NftProvider,
  ) {}

  /** With the app's own server. */
  static forWallet(address: string, caip2: string): NftService {
    const provider = new NftProvider(getWalletHost(), jsonrpc);
    return new NftService(Account.fromWalletAddress(address), caip2, provider);
  }

  /** For the checks that ask the chain alone. */
  static onlyOnChain(account: Account, caip2: string): NftService {
    return new NftService(account, caip2);
  }

  private get owner(): string {
    return this.account.currentAddress.val();
  }

  /**
   * The callers are async, so this throw reaches their users as a rejected promise.
   */
  private get server(): NftProvider {
    if (!this.provider) throw new Error('This service asks the chain alone');
    return this.provider;
  }

  async getUserContracts(): Promise<{ contracts: NftContract[]; marketplaces: NftMarketplace[] }> {
    const { nftContractList, marketplaceMap } = await this.server.getUserContracts(this.owner, this.caip2);
    // Absent lists become empty ones. Marketplaces whose url is not http or https are dropped
    // here, before a link can be built from them.
    return {
      contracts: nftContractList ?? [],
      marketplaces: Object.values(marketplaceMap ?? {})
        .filter(({ url }) => is.httpOrHttps(url))
        .map(({ id, name, url, logoUrl }) => new NftMarketplace(id, name, url, logoUrl)),
    };
  }

  async getUserNft(contractAddress: string, tokenId: string): Promise<Partial<NftItem>> {
    return this.server.getUserNft(this.owner, this.caip2, contractAddress, tokenId);
  }

  async verifyNftOwnership(nft: NftItem, contract: NftContract): Promise<Ownership> {
    const { abiMethod, ercType } = contract;
    // Must come first: a contract with its own ownerOf signature is asked through that, whatever
    // its ercType says.
    if (abiMethod?.standard?.toUpperCase() === ABIStand.NONE && abiMethod.functions?.ownerOf) {
      const { result } = NftABI.encodeNonStandOwnerOf(nft, abiMethod);
      return this.verifyNftOwnerForData(nft.contractAddress, result);
    }
    if (ercType === ABIStand.ERC1155) {
      const balance = await this.getBalanceOfNft(nft, contract);
      return { isOwner: balance > 0, balance };
    }
    if (ercType === ABIStand.ERC721) {
      return this.verifyNftOwnerForData(nft.contractAddress, NftABI.encodeOwnerOf({ nft }).result);
    }
    return NOT_OWNER;
  }

  /** Asks the contract with a ready call for the owner. */
  async verifyNftOwnerForData(contractAddress: string, data: string): Promise<Ownership> {
    const answer = await callContract(contractAddress, data);
    // An address fills the last 20 bytes of a 32-byte word, so the last 40 hexadecimal digits are
    // the owner and the 24 before them are padding. An answer such as "0x" does not match and
    // means not the owner. Letter case is ignored, as it only carries a checksum.
    const [owner] = /[0-9a-f]{40}$/i.exec(answer ?? '') ?? [];
    const isOwner = owner !== undefined && `0x${owner}`.toLowerCase() === this.owner.toLowerCase();
    return { isOwner, balance: 0 };
  }

  async getBalanceOfNft(nft: NftItem, { ercType }: Pick<NftContract, 'ercType'>): Promise<number> {
    // Other kinds have no balance per token id, which is what this call asks for.
    if (ercType !== ABIStand.ERC1155) throw new Error('NFT ERC type not supported');
    const { result } = NftABI.encodeBalanceOf({ nft, owner: this.owner });
    const answer = await callContract(nft.contractAddress, result);
    // Number("0x") would be NaN, so an empty or unreadable answer counts as 0. A word that ends in
    // 05 after zeros gives 5.
    return !isHexString(answer) || answer === EMPTY_ANSWER ? 0 : Number(answer);
  }
}
