import { type ChainType, chainTypes, isBitcoinLike, isEos, isNervos } from '@/base/chainTypes';
import { TORVI_WALLET_TYPES } from '@/features/HardWallet/applets';
import {
  deriveAccount,
  externalAddress,
  openMnemonic,
  signMessage,
  signTransaction,
} from '@/native/keyStore/chains';
import type { Account, TxOutputs } from '@/native/keyStore/chains/types';
import { encryptXpub, readXpubSettings } from '@/native/keyStore/xpub';
import { decodeMessage, type Message, type MessageInput, type MessageName } from '@/wallet/hardware/messages';

export type Answer = { [Name in MessageName]: [name: Name, fields: MessageInput<Name>] }[MessageName];

/** A request's fields; those of a transaction or message come in a message of their own. */
export interface Fields {
  [field: string]: unknown;
  chainType: ChainType;
  path?: string;
  network?: string;
  isSegWit?: unknown;
  segWit?: string;
  input?: Message<'google.protobuf.Any'>;
}

export const appletOf = (chainType: ChainType): string =>
  TORVI_WALLET_TYPES.find((row) => row.chainType === chainType)?.appletName ?? '';

const readInput = ({ input }: Fields): Record<string, unknown> =>
  input ? decodeMessage(input.type_url as MessageName, input.value) : {};

const outputNames: Partial<Record<ChainType, MessageName>> = {
  ETHEREUM: 'ethapi.EthTxOutput',
  BITCOIN: 'btcapi.BtcTxOutput',
  LITECOIN: 'btcforkapi.BtcForkTxOutput',
  BITCOINCASH: 'btcforkapi.BtcForkTxOutput',
  EOS: 'eosapi.EosTxOutput',
  COSMOS: 'cosmosapi.CosmosTxOutput',
  TRON: 'tronapi.TronTxOutput',
  NERVOS: 'nervosapi.CkbTxOutput',
  KUSAMA: 'substrateapi.SubstrateTxOut',
  POLKADOT: 'substrateapi.SubstrateTxOut',
  FILECOIN: 'filecoinapi.FilecoinTxOutput',
  TEZOS: 'tezosapi.TezosTxOutput',
};

/** The key store's answers in the fields of the device's messages, where these differ. */
function toOutput(chainType: ChainType, signed: unknown): object {
  switch (chainType) {
    case chainTypes.ETHEREUM: {
      const { sign, hash } = signed as TxOutputs['ETHEREUM'];
      return { signature: sign, txHash: hash };
    }
    case chainTypes.EOS:
      return { transMultiSigns: signed };
    case chainTypes.COSMOS:
      return { signature: (signed as TxOutputs['COSMOS']).sign };
    case chainTypes.TRON:
      return { signature: (signed as TxOutputs['TRON']).signatures[0] };
    default:
      return signed as object;
  }
}

/** The device's keys, which never leave it. */
export function openKeys(phrase: string) {
  const opening = openMnemonic(phrase);
  const xpubSettings = readXpubSettings();

  const derive = async ({ chainType, path, network, isSegWit, segWit }: Fields, kind = segWit) =>
    deriveAccount(await opening, {
      chainType,
      path,
      network,
      segWit: isSegWit ? 'P2WPKH' : (kind ?? 'NONE'),
    });

  const describe = (account: Account): Answer => {
    const { chainType, path, address, publicKeys = [], xpub } = account;
    if (isEos(chainType)) {
      const keys = publicKeys.map((key) => ({ ...key, path }));
      return ['api.EosWallet', { chainType, address, publicKeys: keys }];
    }
    if (!isBitcoinLike(chainType) && !isNervos(chainType))
      return ['api.AddressResult', { path, chainType, address }];
    const encXPub = encryptXpub(xpub, xpubSettings);
    return [
      'api.BitcoinWallet',
      { path, chainType, address, encXPub, externalAddress: externalAddress(account, 1) },
    ];
  };

  return {
    readAccount: async (fields: Fields): Promise<Answer> => describe(await derive(fields)),
    async readPublicKey(fields: Fields): Promise<Answer> {
      const account = await derive(fields);
      if (isEos(account.chainType)) return describe(account);
      const { path, chainType, publicKey } = account;
      return ['api.PubKeyResult', { path, chainType, pubKey: publicKey }];
    },
    readSubAddress: async (fields: Fields): Promise<Answer> => [
      'api.ExternalAddress',
      externalAddress(await derive(fields), Number(fields.externalIdx)),
    ],
    async signTransaction(fields: Fields): Promise<Answer> {
      const { chainType } = fields;
      const input = readInput(fields);
      const account = await derive(fields, input.segWit as string | undefined);
      const { transactions } = input as { transactions?: { chainId: string }[] };
      const chainId = transactions?.[0]?.chainId;
      const signed = signTransaction(await opening, account, {
        ...input,
        ...(chainId && { chainId }),
      } as never);
      return [outputNames[chainType], toOutput(chainType, signed)] as Answer;
    },
    async signMessage(fields: Fields): Promise<Answer> {
      const { chainType } = fields;
      const input = readInput(fields);
      const { message, data, pubkey, isPersonalSign, isHex } = input;
      const kind = isPersonalSign ? 'personal' : 'typed';
      const request = { ...input, kind, value: message, data: data ?? message, publicKey: pubkey, isHex };
      const signature = signMessage(await opening, await derive(fields), request as never);
      const names = {
        ETHEREUM: 'ethapi.EthMessageOutput',
        EOS: 'eosapi.EosMessageOutput',
        TRON: 'tronapi.TronMessageOutput',
      };
      return [names[chainType as 'ETHEREUM'], { signature }] as Answer;
    },
  };
}

export type DeviceKeys = ReturnType<typeof openKeys>;
