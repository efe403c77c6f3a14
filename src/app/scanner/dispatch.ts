import { handleUrl } from '@/app/links/deepLinkRouter';
import { runUserCase, userCaseTask } from '@/app/links/userCases';
import { isBTCAddress, isLTCAddress, isUpperCaseEqual } from '@/base/addresses/addresses';
import { isValidPrivatekey } from '@/base/addresses/bitcoinFormat';
import { getChainTypeByAddress, isAddress } from '@/base/chains';
import { type ChainType, chainTypes, isBitcoin, isOldTcChain, isTron } from '@/base/chainTypes';
import { CASE_IDS } from '@/base/codes/caseIds';
import { parseScheme } from '@/base/codes/offlineSigning';
import { encodeUrlScheme, Scheme, type UrlSchemeParts } from '@/base/codes/scheme';
import { isBtcPrivateKey, isEthPrivateKey } from '@/base/privateKeys';
import {
  decodeIbanScheme,
  type IbanScheme,
  isEthKeystore,
  isMnemonic,
  isOrder,
  isValidURL,
} from '@/base/validators';
import { DAppFlowRegistry } from '@/features/Dapp/flows/DAppFlowRegistry';
import { handleMigrateFromQR, isMigrateV1 } from '@/features/Wallet/import/previousVersion';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { DEEPLINKS } from '@/store/dapps/constants';
import type { AssetTokenRecord, NetworkRecord, WalletRecord } from '@/store/models/types';
import { selectDefaultNetworkByEnv } from '@/store/networks/networkSelectors';
import {
  selectAssetTokensByChain,
  selectAssetTokensByWallet,
  selectMainAssetTokenByWallet,
} from '@/store/tokens/tokenSelectors';
import { selectWalletsByChain } from '@/store/wallets/walletSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { handleTransferSend } from '@/wallet/transfer/transfer';
import { isWalletConnectLink } from '@/wallet/walletConnect/links';
import { navigationToWalletConnect } from '@/wallet/walletConnect/navigationToWalletConnect';

export interface Choice {
  title: string;
  run: () => void;
}

/** For whom a text was scanned. */
export interface Scan {
  from?: string;
  wallet: WalletRecord;
  network: NetworkRecord;
  /** Lets the user choose what to do. */
  choose: (choices: Choice[]) => void;
}

type Params = Record<string, unknown>;

const closeScanner = () => NavigationService.pop();

/** Writes what was recognised as a URI of the app, which then goes the way of every scanned URI. */
const handleAgain = (parts: UrlSchemeParts, scan: Scan) => handleScheme(encodeUrlScheme(parts), scan);

const toProtocol = (chainType: ChainType) => chainType.toLowerCase();

function openPlainText(text: string, { from }: Scan, title = ''): void {
  track('scan_result', { scheme: 'PlainText', from });
  NavigationService.navigate({ screen: 'QRCodePlantText', passProps: { title, text } });
}

function showPlainText(text: string, scan: Scan, title?: string): void {
  closeScanner();
  openPlainText(text, scan, title);
}

function importKey(subUserCaseId: string, value: string, chainType: ChainType, scan: Scan): void {
  const userCaseId = CASE_IDS.importWallet.id;
  handleAgain({ protocol: toProtocol(chainType), userCaseId, subUserCaseId, params: { value } }, scan);
}

// Addresses

const findWallet = (chainType: ChainType, { wallet }: Scan): WalletRecord | undefined =>
  wallet.chainType === chainType ? wallet : selectWalletsByChain(chainType)[0];

const tellNoWallet = (chainType: ChainType | undefined) =>
  showAlert(t('no_$chainType_wallet_found_please_create_first', { chainType: chainType ?? '' }));

function transfer(token: AssetTokenRecord, address: string, scan: Scan, params: Params = {}): void {
  const { chainType, address: contractAddress, walletAddress: from, decimal, symbol } = token;
  const chainId = token.chainId ?? undefined;
  closeScanner();
  if (!isOldTcChain(chainType)) {
    handleTransferSend({ chainId, chainType, contractAddress, from, to: address, pageFrom: 'Scanner' });
    return;
  }
  const uri = encodeUrlScheme({
    protocol: toProtocol(chainType),
    targetAddress: address,
    // The user has picked the token: the code has no say in it.
    params: { value: 0, amount: 0, ...params, decimal, symbol, contractAddress, from },
  });
  userCaseTask.pay(new Scheme(uri), scan.from, scan.wallet, scan.network);
}

function addContact(address: string, scan: Scan): void {
  const chainType = getChainTypeByAddress(address);
  if (chainType && isOldTcChain(chainType)) {
    const userCaseId = CASE_IDS.addContact.id;
    handleAgain({ protocol: toProtocol(chainType), userCaseId, params: { address } }, scan);
  } else {
    closeScanner();
    NavigationService.navigate({ screen: 'ContactNew', passProps: { chainType, address } });
  }
}

const contactChoice = (address: string, scan: Scan): Choice => ({
  title: t('new_contact'),
  run: () => addContact(address, scan),
});

function offerBitcoinTransfer(
  address: string,
  scan: Scan,
  { params, alsoLitecoin = false }: { params?: Params; alsoLitecoin?: boolean },
): void {
  const wallet = findWallet(chainTypes.BITCOIN, scan);
  if (!wallet) {
    tellNoWallet(chainTypes.BITCOIN);
    return;
  }
  const owners = [wallet, alsoLitecoin ? findWallet(chainTypes.LITECOIN, scan) : undefined];
  const tokens = owners.flatMap((owner) => (owner ? selectAssetTokensByWallet(owner.id) : []));
  scan.choose([
    ...tokens.map((token) => ({
      title: t('transfer_$symbol', { symbol: token.symbol }),
      run: () => transfer(token, address, scan, params),
    })),
    contactChoice(address, scan),
  ]);
}

function transferMainToken(address: string, scan: Scan): void {
  const chainType = getChainTypeByAddress(address);
  const wallet = chainType && findWallet(chainType, scan);
  const token = wallet && selectMainAssetTokenByWallet(wallet.id);
  if (!wallet) tellNoWallet(chainType);
  else if (token) transfer(token, address, scan);
  else showAlert('', t('can_not_find_asset'));
}

function handleAddress(address: string, scan: Scan): void {
  if (isBTCAddress(address)) {
    // Bitcoin and Litecoin write the addresses of their testnets alike.
    offerBitcoinTransfer(address, scan, { alsoLitecoin: isLTCAddress(address, scan.network) });
  } else if (isTron(getChainTypeByAddress(address))) {
    showPlainText(address, scan, t('$chain_address', { chain: 'TRON' }));
  } else {
    const transferChoice = { title: t('transfer'), run: () => transferMainToken(address, scan) };
    scan.choose([transferChoice, contactChoice(address, scan)]);
  }
}

// Texts that are no URI of the app

/** The payment that an IBAN code with a token asks for; nothing when the user doesn't hold the token. */
function readIbanPayment(iban: IbanScheme, { wallet }: Scan): UrlSchemeParts | undefined {
  const ofWallet = wallet.chainType === chainTypes.ETHEREUM ? selectAssetTokensByWallet(wallet.id) : [];
  const token = [...ofWallet, ...selectAssetTokensByChain(chainTypes.ETHEREUM)].find(({ symbol }) =>
    isUpperCaseEqual(symbol, iban.token),
  );
  if (!token) return undefined;
  const { chainType, chainId, decimal, symbol, address: contractAddress, walletAddress: from } = token;
  return {
    protocol: toProtocol(chainType),
    targetAddress: iban.to,
    chainId,
    params: { amount: iban.amount, decimal, from, symbol, contractAddress },
  };
}

function offerMnemonicImport(words: string, scan: Scan): void {
  const offer = (name: string, chainType: ChainType): Choice => ({
    title: t('import_$chaintype_wallet', { chainType: name }),
    run: () => importKey(CASE_IDS.importWallet.subs.mnemonic, words, chainType, scan),
  });
  scan.choose([offer('ETH', chainTypes.ETHEREUM), offer('BTC', chainTypes.BITCOIN)]);
}

/** The prefix of a private key depends on the network of Bitcoin, whatever chain the wallet is of. */
function isBitcoinKey(text: string, { network }: Scan): boolean {
  const bitcoin = isBitcoin(network.chainType) ? network : selectDefaultNetworkByEnv(chainTypes.BITCOIN);
  return isBtcPrivateKey(text, bitcoin?.chainId);
}

/** What serves a text that is no URI of the app. */
function recognise(text: string, scan: Scan): () => void {
  const { keystore, privateKey } = CASE_IDS.importWallet.subs;
  const importAs = (subCase: string, chainType: ChainType) => () => importKey(subCase, text, chainType, scan);
  const openCase = (userCaseId: string, params: Params) => () => handleAgain({ userCaseId, params }, scan);

  if (isOrder(text)) return openCase(CASE_IDS.takerOrder.id, { data: text });
  if (isEthKeystore(text)) return importAs(keystore, chainTypes.ETHEREUM);
  if (isEthPrivateKey(text)) return importAs(privateKey, chainTypes.ETHEREUM);
  if (isValidPrivatekey(text)) return importAs(privateKey, chainTypes.EOS);
  if (isBitcoinKey(text, scan)) return importAs(privateKey, chainTypes.BITCOIN);
  if (isMnemonic(text)) return () => offerMnemonicImport(text, scan);
  if (isValidURL(text)) return openCase(CASE_IDS.browseDapp.id, { url: text });
  if (isAddress(text)) return () => handleAddress(text, scan);
  return () => {
    closeScanner();
    handleRequest(text, scan);
  };
}

function handleRequest(text: string, scan: Scan): void {
  const { from, wallet, network } = scan;
  const request = parseScheme(text);
  if (isMigrateV1(text)) {
    handleMigrateFromQR(text);
  } else if (request) {
    userCaseTask[request.actionName](request.params, from, wallet, network);
  } else if (DAppFlowRegistry.isDAppProtocol(text)) {
    DAppFlowRegistry.enterFlow(text, { currentWallet: wallet, currentNetwork: network });
  } else if (isWalletConnectLink(text)) {
    track('scan_result', { scheme: 'WalletConnect' });
    navigationToWalletConnect(text, wallet, DEEPLINKS.ORIGIN_QR_CODE);
  } else if (!handleUrl(text, wallet, network)) {
    openPlainText(text, scan);
  }
}

function handleUri(scheme: Scheme, scan: Scan): void {
  const { chainType, userCaseId, targetAddress, params } = scheme;
  if (isBitcoin(chainType) && userCaseId === CASE_IDS.pay.id) {
    offerBitcoinTransfer(targetAddress, scan, { params });
  } else {
    closeScanner();
    runUserCase(scheme, scan.from, scan.wallet, scan.network);
  }
}

function handleIban(text: string, iban: IbanScheme, scan: Scan): void {
  const payment = iban.token ? readIbanPayment(iban, scan) : undefined;
  if (payment) handleAgain(payment, scan);
  else recognise(iban.token ? text : iban.to, scan)();
}

/** Finds out what a scanned text is and opens what serves it; a text that is nothing else is shown. */
export function handleScheme(scanned: string, scan: Scan): void {
  const text = scanned.trim();
  const scheme = new Scheme(text);
  const iban = decodeIbanScheme(text) || undefined;
  if (!text) showPlainText(text, scan);
  else if (!scheme.invalid) handleUri(scheme, scan);
  else if (iban?.to) handleIban(text, iban, scan);
  else recognise(text, scan)();
}
