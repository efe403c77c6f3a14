import type { WalletChainType } from '@/base/chainTypes';
import type { PreviewParams, SignParams } from '@/wallet/signRequest/signRequest';
import {
  describeBitcoinLike,
  describeCosmos,
  describeEos,
  describeEthereum,
  describeFilecoin,
  describeNervos,
  describeSubstrate,
  describeTezos,
  describeTron,
  type HWDisplayTexts,
} from './deviceTexts';
import { type Check, checkEos, checkEthereum, checkFields } from './inputChecks';
import {
  forKeyStore,
  formatBitcoin,
  formatCoinInput,
  formatCosmos,
  formatEos,
  formatEthereum,
  formatEthereumInput,
  formatExtra,
  formatForkInput,
  getTronRawData,
} from './inputFormats';

/** How the transactions of a chain type are signed. */
interface ChainSigning {
  /** What is checked before the signature. */
  check: (isOnline: boolean, signParams: SignParams, previewParams: PreviewParams) => Check;
  /** The transaction as the key store takes it. */
  toKeyStore: (signParams: SignParams) => object;
  /** The transaction as the hardware wallet takes it; nothing for a chain that it signs otherwise. */
  toDevice: (signParams: SignParams, displayTexts: object) => object | undefined;
  /** What the hardware wallet shows besides receiver and sender. */
  describe: (signParams: SignParams, previewParams: PreviewParams) => Partial<HWDisplayTexts>;
}

/** For chains whose input is the same for both signers. */
const withInput = (getInput: (signParams: SignParams) => unknown) => ({
  toKeyStore: (signParams: SignParams) => forKeyStore(signParams, signParams.fileId, getInput(signParams)),
  toDevice: (signParams: SignParams) => getInput(signParams) as object,
});

const withBuiltInput = withInput(({ input }) => input);

const bitcoinFork: ChainSigning = {
  check: checkFields('from', 'password'),
  toKeyStore: (signParams) =>
    forKeyStore(signParams, signParams.fileId, {
      ...formatForkInput(signParams),
      network: signParams.network,
    }),
  toDevice: formatForkInput,
  describe: describeBitcoinLike,
};

const substrate: ChainSigning = {
  check: checkFields('from', 'password'),
  ...withBuiltInput,
  describe: describeSubstrate,
};

export const chainSigning: Record<WalletChainType, ChainSigning> = {
  ETHEREUM: {
    check: checkEthereum,
    toKeyStore: formatEthereum,
    toDevice: (signParams) => ({
      ...formatEthereumInput(signParams),
      gasLimit: String(signParams.gas),
      ...(signParams.gasPrice && { gasPrice: String(signParams.gasPrice) }),
    }),
    describe: describeEthereum,
  },
  BITCOIN: {
    check: checkFields('from', 'password'),
    toKeyStore: formatBitcoin,
    toDevice: (signParams) => ({
      ...formatCoinInput(signParams),
      extra: formatExtra(signParams.extra),
      protocol: signParams.protocol ?? 'BITCOIN',
    }),
    describe: describeBitcoinLike,
  },
  LITECOIN: bitcoinFork,
  BITCOINCASH: bitcoinFork,
  EOS: {
    check: checkEos,
    toKeyStore: formatEos,
    toDevice: (signParams, displayTexts) => {
      const chainId = String(signParams.chainId);
      const transactions = (signParams.transactions ?? []) as object[];
      return { transactions: transactions.map((entry) => ({ ...entry, ...displayTexts, chainId })) };
    },
    describe: describeEos,
  },
  COSMOS: {
    check: checkFields('from', 'password'),
    toKeyStore: formatCosmos,
    toDevice: () => undefined,
    describe: describeCosmos,
  },
  TRON: {
    check: checkFields('password'),
    ...withInput((signParams) => ({ rawData: getTronRawData(signParams) })),
    describe: describeTron,
  },
  NERVOS: { check: checkFields('password'), ...withBuiltInput, describe: describeNervos },
  KUSAMA: substrate,
  POLKADOT: substrate,
  FILECOIN: { check: checkFields(), ...withBuiltInput, describe: describeFilecoin },
  TEZOS: {
    check: checkFields(),
    ...withInput(({ operationBytes }) => ({ rawData: operationBytes })),
    describe: describeTezos,
  },
};
