/*
 * Shows one applet of a hardware wallet and carries out what it needs: an install, an upgrade or
 * the import of its account. The action follows from the install mode, the versions and whether an
 * account is known for the chain. A press, or opening with updateNow, passes the work to
 * deviceQueue, and installs and upgrades go on to set up wallets for the applets that the call
 * returns. The rows share busyRows, which keeps an applet from being started twice, while progress
 * and results stay in the row's own state.
 */
import { useEffect, useRef, useState } from 'react';
import { Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { isEos } from '@/base/chainTypes';
import { messageOf } from '@/base/text';
import { CacheImage } from '@/features/Common/CacheImage';
import { t, tt } from '@/i18n/translate';
import type { RootState } from '@/store/state';
import { selectEosPendingAccounts, selectHardWalletsById } from '@/store/wallets/walletSelectors';
import { Button, Loading } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { downloadApp, updateApp } from '@/wallet/hardware/torvi';
import { type AppletInfo, CONNECTION_APPLET, findAppletRow, isInstalled } from './applets';
import { isCosError, showCosErrorDialog } from './cosErrors';
import { deviceQueue } from './deviceQueue';
import { createWallets, getWallet, setWalletAddress } from './deviceWallets';

type LoadingStatus = 'installing' | 'updating' | 'importing';
type Action = 'install' | 'upgrade' | 'import';

/**
 * Sets the address anew on the wallet that the device already has for the chain, and creates a
 * wallet only where there is none, so that repeating it doesn't add a second one.
 */
async function updateOrCreateWallet(deviceId: string, name: string): Promise<void> {
  const chainType = findAppletRow(name)?.chainType;
  // An applet without a chain has no account to set up.
  if (!chainType) return;
  const wallet = selectHardWalletsById(deviceId).find((record) => record.chainType === chainType);
  if (wallet) await setWalletAddress(deviceId, wallet);
  else createWallets(deviceId, [await getWallet(deviceId, chainType)]);
}

/** The phone may hold the account's key itself: the device's applet is ready all the same. */
const allowKnown = (error: unknown) => {
  // Used by upgrade for each applet in turn: a known account doesn't stop the loop, while another
  // error ends it before the applet is marked as done.
  if (messageOf(error) !== 'wallet_exists') throw error;
};

/**
 * Adds the applet's own name when the list lacks it, without a duplicate and without changing the
 * given list.
 */
const withOwn = (names: string[], name: string) => (names.includes(name) ? names : [...names, name]);

const tellFailure = (error: unknown) => showAlert(null, tt(messageOf(error)));

function useHasAccount(deviceId: string, appletName: string): boolean {
  const chainType = findAppletRow(appletName)?.chainType;
  return useSelector((state: RootState) => {
    // Counts as having an account, because there is none to import; otherwise the row would go on
    // offering it.
    if (!chainType) return true;
    if (selectHardWalletsById(state, deviceId).some((wallet) => wallet.chainType === chainType)) return true;
    // A pending EOS account of this device is enough, even though no wallet exists for it yet.
    return isEos(chainType) && selectEosPendingAccounts(state).some((account) => account.fileId === deviceId);
  });
}

/** What can be done with an applet; nothing when all is done. */
function getAction({ installMode, ...applet }: AppletInfo, hasAccount: boolean): Action | undefined {
  // A set install mode outranks the versions, and one other than "install" is taken as an upgrade.
  if (installMode !== 'none') return installMode === 'install' ? 'install' : 'upgrade';
  if (!isInstalled(applet)) return 'install';
  // Compares for difference, not for order: with 1.2 installed and 1.3 the latest, or the other
  // way round, an upgrade is offered.
  if (applet.installedVersion !== applet.latestVersion) return 'upgrade';
  return hasAccount ? undefined : 'import';
}

interface Props {
  applet: AppletInfo;
  deviceId: string;
  updateNow: boolean;
  /** The names of the applets that the device works on or is going to. */
  busyRows: Set<string>;
}

function useAppletWork({ applet, deviceId, busyRows }: Props) {
  const { name, latestVersion } = applet;
  const [loadingStatus, setLoadingStatus] = useState<LoadingStatus>();
  // Laid over the applet from the props, so that the row shows its new state without waiting for
  // the list to be loaded again.
  const [done, setDone] = useState<Partial<AppletInfo>>({});
  const markDone = () => setDone({ installMode: 'none', installedVersion: latestVersion });

  const importWallets = async (names: string[]) => {
    setLoadingStatus('importing');
    for (const each of names) {
      if (!findAppletRow(each)?.chainType) return;
      await updateOrCreateWallet(deviceId, each);
    }
  };

  const install = async () => {
    const { addressRegisterList } = await downloadApp(name);
    // Marked before the import, as the applet is on the device by then. If the import fails, the
    // row offers only that and not a second install.
    markDone();
    await importWallets(withOwn(addressRegisterList, name));
  };

  const upgrade = async () => {
    const { addressRegisterList } = await updateApp(name);
    if (name !== CONNECTION_APPLET) {
      for (const each of withOwn(addressRegisterList, name)) {
        await updateOrCreateWallet(deviceId, each).catch(allowKnown);
      }
    }
    // Marked last, so that a failure while the wallets are set up leaves the upgrade on offer.
    markDone();
  };

  const works = {
    install: { status: 'installing', work: install },
    upgrade: { status: 'updating', work: upgrade },
    import: { status: 'importing', work: () => importWallets([name]) },
  } as const;

  const run = async (action: Action) => {
    // Drops a second start while the first one runs or waits. The name is entered before the queue
    // gets the work, so waiting counts as busy too.
    if (busyRows.has(name)) return;
    busyRows.add(name);
    const { status, work } = works[action];
    setLoadingStatus(status);
    try {
      await deviceQueue.run(work);
    } catch (error) {
      // Only a failed install can open the COS dialog; other failures are told in a plain alert.
      if (action === 'install' && isCosError(error)) showCosErrorDialog({ message: messageOf(error) });
      else tellFailure(error);
    } finally {
      // Done after a failure as well, or the row would keep its spinner and ignore further starts.
      busyRows.delete(name);
      setLoadingStatus(undefined);
    }
  };

  return { loadingStatus, applet: { ...applet, ...done }, run };
}

/** One applet with what can be done with it. */
export function AppletRow(props: Props) {
  const { applet, loadingStatus, run } = useAppletWork(props);
  const { name, logo, latestVersion } = applet;
  const hasAccount = useHasAccount(props.deviceId, name);
  const action = getAction(applet, hasAccount);
  const row = findAppletRow(name);

  // The ref keeps the function of the first render and the effect has no dependencies, so the
  // automatic start goes by the applet as it was on mounting. Later changes of the props start
  // nothing.
  const start = useRef(() => {
    if (!props.updateNow) return;
    // Goes by the install mode alone: with "none" nothing starts by itself, even if the versions
    // differ and the button offers an upgrade.
    if (applet.installMode === 'update') void run('upgrade');
    else if (applet.installMode === 'install') void run('install');
  });
  useEffect(() => start.current(), []);

  const renderControl = () => {
    // Running work hides the button, whatever action would be on offer.
    if (loadingStatus) {
      return (
        <View style={styles.work}>
          <Loading />
          <Text style={styles.workText}>{t(`applet_${loadingStatus}`)}</Text>
        </View>
      );
    }
    if (!action) return <Text style={styles.installed}>{t('installed')}</Text>;
    return (
      <Button size="small" testID={`${action}-${name}`} title={t(action)} onPress={() => void run(action)} />
    );
  };

  return (
    <View testID={`applet-${name}`} style={styles.row}>
      <CacheImage source={{ uri: logo }} defaultSource={icon.defaultDappIcon} style={styles.logo} />
      <View style={styles.texts}>
        <Text numberOfLines={1} style={styles.name}>
          {row?.name}
        </Text>
        <Text numberOfLines={1} style={styles.line}>
          {name === CONNECTION_APPLET ? t('application_connection') : row?.desc}
        </Text>
        <Text numberOfLines={1} style={styles.line}>
          {`${t('latest_version')} ${latestVersion}`}
        </Text>
      </View>
      {renderControl()}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 84,
    flexDirection: 'row',
    alignItems: 'center',
    marginLeft: 20,
    paddingRight: 20,
    paddingVertical: 12,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
  },
  logo: { width: 40, height: 40, borderRadius: 10 },
  texts: { flex: 1, marginHorizontal: 12 },
  name: { color: color.t2, fontSize: 16, lineHeight: 22, fontWeight: '500' },
  line: { color: color.t4, fontSize: 12, lineHeight: 18 },
  work: { alignItems: 'center' },
  workText: { marginTop: 4, color: color.t4, fontSize: 12 },
  installed: { color: color.t4, fontSize: 14 },
});
