import { isOmniToken, isUpperCaseEqual } from '@/base/addresses/addresses';
import { genAccountId, parseCaip2FromVelmora } from '@/base/caip2';
import { type ChainType, chainTypes } from '@/base/chainTypes';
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
import { toScanner } from '@/ui/navigation/toScanner';
import { color } from '@/ui/theme/color';

type ChainId = NetworkRecord['chainId'];

/** What a caller asks to be sent; further members reach the transfer form unchanged. */
export interface TransferRequest {
  chainType: ChainType;
  chainId?: ChainId;
  contractAddress: string;
  from?: string;
  /** The page that asks. */
  pageFrom: string;
  to?: string;
  /** In whole units. */
  amount?: string;
  memo?: string;
  gas?: string;
  gasPrice?: string;
  symbol?: string;
  [member: string]: unknown;
}

/** What a transfer form receives. */
export interface TransferPayParams extends Omit<TransferRequest, 'pageFrom'> {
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

function getTransferRoute(chainType: ChainType, contractAddress: string): string {
  if (chainType === chainTypes.BITCOINCASH) return 'TransferBitcoinCash';
  if (chainType === chainTypes.BITCOIN && isOmniToken(contractAddress)) return 'TransferBitcoinOmni';
  return `Transfer${chainType.charAt(0)}${chainType.slice(1).toLowerCase()}`;
}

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
      screen: getTransferRoute(chainType, contractAddress),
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
