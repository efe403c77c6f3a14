import { Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { t } from '@/i18n/translate';
import { selectIsOffline } from '@/store/localData/globalSelectors';
import { color, StyleSheet } from '@/ui/style';
import { FeeCountdown } from './FeeCountdown';
import { FeeContent, FeeSpeed, type FeeTexts } from './FeeSingle';

interface Props extends FeeTexts {
  speed?: string;
  editable?: boolean;
  paused?: boolean;
  onRefresh: () => unknown;
}

const REFRESH_SECONDS = 7;

/** A fee that moves with the network, and when it will be looked up again. */
export const FeeRange = ({ fiatFee, tokenFee, speed, paused, editable = true, onRefresh }: Props) => (
  <>
    <View style={styles.content}>
      <View style={styles.header}>
        <Text style={styles.label}>{t('estimated_range')}</Text>
        <FeeCountdown
          size="small"
          seconds={REFRESH_SECONDS}
          paused={paused}
          isOffline={useSelector(selectIsOffline)}
          onRefresh={onRefresh}
        />
      </View>
      <FeeContent fiatFee={fiatFee} tokenFee={tokenFee} />
    </View>
    <FeeSpeed speed={speed} editable={editable} />
  </>
);

const styles = StyleSheet.create({
  content: { flex: 1 },
  header: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', marginBottom: 4 },
  label: { marginRight: 8, color: color.t13, fontSize: 11 },
});
