/*
 * Lets the user add a token by its contract address. Once the address stands still, symbol and
 * decimals are read from the contract and locked; if the read fails, the user types both. The form
 * hook tracks which of the two belong to the present address, and saving waits for both. The save
 * button lives in the navigation header and reaches the screen through a registered handler, which
 * stores the token and closes the page.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { isETHAddress } from '@/base/addresses/addresses';
import { createEthereumClient, ethereumClient } from '@/chains/ethereum/client';
import { FormPage } from '@/features/Common/FormPage';
import { t } from '@/i18n/translate';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import { dispatch } from '@/store/storeAccessor';
import { useCurrentNetwork, useCurrentWallet } from '@/store/storeHooks';
import { ADDED_BY_HAND } from '@/store/tokens/decimals';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { NewFormInput, Toast } from '@/ui';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { NavigationService } from '@/ui/navigation/NavigationService';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';
import { readTokenForm, type TokenForm } from './customToken';

type Described = 'symbol' | 'decimals';

/** A pasted address stands still; one that is typed is asked about when the typing pauses. */
const TYPING_PAUSE = 400;

/** What the contract tells of its token. */
async function readContract(
  rpcUrl: string | undefined,
  address: string,
): Promise<Pick<TokenForm, Described>> {
  if (!isETHAddress(address)) throw new Error('invalid_address');
  // A network with a selected RPC URL is asked through a client for that URL, otherwise through
  // the shared one.
  const client = rpcUrl ? createEthereumClient(rpcUrl) : ethereumClient;
  const decimals = (await client.getTokenDecimals(address)).toFixed();
  const symbol = (await client.getTokenSymbol(address)).trim();
  // An empty symbol fails the whole read, so the decimals aren't filled in either and the user
  // supplies both.
  if (!symbol) throw new Error('invalid_symbol');
  return { symbol, decimals };
}

const NOTHING: TokenForm = { address: '', symbol: '', decimals: '' };

function useTokenForm(rpcUrl: string | undefined) {
  const [form, setForm] = useState(NOTHING);
  const [isLocked, setIsLocked] = useState(false);
  const [isReading, setIsReading] = useState(false);
  /** What belongs to the address: the rest was read for an earlier one. */
  const [valid, setValid] = useState<Described[]>([]);
  const address = form.address.trim();

  useEffect(() => {
    // A new address unlocks the fields and marks them as outdated but leaves their text standing.
    // Reading counts from this moment, not from the end of the pause, so old values can't be saved
    // in between.
    setIsLocked(false);
    setValid([]);
    setIsReading(address !== '');
    if (!address) return;
    let isOvertaken = false;
    const timer = setTimeout(async () => {
      const answer = await readContract(rpcUrl, address).catch(() => undefined);
      // A request already sent can't be recalled by clearing the timer. Without this check the
      // answer for an earlier address could fill the form, or warn about a contract that is no
      // longer entered.
      if (isOvertaken) return;
      setIsReading(false);
      if (!answer) {
        Toast.warning(t('cant_get_token_symbol_and_decimals'));
        return;
      }
      // Overwrites a symbol or decimals typed during the read. The updater starts from the current
      // form, so the address text stays as it is.
      setForm((current) => ({ ...current, ...answer }));
      setValid(['symbol', 'decimals']);
      setIsLocked(true);
    }, TYPING_PAUSE);
    return () => {
      isOvertaken = true;
      clearTimeout(timer);
    };
  }, [address, rpcUrl]);

  const describe = (field: Described) => (text: string) => {
    setForm((current) => ({ ...current, [field]: text }));
    // The Set keeps a field from counting twice: typing the symbol again leaves one entry, and
    // canSave needs two.
    setValid((current) => [...new Set([...current, field])]);
  };
  return {
    form,
    isLocked,
    valid,
    canSave:
      !isReading && valid.length === 2 && isETHAddress(address) && form.symbol !== '' && form.decimals !== '',
    setAddress: (text: string) => setForm((current) => ({ ...current, address: text })),
    describe,
  };
}

function Screen({ navigation, route }: ScreenProps) {
  const wallet = useCurrentWallet();
  const network = useCurrentNetwork();
  const { form, isLocked, valid, canSave, setAddress, describe } = useTokenForm(getSelectedRpcUrl(network));
  // A ref changes at once, while state would wait for a render, so a second press before the page
  // closes can't create the token twice.
  const isSaved = useRef(false);

  useLayoutEffect(() => {
    // The id equals the name under which handleSave is registered below. The effect depends on
    // canSave, so the button is set again when the form becomes complete or incomplete.
    const button = { id: 'handleSave', title: t('save'), testID: 'saveToken', disabled: !canSave };
    navigation?.setOptions({ headerRight: () => route && renderHeaderButtons(route, button) });
  }, [navigation, route, canSave]);

  const handleSave = () => {
    const token = readTokenForm(form);
    // The reader is stricter than canSave: decimals of "256" enable the button but yield no token
    // here. The page then stays open, and isSaved is still false, so the user can correct the
    // entry and try again.
    if (!token || !wallet || !canSave) {
      Toast.warning(t('token_address_not_valid'));
      return;
    }
    if (isSaved.current) return;
    isSaved.current = true;
    dispatch(
      createAssetToken({
        ...token,
        chainType: wallet.chainType,
        walletAddress: wallet.address,
        chainId: network.chainId,
        visible: 'OPEN',
        mode: ADDED_BY_HAND,
        unit: token.symbol.toLowerCase(),
      }),
    );
    NavigationService.pop();
  };
  useScreenHandlers({ handleSave });

  // Shared by both fields: locked after a successful read, and drawn in the outdated colour as
  // long as the text doesn't belong to the present address.
  const fieldOf = (name: Described) => ({
    testID: name,
    value: form[name],
    editable: !isLocked,
    autoCorrect: false,
    onChangeText: describe(name),
    containerStyle: isLocked && styles.locked,
    inputStyle: [styles.input, !valid.includes(name) && styles.outdated],
  });
  return (
    <FormPage contentStyle={styles.content}>
      <NewFormInput
        testID="tokenAddress"
        label={t('token_contract_address')}
        value={form.address}
        autoCorrect={false}
        onChangeText={setAddress}
        inputStyle={styles.input}
      />
      <NewFormInput label="Symbol" {...fieldOf('symbol')} />
      <NewFormInput label="Decimal" keyboardType="number-pad" {...fieldOf('decimals')} />
    </FormPage>
  );
}

/** Adds a token that the backend doesn't know. */
export const CustomAssetToken = withScreenComponent(
  Object.assign(Screen, {
    displayName: 'CustomAssetToken',
    // A function, so the title is translated when the options are requested and not when the
    // module loads.
    navigationOptions: () => ({
      title: t('custom_token'),
      headerStyle: { backgroundColor: color.t9, elevation: 0, shadowOpacity: 0, borderBottomWidth: 0 },
    }),
  }),
);

const styles = StyleSheet.create({
  content: { padding: 15 },
  input: { color: color.t2 },
  locked: { backgroundColor: color.t8 },
  outdated: { color: color.t5 },
});
