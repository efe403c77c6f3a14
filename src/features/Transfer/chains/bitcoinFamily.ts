import { detectAddressNetwork, isValidAddress, toCashAddress } from '@/base/addresses/cashAddress';
import type { BitcoinFamily, EstimateMode, ServedWallet, UnspentAnswer } from '@/chains/bitcoin/family';
import { bitcoinCashClient, litecoinClient } from '@/chains/bitcoin/family';
import { bitcoinClient } from '@/chains/bitcoin/walletServer';
import type { TransferForm } from '@/features/Transfer/useTransferForm';
import { t } from '@/i18n/translate';
import type { Amount } from '@/store/models/types';
import { SEGWIT_NONE } from '@/store/wallets/sources';
import type { CoinFields } from '@/wallet/signer/requests';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import type { TransactionParams } from '@/wallet/signRequest/signParams';

/** What the transfer forms of Bitcoin and its forks differ in. */
export interface BitcoinFork {
  symbol: string;
  client: {
    getFeeSize: (wallet: ServedWallet, mode: EstimateMode) => Promise<number>;
    getUnspend: (wallet: ServedWallet, amount: Amount, feePrice: Amount) => Promise<UnspentAnswer>;
  };
  sign: typeof signFlowService.bitcoinSignTransaction;
  toSignParams: (form: TransferForm, payment: CoinFields) => TransactionParams<BitcoinFamily>;
  findReceiverProblem?: (form: TransferForm) => string | undefined;
  /** The form leads to the setting of an OP_RETURN. */
  hasAdvancedMode?: boolean;
}

const getForkParams = ({ wallet, network }: TransferForm) => ({
  address: wallet.address,
  network: (network.network ?? 'mainnet').toUpperCase(),
  changeAddress: wallet.address,
  segWit: wallet.segWit || SEGWIT_NONE,
});

function findCashReceiverProblem({ now, wallet }: TransferForm): string | undefined {
  const { to } = now();
  if (!isValidAddress(to) || detectAddressNetwork(to) !== detectAddressNetwork(wallet.address)) {
    return t('invalid_bch_address');
  }
  return toCashAddress(to) === toCashAddress(wallet.address) ? t('duplicate_address') : undefined;
}

export const bitcoinForks: Record<BitcoinFamily, BitcoinFork> = {
  BITCOIN: {
    symbol: 'BTC',
    client: bitcoinClient,
    sign: (...request) => signFlowService.bitcoinSignTransaction(...request),
    toSignParams: ({ wallet, network }, payment) => ({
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
