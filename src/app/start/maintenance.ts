/*
 * Repairs the stored records once the store exists, through a fixed list of steps that read with
 * selectors and write with dispatch. The steps start in list order, and none is awaited: a
 * synchronous one is done before the next begins, while those that ask a server go on in the
 * background. A step finds its work by the state of the records, such as a missing field or an old
 * key, and so keeps no count of its own. The networks that the earlier migration left in
 * networkMigrationBuffer enter the store here too.
 */
import { networkMigrationBuffer } from '@/app/start/networkMigration';
import { isEthMainnetOrGoerliWithChainId } from '@/base/addresses/addresses';
import { genAccountId, genEthereumCaip2FromChainId, parseCaip2FromVelmora } from '@/base/caip2';
import { type ChainType, chainTypes } from '@/base/chainTypes';
import { captureException, doNothing } from '@/base/errorReporter';
import { eosService } from '@/chains/eos/accounts';
import { networkGuards } from '@/chains/networks/remoteMerge';
import { getTxByAccount } from '@/services/api/walletApi';
import { removeApproveCache } from '@/store/dapps/dappActions';
import { selectIsApproved } from '@/store/dapps/dappSelectors';
import { chains } from '@/store/models/chains';
import type { WalletRecord } from '@/store/models/types';
import { selectAllNetworks } from '@/store/networks/networkSelectors';
import { updateIsNewMigrate, updateMigratedData } from '@/store/networks/networkStore';
import { dispatch, storeAccessor } from '@/store/storeAccessor';
import {
  deleteKey,
  updateNewTokens,
  updateSourceData,
  updateTokenSequence,
} from '@/store/tokens/tokenRecords';
import { selectAssetToken } from '@/store/tokens/tokenSelectors';
import { isNotConfirmed } from '@/store/transactions/statuses';
import { createTx, deleteTx } from '@/store/transactions/transactions';
import type { Tx } from '@/store/transactions/txRecord';
import { selectTxsByChain } from '@/store/transactions/txSelectors';
import {
  createEosPendingAccount,
  deleteEosPendingAccount,
  deleteOldEosPendingAccount,
  updateWallet,
} from '@/store/wallets/walletActions';
import {
  selectEosPendingAccount,
  selectEosPendingAccounts,
  selectWalletById,
  selectWalletsByChain,
} from '@/store/wallets/walletSelectors';
import { createPendingTx, type PendingFields } from '@/wallet/senders/ethereum';
import { createChain, selectChainById } from '@/wallet/trackers/chainRecords';

const report = (error: unknown) => captureException(error, { tags: { category: 'maintenance' } });

/**
 * Adds a record only for a chain whose id has none, so records that exist keep their content.
 */
function createMissingChains(): void {
  for (const chain of chains) if (!selectChainById(chain.id as ChainType)) dispatch(createChain(chain));
}

/**
 * Looks the account up by its address and stores the pair [owner key, active key]. The wallet is
 * read again by id after the wait, so the update spreads the current record and not the one passed
 * in.
 */
async function fillPublicKeys({ id, address }: WalletRecord): Promise<void> {
  const { permissions } = await eosService.getAccount(address);
  // The user may have changed or removed the wallet meanwhile.
  const wallet = selectWalletById(id);
  if (!permissions?.length || !wallet || wallet.publicKeys) return;
  // The last permission of that name counts, and of its keys the first. A missing permission or an
  // empty key list gives an empty text; the pair is still an array and therefore truthy, so such a
  // wallet is not looked up again.
  const keyOf = (name: string) =>
    permissions.findLast(({ perm_name }) => perm_name === name)?.required_auth.keys[0]?.key ?? '';
  dispatch(updateWallet({ ...wallet, publicKeys: [keyOf('owner'), keyOf('active')] }));
}

function fillEosPublicKeys(): void {
  for (const wallet of selectWalletsByChain(chainTypes.EOS)) {
    // The next start tries those again that could not be looked up.
    if (!wallet.publicKeys) fillPublicKeys(wallet).catch(doNothing);
  }
}

/**
 * Moves the single older record into the list, then drops from the list the accounts that a wallet
 * already has as its fileId. The list is read anew for the second part, so a record that was just
 * moved is also checked.
 */
function cleanEosPendingAccounts(): void {
  const older = selectEosPendingAccount();
  if (older && !selectEosPendingAccounts().some(({ id }) => id === older.id)) {
    // The copy comes before the deletion, so the record is at no moment in neither place.
    dispatch(createEosPendingAccount(older));
    dispatch(deleteOldEosPendingAccount());
  }
  const registered = new Set(selectWalletsByChain(chainTypes.EOS).map(({ fileId }) => fileId));
  for (const { id } of selectEosPendingAccounts()) {
    if (id && registered.has(id)) dispatch(deleteEosPendingAccount(id));
  }
}

/**
 * Hands the buffered networks and wallets to the store. The buffered wallets are whole records, so
 * each replaces what updateWallet finds for it. With no migratedData the flag for a new migration
 * stays as it was.
 */
export function dispatchNetworkMigrate(): void {
  const { migratedData, wallets, onStored } = networkMigrationBuffer;
  if (migratedData.length > 0) {
    dispatch(updateMigratedData(migratedData));
    dispatch(updateIsNewMigrate(true));
  }
  for (const wallet of wallets) dispatch(updateWallet(wallet));
  // onStored counts the migration stage as finished, so it must wait for the flush. If the flush
  // fails, the error is reported, the stage stays open and the next start fills the buffer again.
  if (onStored) storeAccessor.flush().then(onStored, report);
}

const tokenLists = {
  SourceData: updateSourceData,
  NewTokens: updateNewTokens,
  TokenSequence: updateTokenSequence,
} as const satisfies Record<string, (accountId: string, list: never[]) => unknown>;

/** Older versions kept these lists at the top of the slice: chain type, a word, chain id, list and address. */
const OLD_KEY = /[A-Z]+-[A-Z]+-[A-Za-z0-9]+-(?:SourceData|NewTokens|TokenSequence)-.+$/;

/**
 * Rewrites old keys to account ids. For example, ETHEREUM-MAINNET-1-NewTokens-0xab gives the chain
 * type ETHEREUM, chain id 1, the list NewTokens and the address 0xab; the second word is skipped.
 * A key that doesn't match leaves chainType empty and is passed over.
 */
function migrateAssetTokenKeys(): void {
  for (const [key, list] of Object.entries(selectAssetToken())) {
    const [chainType = '', , chainId, name, address = ''] = OLD_KEY.exec(key)?.[0].split('-') ?? [];
    const caip2 = chainType && parseCaip2FromVelmora({ chainId, chainType });
    if (!caip2) continue;
    const update = tokenLists[name as keyof typeof tokenLists];
    // The list is written under its new key before the old one goes, so an error in between loses
    // nothing.
    dispatch(update(genAccountId(caip2, address), list));
    dispatch(deleteKey(key));
  }
}

function migrate(): void {
  dispatchNetworkMigrate();
  migrateAssetTokenKeys();
}

/** Pages whose host earlier versions couldn't read shared one consent. */
function removeNamelessConsent(): void {
  if (selectIsApproved('')) removeApproveCache('');
}

/** Wallets may outlive the database that held their networks, and would show no money without one. */
const giveLostWalletsNetworks = () => networkGuards({ deletedNetworks: [] }, selectAllNetworks());

/**
 * A failed request counts as not known, so without a connection the pending send is rebuilt from
 * the local record and the other lookups go on.
 */
async function isKnownToServer({ address = '', txHash, chainId = '' }: Tx): Promise<boolean> {
  const query = { account: address, txHash, caip2: genEthereumCaip2FromChainId(chainId) };
  const answer = await getTxByAccount([query]).catch(() => undefined);
  return Boolean(answer?.txHash);
}

/**
 * Tests for null and undefined and not for falsy values, because a nonce of 0 is valid and must
 * become '0'.
 */
const toText = (value: unknown) => (value === undefined || value === null ? undefined : String(value));

const toSendFields = (tx: Tx): PendingFields => ({
  ...tx,
  chainId: String(tx.chainId),
  nonce: toText(tx.nonce),
  fee: toText(tx.fee),
  from: tx.address,
  to: tx.counterparty,
  value: tx.amount,
  isMigrate: true,
});

/** Moves pending sends to the form of the wallet server's history; those that it holds come from there. */
async function migrateEthPendingTx(): Promise<void> {
  // A missing caip2 marks a record that still has the old form.
  const candidates = selectTxsByChain(chainTypes.ETHEREUM).filter(
    ({ status, caip2, chainId, direction }) =>
      isNotConfirmed(status) &&
      !caip2 &&
      isEthMainnetOrGoerliWithChainId(chainId) &&
      // The form knows the wallet as sender only; what it receives comes with the server's history.
      direction !== 'RECEIVE',
  );
  // The answers keep the order of the candidates, which lets the filter below match them by index.
  const known = await Promise.all(candidates.map(isKnownToServer));
  const unknown = candidates.filter((_, index) => !known[index]);
  if (unknown.length === 0) return;
  // All new records are built before the first deletion. If one cannot be built, the step ends
  // here and the old records stay.
  const records = await Promise.all(unknown.map((tx) => createPendingTx(toSendFields(tx))));
  dispatch(deleteTx(unknown.flatMap(({ id }) => id ?? [])));
  dispatch(createTx(records));
}

type Step = () => unknown;

/**
 * migrate stands before giveLostWalletsNetworks, so the buffered wallets are in the store when the
 * networks are checked.
 */
const steps: Step[] = [
  createMissingChains,
  fillEosPublicKeys,
  cleanEosPendingAccounts,
  migrate,
  removeNamelessConsent,
  giveLostWalletsNetworks,
  migrateEthPendingTx,
];

/** Brings stored records up to the shape of this version. What fails is tried again at the next start. */
export function init(): void {
  for (const step of steps) {
    try {
      // Covers a step that returns a promise; one that throws at once does so before there is a
      // promise, and needs the catch below. Either way the following steps still run.
      Promise.resolve(step()).catch(report);
    } catch (error) {
      report(error);
    }
  }
}
