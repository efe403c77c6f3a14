import { useState } from 'react';
import type { ChainType } from '@/base/chainTypes';
import { WALLET_TYPES } from '@/store/wallets/paths';
import { findIcon, Image } from '@/ui';
import { color, StyleSheet } from '@/ui/style';

interface Props {
  address: string;
  chainType: ChainType;
}

/** The network's badge in a card's corner; until it is there, the chain's own sign stands in faintly. */
export function CardBadge({ address, chainType }: Props) {
  const [loaded, setLoaded] = useState('');
  const isLoaded = loaded === address;
  const sign = WALLET_TYPES.find((type) => type.chainType === chainType)?.default;
  return (
    <>
      {!isLoaded && sign ? (
        <Image source={findIcon(sign)} tintColor={color.white} style={styles.sign} />
      ) : null}
      {/* Until it has loaded, some systems draw the sign of a broken picture. */}
      <Image
        source={{ uri: address }}
        onLoad={() => setLoaded(address)}
        style={[styles.badge, !isLoaded && styles.hidden]}
      />
    </>
  );
}

const styles = StyleSheet.create({
  badge: { position: 'absolute', right: 0, top: 0, width: 72, height: 72 },
  hidden: { opacity: 0 },
  sign: { position: 'absolute', right: -10, top: -14, width: 96, height: 96, opacity: 0.1 },
});
