import { base64, utf8 } from '@scure/base';
import { Inflate } from 'pako';
import { chainTypes } from '@/base/chainTypes';
import { addHexPrefix } from '@/base/format/numbers';
import { is } from '@/base/is';
import { compareAddress } from '@/chains/ethereum/callData';
import { t } from '@/i18n/translate';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { firebaseMessage } from '@/services/push/push';
import { updateMigrationModalVisible } from '@/store/localData/globalSetters';
import { genWalletId } from '@/store/models/ids';
import type { WalletRecord } from '@/store/models/types';
import { selectDefaultNetworkByEnv } from '@/store/networks/networkSelectors';
import { dispatch } from '@/store/storeAccessor';
import { getExportMode } from '@/store/wallets/sources';
import { createWallet, type NewWallet, switchCurrentWallet } from '@/store/wallets/walletActions';
import { selectIdentity } from '@/store/wallets/walletSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { isStoreInUse, randomName } from '@/wallet/accounts/identityWallets';

const PREFIX = 'velmorav2://migration?';
const NAMES = '&ws=[';
/** No list of wallets is longer; a small code may hold far more. */
const MAX_TEXT_LENGTH = 8_000_000;

/** An Ethereum keystore as the app's previous major version wrote it. */
export interface V1Keystore {
  address?: string;
  ksData?: Record<string, { encPrivKeys?: Record<string, unknown> }>;
  [field: string]: unknown;
}

export interface V1Wallet {
  name: string;
  address: string;
}

export interface V1Data {
  keystoreList: V1Keystore[];
  nameAddressList: V1Wallet[];
}

export const isMigrateV1 = (url: unknown): boolean => is.string(url) && url.startsWith(PREFIX);

export const hasIdentity = (): boolean => Boolean(selectIdentity()?.identifier);

/** Without an identity no wallet can be taken over: the first screen then says so. */
export function checkIdentityNotCreated(): boolean {
  if (hasIdentity()) return false;
  updateMigrationModalVisible(true);
  return true;
}

export function toMigrateV1Wallets(url: string): void {
  if (checkIdentityNotCreated()) return;
  NavigationService.navigate({ screen: 'V1Migration', passProps: { scheme: url } });
}

/** The text of a zlib stream; nothing when the bytes are none. */
function inflate(bytes: Uint8Array): string | undefined {
  const inflater = new Inflate({ to: 'string' });
  let text = '';
  inflater.onData = (chunk) => {
    text += chunk;
    if (text.length > MAX_TEXT_LENGTH) throw new Error('The code holds too much text');
  };
  try {
    inflater.push(bytes, true);
  } catch {
    return undefined;
  }
  return inflater.err ? undefined : text;
}

/** The payload of a scanned code: a zlib stream or plain text, in Base64. */
function decodeCode(code: string): string {
  try {
    const bytes = base64.decode(code);
    return inflate(bytes) ?? utf8.encode(bytes);
  } catch {
    // The next screen tells the user that the data can't be read.
    return '';
  }
}

export const handleMigrateFromQR = (text: string): void =>
  toMigrateV1Wallets(PREFIX + decodeCode(text.replace(PREFIX, '')));

function readList<Item extends object>(json: string, isItem: (item: Partial<Item>) => boolean): Item[] {
  const list: unknown = JSON.parse(json);
  const isList = Array.isArray(list) && list.length > 0;
  if (!isList || !list.every((item) => is.objectLike(item) && isItem(item))) throw new Error('No list');
  return list;
}

const isV1Keystore = ({ address }: Partial<V1Keystore>) => is.nil(address) || is.string(address);
const isV1Wallet = ({ name, address }: Partial<V1Wallet>) => is.string(name) && is.string(address);

/** The keystores and the names in a migration link; nothing, after telling the user, when they can't be read. */
export function decodeDataFromScheme(url: string): V1Data | undefined {
  try {
    const [keystores = '', ...names] = decodeURI(url.replace(PREFIX, '')).split(NAMES);
    return {
      keystoreList: readList(keystores.replace('ks=', ''), isV1Keystore),
      nameAddressList: readList(`[${names.join(NAMES)}`, isV1Wallet),
    };
  } catch {
    showAlert(null, t('v1_migration_wallet_data_decode_error'), [
      { text: t('confirm'), style: 'cancel', onPress: () => NavigationService.popToTop() },
    ]);
    return undefined;
  }
}

export function getAddressFromV1Keystore({ address, ksData }: V1Keystore): string {
  const [firstSet] = Object.values(ksData ?? {});
  const [owner] = Object.keys(firstSet?.encPrivKeys ?? {});
  const found = owner ?? address;
  return found ? addHexPrefix(found) : '';
}

export const containAddress = (addresses: string[], address: string): boolean =>
  addresses.some((one) => compareAddress(one, address));

const findEntry = (names: V1Wallet[], address: string) =>
  names.find((entry) => compareAddress(entry.address, address));

export const getV1WalletAddress = (names: V1Wallet[], address: string): string =>
  findEntry(names, address)?.address ?? address;

export const getV1WalletName = (names: V1Wallet[], address: string): string =>
  findEntry(names, address)?.name ?? randomName(chainTypes.ETHEREUM);

/** Why the two lists don't belong together; the empty text when they do. */
export function getInValidKeystoreListMsg(keystores: V1Keystore[], names: V1Wallet[]): string {
  if (!Array.isArray(names)) return t('v1_migration_wallet_data_invalid');
  if (keystores.length !== names.length) return t('v1_migration_wallet_num_invalid');
  const stray = keystores.map(getAddressFromV1Keystore).find((address) => !findEntry(names, address));
  return stray === undefined ? '' : t('v1_migration_wallet_$addr_invalid', { addr: stray });
}

export interface V1Import {
  name: string;
  keystore: V1Keystore;
  password: string;
}

/** Imports one keystore and makes its wallet the current one. */
export async function importWalletFromV1({ name, keystore, password }: V1Import): Promise<NewWallet> {
  const imported = await legacyKeyStore.tryImportWalletFromUnknownKeystore({
    keystore: JSON.stringify(keystore),
    password,
  });
  if (!compareAddress(imported.address, getAddressFromV1Keystore(keystore))) {
    const { id } = imported;
    // Its key is not to stay without a wallet.
    if (!isStoreInUse(id)) await legacyKeyStore.removeWallet({ id, password }).catch(() => undefined);
    throw new Error('v1_migration_import_error');
  }
  const chainType = chainTypes.ETHEREUM;
  const wallet = {
    ...imported,
    fileId: imported.id,
    exportMode: getExportMode(chainType, imported.source),
    name,
    meta: 'v1Migration',
  } as NewWallet & Pick<WalletRecord, 'id'>;
  const network = selectDefaultNetworkByEnv(wallet.chainType);
  if (!network) throw new Error(`There is no network for ${wallet.chainType}`);
  dispatch(createWallet({ wallet, network }));
  dispatch(switchCurrentWallet(genWalletId(wallet.chainType, wallet.address)));
  void firebaseMessage.syncDevice();
  return wallet;
}
