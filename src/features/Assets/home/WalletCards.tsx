/*
 * Draws the wallet's card, alone or, where there is a second layer, as the first of two slides in
 * a Pager. The chosen slide isn't kept here: a change goes up through onSceneChange and comes back
 * as scene, which sets both the index and the look of the slides. Each card reads its own figures,
 * currency and privacy mode from the store, so it needs little more than wallet and network.
 */
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { ZksyncWalletCard } from '@/features/Assets/home/zksync/ZksyncWalletCard';
import { selectBadgeByChainType, selectThemeByNetwork } from '@/features/Common/networkLooks';
import { Pager } from '@/features/Common/Pager';
import { toAssetToken } from '@/features/Zksync/assetTokens';
import { getCacheKey } from '@/features/Zksync/zkConfig';
import { selectZksyncTokens } from '@/features/Zksync/zksyncState';
import { track } from '@/services/analytics/analytics';
import { selectCurrencyWithUnit, selectPrivacyMode } from '@/store/deviceSelectors';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import type { RootState } from '@/store/state';
import { StyleSheet, size } from '@/ui/style';
import { WalletCard } from './header/WalletCard';
import { calcTotal, selectWalletTotal } from './list/homeTokens';

/**
 * The values double as positions in the Pager, so its children must stand in this order.
 */
export const Scene = { MAIN: 0, ZKSYNC: 1 } as const;

interface CardProps {
  wallet: WalletRecord;
  network: NetworkRecord;
}

function MainCard({ wallet, network, isSlide }: CardProps & { isSlide: boolean }) {
  const total = useSelector((state: RootState) => selectWalletTotal(state, wallet, network));
  const { symbol } = useSelector(selectCurrencyWithUnit);
  const privacyMode = useSelector(selectPrivacyMode);
  const theme = useSelector((state: RootState) => selectThemeByNetwork(state, network));
  const badge = useSelector((state: RootState) =>
    selectBadgeByChainType(state, wallet.chainType, network.chainId),
  );
  return (
    <WalletCard
      wallet={wallet}
      total={total}
      currencySymbol={symbol}
      privacyMode={privacyMode}
      theme={theme}
      badge={badge}
      zksyncEnabled={isSlide}
    />
  );
}

function ZksyncCard({ wallet, network }: CardProps) {
  // The key is built from address and chainId, so another wallet or network reads its own tokens.
  const tokens = useSelector((state: RootState) =>
    selectZksyncTokens(state, getCacheKey(wallet.address, network.chainId)),
  );
  const { symbol } = useSelector(selectCurrencyWithUnit);
  const privacyMode = useSelector(selectPrivacyMode);
  // The total is worked out in each render from the layer's tokens, which calcTotal takes in the
  // form of asset tokens.
  return (
    <ZksyncWalletCard
      wallet={wallet}
      total={calcTotal(
        tokens.map((token) => toAssetToken(token, wallet, network)),
        privacyMode,
      )}
      currencySymbol={symbol}
      privacyMode={privacyMode}
    />
  );
}

interface Props extends CardProps {
  /** The wallet also has an account on the second layer. */
  hasZksync: boolean;
  /**
   * One of the values of Scene, owned by the caller.
   */
  scene: number;
  onSceneChange: (scene: number) => void;
}

/**
 * At a ratio of 1 a slide is 345 wide, which in a window of 375 is 30 less than the Pager.
 */
const SLIDE_WIDTH = 345 * StyleSheet.ratio;

/** The card of the current wallet, beside it that of its second layer. */
export function WalletCards({ wallet, network, hasZksync, scene, onSceneChange }: Props) {
  if (!hasZksync) {
    return (
      <View style={styles.area}>
        <MainCard wallet={wallet} network={network} isSlide={false} />
      </View>
    );
  }
  // Only the move to the second layer is tracked; the way back just changes the scene.
  const change = (next: number) => {
    if (next === Scene.ZKSYNC) track('wallet_head_slide$left', { type: 'zkSync' });
    onSceneChange(next);
  };
  // With scene 0 the second slide is the faded one. Its scale of 0.95 makes 108 look like 102.6,
  // but the layout still reserves 108, so nothing shifts when the slides change roles.
  const styleOf = (slide: number) => (slide === scene ? styles.slide : [styles.slide, styles.inactive]);
  return (
    <View style={styles.area}>
      <Pager
        index={scene}
        onIndexChange={change}
        width={size.windowWidth}
        pageWidth={SLIDE_WIDTH}
        style={styles.pager}
      >
        <View style={styleOf(Scene.MAIN)}>
          <MainCard isSlide wallet={wallet} network={network} />
        </View>
        <View style={styleOf(Scene.ZKSYNC)}>
          <ZksyncCard wallet={wallet} network={network} />
        </View>
      </Pager>
    </View>
  );
}

const styles = StyleSheet.create({
  area: { paddingVertical: 15 },
  pager: { flexGrow: 0, height: 108 },
  slide: { height: 108 },
  inactive: { opacity: 0.7, transform: [{ scale: 0.95 }] },
});
