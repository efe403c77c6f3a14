import { memo, type RefObject, useEffect, useRef } from 'react';
import { Pressable, Text, View } from 'react-native';
import { KEYS, storage } from '@/base/storage';
import { showPopover } from '@/features/Common/popover';
import { t } from '@/i18n/translate';
import { getHelpCenterUrl, toPostView } from '@/services/support/pages';
import { isBackuped } from '@/store/wallets/walletSelectors';
import { Image } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { TAB_NAMES } from '@/ui/navigation/tabNames';
import { icon, StyleSheet } from '@/ui/style';
import type { AssetRowProps } from './AssetRowFrame';
import { sumFrom } from './chainBalances';
import { DetailAssetRow, detailStyles } from './DetailAssetRow';

const LOCKED_ARTICLE = '4408918497561';
const TIP_DELAY = 2000;

const openArticle = () => toPostView(getHelpCenterUrl(LOCKED_ARTICLE), t('ckb_locked_assets'));

const wasTipSeen = () => storage.getItem(KEYS.CKB_PAGE_RE_ENTRY_KEY).then(Boolean, () => false);

const keepTipSeen = () => {
  storage.setItem(KEYS.CKB_PAGE_RE_ENTRY_KEY, '1').catch(() => {
    // The tip shows again the next time.
  });
};

/** Explains locked CKB once per installation, when the row has been on the home page for a while. */
function useLockedTip(anchor: RefObject<View | null>, isWanted: boolean) {
  useEffect(() => {
    if (!isWanted) return;
    let isGone = false;
    let timer: ReturnType<typeof setTimeout> | undefined;
    let close: (() => void) | undefined;

    const show = () => {
      if (NavigationService.getCurrentScreenName() !== TAB_NAMES.AssetsTab) return;
      anchor.current?.measureInWindow((x, y, width, height) => {
        if (isGone) return;
        const place = { x, y, width, height };
        close = showPopover({ place, text: t('ckb_locked_assets_tip'), onOpened: keepTipSeen });
      });
    };

    wasTipSeen().then((isSeen) => {
      if (!isSeen && !isGone) timer = setTimeout(show, TIP_DELAY);
    });
    return () => {
      isGone = true;
      clearTimeout(timer);
      close?.();
    };
  }, [anchor, isWanted]);
}

/** CKB of which a part is locked in cells that hold data. */
export const NervosAssetRow = memo(function NervosAssetRow(props: AssetRowProps) {
  const { assetToken, currentWallet } = props;
  const { balance, locked } = assetToken;
  const mark = useRef<View>(null);
  useLockedTip(mark, Boolean(currentWallet && isBackuped(currentWallet)));

  const lockedLabel = (
    <Pressable accessibilityRole="link" hitSlop={10} style={styles.label} onPress={openArticle}>
      <Text style={detailStyles.label}>{t('locked')}</Text>
      <View ref={mark} style={styles.mark}>
        <Image source={icon.helpGrayMin} style={styles.icon} />
      </View>
    </Pressable>
  );
  return (
    <DetailAssetRow
      {...props}
      total={sumFrom(balance, locked)}
      blocks={[
        { label: t('available'), amount: balance },
        { label: t('locked'), amount: locked, element: lockedLabel },
      ]}
    />
  );
});

const styles = StyleSheet.create({
  label: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start' },
  mark: { marginLeft: 3 },
  icon: { width: 13, height: 13 },
});
