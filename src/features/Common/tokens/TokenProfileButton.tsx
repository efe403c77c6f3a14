import { useEffect, useRef } from 'react';
import { Pressable, Text, type View } from 'react-native';
import { isEqualChainId, MAINNET_CHAIN_ID } from '@/base/caip2';
import { isEthereum } from '@/base/chainTypes';
import { showPopover } from '@/features/Common/popover';
import { t } from '@/i18n/translate';
import { keyValueStorage } from '@/platform/keyValueStorage';
import { goTokenProfile } from '@/services/support/pages';
import type { AssetTokenRecord } from '@/store/models/types';
import { useCurrentNetwork } from '@/store/storeHooks';
import { color, StyleSheet } from '@/ui/style';

interface Props {
  assetToken: AssetTokenRecord;
  disableTip?: boolean;
}

const SEEN_KEY = 'TOKEN_PROFILE_BUTTON_RE_ENTRY_KEY';
const TIP_DELAY = 1000;

/** Nobody has written about the coins of Ethereum's side networks. */
export const hasTokenProfile = ({ isMain, chainType, chainId }: AssetTokenRecord): boolean =>
  !(isMain && isEthereum(chainType) && !isEqualChainId(chainId, MAINNET_CHAIN_ID));

/** Opens the page about a token; a tip explains it once. */
export function TokenProfileButton({ assetToken, disableTip = false }: Props) {
  const button = useRef<View>(null);
  const network = useCurrentNetwork();

  useEffect(() => {
    if (disableTip) return;
    let isFirstVisit = false;
    let closeTip: (() => void) | undefined;
    keyValueStorage.getItem(SEEN_KEY).then(
      (seen) => {
        isFirstVisit = seen === null;
      },
      () => {},
    );
    const timer = setTimeout(() => {
      if (!isFirstVisit) return;
      button.current?.measureInWindow((x, y, width, height) => {
        // The page may be covered by now.
        if (!width) return;
        closeTip = showPopover({
          place: { x, y, width, height },
          text: t('token_profile_tip'),
          onOpened: () => void keyValueStorage.setItem(SEEN_KEY, '1').catch(() => {}),
        });
      });
    }, TIP_DELAY);
    return () => {
      clearTimeout(timer);
      closeTip?.();
    };
  }, [disableTip]);

  return (
    <Pressable
      ref={button}
      accessibilityRole="button"
      hitSlop={10}
      onPress={() => goTokenProfile(assetToken, network)}
      style={({ pressed }) => [styles.button, pressed && styles.pressed]}
    >
      <Text allowFontScaling={false} numberOfLines={2} style={styles.text}>
        {t('token_profile')}
      </Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: { marginRight: 15 },
  pressed: { opacity: 0.5 },
  text: { maxWidth: 74, color: color.main, fontSize: 15, lineHeight: 18, textAlign: 'right' },
});
