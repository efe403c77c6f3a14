import { useEffect, useState } from 'react';
import { chainTypes } from '@/base/chainTypes';
import { formatAssetBalance } from '@/base/format/numbers';
import { messageOf } from '@/base/text';
import { compareAddress } from '@/chains/ethereum/callData';
import { formLoading, useLoadingForm } from '@/features/Common/form';
import { t } from '@/i18n/translate';
import { selectDefaultNetworkByEnv } from '@/store/networks/networkSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import { passwordPrompt } from '@/ui/dialog/showPrompt';
import { overWalletLimitForV1Migration } from '@/wallet/accounts/identityWallets';
import { fetchBalances } from '@/wallet/tokens/balances';
import { isExistWalletAddress } from './importParams';
import {
  containAddress,
  decodeDataFromScheme,
  getAddressFromV1Keystore,
  getV1WalletAddress,
  getV1WalletName,
  importWalletFromV1,
  type V1Data,
  type V1Keystore,
} from './previousVersion';

const ETHER_DECIMALS = 18;
const BALANCE_PLACES = 4;

/** Balances by address, null where the node gave none. */
type BalanceMap = Record<string, string | null>;

/** Asks the network on which the wallets arrive, whichever is in use. */
async function getAddressBalanceMap(addresses: string[]): Promise<BalanceMap> {
  const chainType = chainTypes.ETHEREUM;
  const chainId = selectDefaultNetworkByEnv(chainType)?.chainId;
  const balances = await fetchBalances(
    addresses.map((walletAddress) => ({ walletAddress, address: '', chainType, chainId })),
  );
  const format = (balance: (typeof balances)[number]) =>
    typeof balance === 'string' ? formatAssetBalance(balance, ETHER_DECIMALS, BALANCE_PLACES) : null;
  return Object.fromEntries(addresses.map((address, index) => [address, format(balances[index])]));
}

export type V1WalletState = 'existed' | 'imported' | 'selected' | 'unselected';

export interface V1WalletRow {
  address: string;
  name: string;
  balance?: string | null;
  state: V1WalletState;
}

/** Addresses by the text key of what went wrong. */
export type V1Failures = Record<string, string[]>;

const nothing: V1Data = { keystoreList: [], nameAddressList: [] };

/** The wallets in a link of the previous major version, and their way into the app. */
export function useV1Migration(scheme: string) {
  const [{ keystoreList, nameAddressList }, setData] = useState(nothing);
  const [existing, setExisting] = useState<string[]>([]);
  const [imported, setImported] = useState<string[]>([]);
  const [checked, setChecked] = useState<string[]>([]);
  const [balances, setBalances] = useState<BalanceMap>({});
  const [failures, setFailures] = useState<V1Failures>({});
  const form = useLoadingForm();

  useEffect(() => {
    const data = decodeDataFromScheme(scheme);
    if (!data) return;
    const addresses = data.keystoreList.map(getAddressFromV1Keystore);
    setData(data);
    setExisting(addresses.filter(isExistWalletAddress));
    let isShown = true;
    void getAddressBalanceMap(addresses).then((map) => isShown && setBalances(map));
    return () => {
      isShown = false;
    };
  }, [scheme]);

  const getState = (address: string): V1WalletState => {
    if (containAddress(existing, address)) return 'existed';
    if (containAddress(imported, address)) return 'imported';
    return containAddress(checked, address) ? 'selected' : 'unselected';
  };

  const rows = keystoreList.map((keystore): V1WalletRow => {
    const address = getAddressFromV1Keystore(keystore);
    return {
      address: getV1WalletAddress(nameAddressList, address),
      name: getV1WalletName(nameAddressList, address),
      balance: balances[address],
      state: getState(address),
    };
  });

  const toggle = (address: string) =>
    setChecked((known) =>
      containAddress(known, address)
        ? known.filter((one) => !compareAddress(one, address))
        : [...known, address],
    );

  const importAll = async (keystores: V1Keystore[], password: string) => {
    formLoading(form, true, t('start_import'));
    const done: string[] = [];
    const failed: V1Failures = {};
    for (const keystore of keystores) {
      const address = getAddressFromV1Keystore(keystore);
      try {
        await importWalletFromV1({ name: getV1WalletName(nameAddressList, address), keystore, password });
        done.push(address);
      } catch (error) {
        const message = messageOf(error);
        const key = message === 'mac_unmatch' ? 'password_incorrect' : message;
        failed[key] = [...(failed[key] ?? []), getV1WalletAddress(nameAddressList, address)];
      }
    }
    formLoading(form, false);
    setImported((known) => [...known, ...done]);
    setChecked((known) => known.filter((address) => !containAddress(done, address)));
    setFailures(failed);
  };

  const importChecked = () => {
    if (form.isLoading) return;
    const keystores = keystoreList.filter((one) => containAddress(checked, getAddressFromV1Keystore(one)));
    if (overWalletLimitForV1Migration(keystores.length, true)) return;
    form.setLoading(true);
    const num = keystores.length;
    passwordPrompt(
      t('v1_migration_input_password'),
      num > 1 ? t('v1_migration_select_wallet_$num_notice', { num }) : '',
      (password) => {
        if (password.trim()) return void importAll(keystores, password);
        form.setLoading(false);
        showAlert('', t('invalid_password_empty'));
      },
      () => form.setLoading(false),
    );
  };

  return {
    rows,
    importedCount: imported.length,
    failures,
    toggle,
    importChecked,
    isBusy: form.isLoading,
  };
}
