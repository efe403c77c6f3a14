import { toCashAddress } from '@/base/addresses/cashAddress';
import type { WalletChainType } from '@/base/chainTypes';
import { addHexPrefix } from '@/base/format/numbers';
import type { DeviceMessage, DeviceTransaction } from '@/wallet/hardware/device';
import type { HWDisplayTexts } from './deviceTexts';
import type { MessageChainType } from './requests';
import type { SealedMessageOf, SealedTransactionOf } from './sealed';

/** Cosmos needs the device's public key first. */
type DeviceChainType = Exclude<WalletChainType, 'COSMOS'>;

const takeInput = <Input>({ input }: { input: Input }): Input => input;

const transactionInputs: {
  [Chain in DeviceChainType]: (
    sealed: SealedTransactionOf<Chain>,
    texts: HWDisplayTexts,
  ) => DeviceTransaction<Chain>;
} = {
  ETHEREUM({ input: { gasPrice, type, accessList, ...input } }) {
    return {
      ...input,
      ...(type !== undefined && { type: String(type) }),
      ...(gasPrice && { gasPrice }),
      accessList: accessList as DeviceTransaction<'ETHEREUM'>['accessList'],
    };
  },
  BITCOIN({ input }) {
    const { to, amount, fee, outputs, internalUsed, segWit, protocol, extra } = input;
    const coins = { unspents: outputs, changeAddressIndex: internalUsed + 1 };
    return { to, amount, fee, ...coins, segWit, protocol, extra };
  },
  EOS: ({ input: { transactions, chainId } }, texts) => ({
    transactions: transactions.map((entry) => ({ ...entry, ...texts, chainId })),
  }),
  LITECOIN: takeInput,
  // Older devices know no addresses that say they take tokens.
  BITCOINCASH: ({ input }) => ({ ...input, to: toCashAddress(input.to) }),
  TRON: takeInput,
  NERVOS: takeInput,
  KUSAMA: takeInput,
  POLKADOT: takeInput,
  FILECOIN: takeInput,
  TEZOS: takeInput,
};

/** The transaction as the hardware wallet takes it. */
export const formatHWSignTxInput = <Chain extends DeviceChainType>(
  sealed: SealedTransactionOf<Chain>,
  texts: HWDisplayTexts,
): DeviceTransaction<Chain> => transactionInputs[sealed.chainType](sealed, texts);

const messageInputs: {
  [Chain in MessageChainType]: (sealed: SealedMessageOf<Chain>) => DeviceMessage<Chain>;
} = {
  ETHEREUM({ kind, input: { data, isHex } }) {
    // The device knows bytes by their prefix alone.
    return { message: isHex ? addHexPrefix(data) : data, isPersonalSign: kind !== 'typedData' };
  },
  EOS: ({ input: { data, isHex, publicKey } }) => ({ data, isHex, pubkey: publicKey }),
  TRON: ({ input: { value, ...kind } }) => ({ message: value, ...kind }),
};

/** The message as the hardware wallet takes it. */
export const formatHWSignMsgInput = <Chain extends MessageChainType>(
  sealed: SealedMessageOf<Chain>,
): DeviceMessage<Chain> => messageInputs[sealed.chainType](sealed);
