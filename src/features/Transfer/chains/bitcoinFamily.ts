import {
  detectAddressNetwork,
  isLegacyScriptAddress,
  isValidAddress,
  toCashAddress,
} from '@/base/addresses/cashAddress';
import { BigNumber, type Numeric, toBN } from '@/base/math';
import type { BitcoinFamily, EstimateMode, ServedWallet, UnspentAnswer } from '@/chains/bitcoin/family';
import { bitcoinCashClient, litecoinClient } from '@/chains/bitcoin/family';
import { COIN_SIZE, getOutputSize } from '@/chains/bitcoin/helpers';
import { bitcoinClient } from '@/chains/bitcoin/walletServer';
import type { TransferForm } from '@/features/Transfer/useTransferForm';
import { t } from '@/i18n/translate';
import { addressToScript } from '@/native/keyStore/chains/bitcoinAddress';
import type { Amount } from '@/store/models/types';
import { SEGWIT_NONE } from '@/store/wallets/sources';
import type { CoinFields } from '@/wallet/signer/requests';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import type { TransactionParams } from '@/wallet/signRequest/signParams';

/** What the transfer forms of Bitcoin and its forks differ in. */
export interface BitcoinFork {
  symbol: string;
  client: {
    getFeeSize: (wallet: ServedWallet, mode: EstimateMode, outputSize?: number) => Promise<number>;
    getUnspend: (
      wallet: ServedWallet,
      amount: Amount,
      feePrice: Amount,
      outputSize?: number,
    ) => Promise<UnspentAnswer>;
  };
  sign: typeof signFlowService.bitcoinSignTransaction;
  toSignParams: (form: TransferForm, payment: CoinFields) => TransactionParams<BitcoinFamily>;
  findReceiverProblem?: (form: TransferForm) => string | undefined;
  /** The form leads to the setting of an OP_RETURN. */
  hasAdvancedMode?: boolean;
}

const getForkParams = ({ wallet, network }: TransferForm): Partial<TransactionParams<'LITECOIN'>> => ({
  address: wallet.address,
  network: (network.network ?? 'mainnet').toUpperCase(),
  changeAddress: wallet.address,
  segWit: wallet.segWit || SEGWIT_NONE,
});

/** What the payment needs beyond the usual outputs, in bytes; nothing while the receiver is half typed. */
export function getFormOutputSize({ wallet, network, now }: TransferForm): number {
  const { to, data } = now();
  try {
    return getOutputSize(addressToScript(wallet.chainType as BitcoinFamily, network.network, to), data);
  } catch {
    return 0;
  }
}

/** The size that a wallet server names, against one that the coins themselves tell. */
export const findSizeProblem = (feeSize: number, expected: number): string | undefined =>
  feeSize <= 2 * expected ? undefined : t('excessive_feeData');

export const sumCoins = ({ unspents }: UnspentAnswer) =>
  BigNumber.sum(0, ...unspents.map(({ amount }) => String(amount)));

interface Rest {
  /** What the chosen coins hold beyond the amount. */
  left: BigNumber;
  feePrice: Numeric;
  /** Of a transaction with the chosen coins. */
  feeSize: number;
  /** The size that the whole balance was reckoned with: another one would leave a rest. */
  total?: number;
  leastOutput: BigNumber;
}

/**
 * A change that no node relays goes to the miners. When the whole balance is sent, coins that are worth less than their
 * own bytes stay out, and what was left for them goes there too, unless it is worth a change.
 */
export function chooseFee({ left, feePrice, feeSize, total, leastOutput }: Rest) {
  const calcFee = (bytes: number) => toBN(feePrice).times(bytes);
  const isReckoned = total !== undefined && left.gte(calcFee(total));
  const size = isReckoned ? total : feeSize;
  const minerFee = calcFee(size);
  const leastChange =
    total === undefined || isReckoned ? leastOutput : BigNumber.max(leastOutput, calcFee(COIN_SIZE));
  const isWorthless = left.gt(minerFee) && left.minus(minerFee).lt(leastChange);
  return { feeSize: size, minerFee: isWorthless ? left : minerFee };
}

function findCashReceiverProblem({ now, wallet }: TransferForm): string | undefined {
  const { to } = now();
  if (!isValidAddress(to) || detectAddressNetwork(to) !== detectAddressNetwork(wallet.address)) {
    return t('invalid_bch_address');
  }
  // Bitcoin has the same ones, and what goes to one of these is mostly lost.
  if (isLegacyScriptAddress(to)) return t('bch_address_of_bitcoin');
  return toCashAddress(to) === toCashAddress(wallet.address) ? t('duplicate_address') : undefined;
}

export const bitcoinForks: Record<BitcoinFamily, BitcoinFork> = {
  BITCOIN: {
    symbol: 'BTC',
    client: bitcoinClient,
    sign: (...request) => signFlowService.bitcoinSignTransaction(...request),
    toSignParams: ({ wallet, network }, payment): TransactionParams<'BITCOIN'> => ({
      chainType: 'BITCOIN',
      ...payment,
      chainId: network.chainId,
      segWit: wallet.segWit,
    }),
    hasAdvancedMode: true,
  },
  LITECOIN: {
    symbol: 'LTC',
    client: litecoinClient,
    sign: (...request) => signFlowService.litecoinSignTransaction(...request),
    toSignParams: (form, payment) => ({ chainType: 'LITECOIN', ...payment, ...getForkParams(form) }),
  },
  BITCOINCASH: {
    symbol: 'BCH',
    client: bitcoinCashClient,
    sign: (...request) => signFlowService.bitcoincashSignTransaction(...request),
    toSignParams: (form, payment) => ({ chainType: 'BITCOINCASH', ...payment, ...getForkParams(form) }),
    findReceiverProblem: findCashReceiverProblem,
  },
};
