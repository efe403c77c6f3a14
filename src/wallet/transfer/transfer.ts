import { isOmniToken, isUpperCaseEqual } from '@/base/addresses/addresses';
import { type ChainId, genAccountId, parseCaip2FromVelmora } from '@/base/caip2';
import { type ChainType, findByChain, isBitcoin, type WalletChainType } from '@/base/chainTypes';
import type { Numeric } from '@/base/math';
import { setProviderForWallet } from '@/chains/providers/setProvider';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { genAssetTokenId, genWalletId } from '@/store/models/ids';
import type { AssetTokenRecord, NetworkRecord, WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectAssetTokenById, selectSourceData } from '@/store/tokens/tokenSelectors';
import { isSameChain } from '@/store/wallets/walletNetwork';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import type { RouteParams } from '@/ui/navigation/navTarget';
import { toScanner } from '@/ui/navigation/toScanner';
import { color } from '@/ui/theme/color';

/** What is to be sent. What else a link says reaches the transfer form, too, but isn't read there. */
interface Payment {
  chainType: ChainType;
  chainId?: ChainId;
  to?: string;
  /** In whole units. */
  amount?: string;
  memo?: string;
  /** The forms find these out themselves. */
  gas?: Numeric;
  gasPrice?: Numeric;
  symbol?: string;
}

/** What a caller asks for. */
export interface TransferRequest extends Payment {
  contractAddress: string;
  from?: string;
  /** The page that asks. */
  pageFrom: string;
}

/** What a transfer form receives. */
export interface TransferPayParams extends Payment {
  selectedWallet: WalletRecord;
  selectedAssetToken: AssetTokenRecord;
  from: string;
  decimal: number;
}

export function getWallet(chainType: ChainType, address: string | undefined): WalletRecord {
  const wallet = address ? selectWalletById(genWalletId(chainType, address)) : null;
  if (!wallet) throw new Error(t('can_not_find_wallet'));
  return wallet;
}

export function getWalletAndAssetToken(
  chainId: ChainId | undefined,
  chainType: ChainType,
  contractAddress: string,
  from: string | undefined,
  /** Whether a token will do that only the backend lists. */
  isListEnough = false,
): { selectedAssetToken: AssetTokenRecord; selectedWallet: WalletRecord } {
  const selectedWallet = getWallet(chainType, from);
  const { address } = selectedWallet;
  const network = selectNetworkByWallet(selectedWallet);
  const findListed = () => {
    const named = chainId === undefined ? null : parseCaip2FromVelmora({ chainId, chainType });
    const caip2 = named ?? network.caip2;
    const listed = selectSourceData(genAccountId(caip2, address)).find((token) =>
      isUpperCaseEqual(token.address, contractAddress),
    );
    return listed as AssetTokenRecord | undefined;
  };
  const selectedAssetToken =
    selectAssetTokenById(
      genAssetTokenId({
        chainId: chainId ?? network.chainId,
        chainType,
        walletAddress: address,
        tokenAddress: contractAddress,
      }),
    ) ?? (isListEnough ? findListed() : undefined);
  if (!selectedAssetToken) throw new Error(t('can_not_find_asset'));
  return { selectedAssetToken, selectedWallet };
}

const routes = {
  BITCOIN: 'TransferBitcoin',
  ETHEREUM: 'TransferEthereum',
  EOS: 'TransferEos',
  COSMOS: 'TransferCosmos',
  LITECOIN: 'TransferLitecoin',
  TRON: 'TransferTron',
  BITCOINCASH: 'TransferBitcoinCash',
  NERVOS: 'TransferNervos',
  KUSAMA: 'TransferKusama',
  POLKADOT: 'TransferPolkadot',
  FILECOIN: 'TransferFilecoin',
  TEZOS: 'TransferTezos',
} as const satisfies Record<WalletChainType, keyof RouteParams>;

const getRoute = (chainType: ChainType, contractAddress: string) =>
  isBitcoin(chainType) && isOmniToken(contractAddress)
    ? 'TransferBitcoinOmni'
    : findByChain(routes, chainType);

/** The form sends on the wallet's network: a request for another one must not end there. */
function checkNetwork(chainId: ChainId | undefined, network: NetworkRecord): void {
  if (chainId !== undefined && !isSameChain(chainId, network.chainId))
    throw new Error(t('network_not_match'));
}

/** Opens the transfer form of the token's chain. */
export function handleTransferSend(
  request: TransferRequest,
  operation: 'navigate' | 'replace' = 'navigate',
): void {
  const { pageFrom, ...asked } = request;
  const { chainId, chainType, contractAddress } = asked;
  try {
    const found = getWalletAndAssetToken(chainId, chainType, contractAddress, asked.from);
    const { selectedWallet, selectedAssetToken } = found;
    const { symbol, decimal } = selectedAssetToken;
    const screen = getRoute(chainType, contractAddress);
    if (!screen) throw new Error(t('can_not_find_wallet'));
    const network = selectNetworkByWallet(selectedWallet);
    checkNetwork(chainId, network);
    setProviderForWallet(selectedWallet);

    const payParams: TransferPayParams = { ...asked, ...found, from: selectedWallet.address, decimal };
    track('transfer_send_form', {
      chainType,
      from: pageFrom,
      symbol,
      caip2: network.caip2,
      actionType: 'view',
    });
    NavigationService[operation]({
      screen,
      passProps: {
        subTitle: network.chainName,
        subTitleColor: { color: color.t13 },
        payParams,
        chainType,
        symbol,
      },
    });
  } catch (error) {
    showAlert('', (error as Error).message);
  }
}

export const handleOfflineSend = (): void => void toScanner({ from: 'OfflineSend' });

export function handleReceive(wallet: WalletRecord, token: AssetTokenRecord): void {
  const passProps = { selectedWallet: wallet, selectedAssetToken: token, receivedToken: token };
  NavigationService.navigate({ screen: 'WalletReceive', passProps });
}
