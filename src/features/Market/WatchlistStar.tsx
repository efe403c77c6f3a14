import { Pressable } from 'react-native';
import { useSelector } from 'react-redux';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { dispatch } from '@/store/storeAccessor';
import { Image, Toast } from '@/ui';
import { icon, size } from '@/ui/style';
import { addToWatchlist, removeFromWatchlist, selectWatchlist } from './exchangePairStore';

interface Props {
  /** Without one the button does nothing yet. */
  id?: string;
  /** Reported when the user stars it. */
  event: string;
  onUnstar?: () => void;
}

/** Puts a token or pair into the watchlist and takes it out. */
export function WatchlistStar({ id, event, onUnstar }: Props) {
  const isStarred = useSelector(selectWatchlist).some((slug) => slug === id);

  const press = () => {
    if (!id) return;
    if (isStarred) {
      dispatch(removeFromWatchlist(id));
      onUnstar?.();
      return;
    }
    dispatch(addToWatchlist(id));
    Toast.info(t('starred'));
    track(event, { symbol: id });
  };
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t('watchlist')}
      aria-pressed={isStarred}
      testID="watchlistStar"
      onPress={press}
      style={size.touch}
    >
      <Image source={isStarred ? icon.addToCustomMarketAdded : icon.addToCustomMarket} />
    </Pressable>
  );
}
