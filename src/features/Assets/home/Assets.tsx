/*
 * Puts the home page together for the current wallet: header, cards, functions, token lists and
 * notices. AssetsScreen runs the hooks that concern the whole page, while Home finds the network
 * and decides which of the two layers is in front. Visibility travels two ways: as a prop to the
 * parts drawn here, and over eventBus as the events declared below. Until the store yields a
 * wallet with an id and a chain type only the white page stands, though the hooks of AssetsScreen
 * already run.
 */
import { useEffect, useRef, useState } from 'react';
import { StatusBar, View } from 'react-native';
import { useSelector } from 'react-redux';
import { chainTypes } from '@/base/chainTypes';
import { eventBus } from '@/base/eventBus';
import { useAsync } from '@/base/hooks';
import { ZksyncWalletPage } from '@/features/Assets/home/zksync/ZksyncWalletPage';
import { isZkSyncSupported } from '@/features/Zksync/zkConfig';
import { selectZksyncEnabled } from '@/features/Zksync/zksyncState';
import { track } from '@/services/analytics/analytics';
import { api } from '@/services/api/api';
import type { LatestVersionRecord } from '@/services/api/device';
import { updateLatestVersion } from '@/store/deviceActions';
import { selectAgreeTerms, selectIsDev } from '@/store/localData/globalSelectors';
import type { WalletRecord } from '@/store/models/types';
import { selectNetworksByChain } from '@/store/networks/networkSelectors';
import { selectNetworkByWallet, withFallbackByWallet } from '@/store/networks/selectNetwork';
import type { RootState } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { selectAllWallets, selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { withModalName } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { useScreenHandlers, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color } from '@/ui/style';
import { verifyIdentityBtcWalletExist } from '@/wallet/accounts/bitcoinPaths';
import { FunctionBar } from './functionBar/FunctionBar';
import { BottomArea, HomeNotices } from './HomeNotices';
import { WalletHeader } from './header/WalletHeader';
import { AssetTabView } from './list/AssetTabView';
import { Scene, WalletCards } from './WalletCards';

/**
 * Merged into the type of the bus, so that the names are checked wherever they are emitted or
 * listened to; none of the three carries arguments.
 */
declare module '@/base/eventBus' {
  interface AppEvents {
    'Asset/didAppear/List': [];
    'Asset/didAppear/Defi': [];
    'Asset/didDisappear': [];
  }
}

/** Tells the lists of the home page when it comes into view and leaves it. */
function useVisibility(): boolean {
  // False until the first focus, which holds back the terms and those notices that ask for
  // visibility.
  const [isVisible, setIsVisible] = useState(false);
  useScreenHandlers({
    onDidFocus: () => {
      setIsVisible(true);
      eventBus.emit('Asset/didAppear/List');
      eventBus.emit('Asset/didAppear/Defi');
      StatusBar.setHidden(false);
    },
    onDidBlur: () => {
      setIsVisible(false);
      eventBus.emit('Asset/didDisappear');
    },
  });
  return isVisible;
}

function useLatestVersion(): LatestVersionRecord | undefined {
  // Stays undefined until the request of this mounting succeeds; the answer put in the store isn't
  // read back here.
  const [latest, setLatest] = useState<LatestVersionRecord>();
  useEffect(() => {
    api.device.getLatest().then(
      (record) => {
        setLatest(record);
        dispatch(updateLatestVersion({ ...record }));
      },
      () => {
        // It is asked for again at the next start.
      },
    );
  }, []);
  return latest;
}

/**
 * Limits the analytics event to these four fields; whatever else a wallet record holds stays out
 * of it.
 */
const describeWallet = ({ address, chainType, createdAt, source }: WalletRecord) => ({
  address,
  chainType,
  createdAt,
  source,
});

/** Whether the key store has lost the keys of the identity. */
function useDataDamage() {
  // Set by the callback of the check alone. Closing clears this flag, so the notice goes while the
  // keys stay as they are.
  const [isDamaged, setIsDamaged] = useState(false);
  useAsync(
    () =>
      verifyIdentityBtcWalletExist(() => {
        setIsDamaged(true);
        track('wallet_data_damaged', { wallets: selectAllWallets().map(describeWallet) });
      }),
    [],
    () => {},
  );
  return { isDamaged, close: () => setIsDamaged(false) };
}

/** Nobody uses the app without having agreed to its terms. */
function useTermsCheck(isVisible: boolean): void {
  const hasAgreed = useSelector(selectAgreeTerms);
  useEffect(() => {
    // Runs again on each return to the page, so someone who leaves the modal without agreeing
    // meets it at the next focus.
    if (isVisible && !hasAgreed) NavigationService.navigateWithoutThrottle(withModalName('TermsModal'));
  }, [isVisible, hasAgreed]);
}

/** The card in front: that of the wallet or that of its second layer. */
function useScene(caip2: string) {
  const isEnabled = useSelector(selectZksyncEnabled);
  const isSupported = isZkSyncSupported(caip2);
  const [scene, setScene] = useState<number>(Scene.MAIN);
  // Tells being switched on from having been on at mounting: a change from false to true brings
  // the second card to the front, while true from the start leaves the main card there.
  const wasEnabled = useRef(isEnabled);

  useEffect(() => {
    // A network without the second layer resets the scene, and going back to a supported one
    // doesn't restore it.
    if (!isSupported) setScene(Scene.MAIN);
    else if (isEnabled && !wasEnabled.current) setScene(Scene.ZKSYNC);
    // Noted on unsupported networks too, so a layer switched on there doesn't jump to the front
    // when the network changes later.
    wasEnabled.current = isEnabled;
  }, [isEnabled, isSupported]);

  // Switching the layer off leaves scene as it was, so being in front has to depend on hasZksync
  // as well; otherwise the second layer's page would stay without its card.
  const hasZksync = isEnabled && isSupported;
  return { hasZksync, scene, setScene, isZksyncInFront: hasZksync && scene === Scene.ZKSYNC };
}

function Home({ wallet, isVisible }: { wallet: WalletRecord; isVisible: boolean }) {
  // Ignores the state it is given, yet useSelector runs it after each change of the store, and
  // again when the wallet changes.
  const network = useSelector(() =>
    withFallbackByWallet(selectNetworkByWallet(wallet), wallet, { chainType: chainTypes.ETHEREUM }),
  );
  const networks = useSelector((state: RootState) => selectNetworksByChain(state, wallet.chainType));
  const isDev = useSelector(selectIsDev);
  const { hasZksync, scene, setScene, isZksyncInFront } = useScene(network.caip2);

  return (
    <>
      <WalletHeader chainType={wallet.chainType} currentNetwork={network} networks={networks} isDev={isDev} />
      <WalletCards
        wallet={wallet}
        network={network}
        hasZksync={hasZksync}
        scene={scene}
        onSceneChange={setScene}
      />
      {isZksyncInFront ? (
        <ZksyncWalletPage wallet={wallet} />
      ) : (
        <>
          <FunctionBar wallet={wallet} network={network} />
          <AssetTabView currentWallet={wallet} network={network} isHomeVisible={isVisible} />
        </>
      )}
      <BottomArea wallet={wallet} />
    </>
  );
}

/** The first screen of the app: the current wallet on its current network. */
function AssetsScreen() {
  const wallet = useSelector(selectCurrentWallet);
  const isVisible = useVisibility();
  const latest = useLatestVersion();
  const damage = useDataDamage();
  useTermsCheck(isVisible);

  return (
    <View style={page}>
      {wallet.id && wallet.chainType && (
        <>
          <Home wallet={wallet} isVisible={isVisible} />
          <HomeNotices
            isVisible={isVisible}
            latest={latest}
            isDataDamaged={damage.isDamaged}
            onDataDamagedClosed={damage.close}
          />
        </>
      )}
    </View>
  );
}

AssetsScreen.navigationOptions = { headerShown: false };

export const Assets = withScreenComponent(AssetsScreen);

const page = { flex: 1, backgroundColor: color.white } as const;
