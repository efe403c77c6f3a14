/*
 * Draws one RPC URL as a radio row with its block height, its ping and an info button. The row
 * holds no state: the parent says whether it is selected, and the latest test result is looked up
 * by URL in the network state context. A new result therefore redraws the row without the parent
 * passing anything down.
 */
import { Pressable, Text, View } from 'react-native';
import { t } from '@/i18n/translate';
import { Image } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';
import { NetworkState } from './NetworkState';
import { useNetworkStateContext } from './NetworkStateContext';

/**
 * Purely visual; the role and the checked state for screen readers are set on the Pressable around
 * it.
 */
export const CircleRadioButton = ({ selected }: { selected: boolean }) => (
  <View style={[styles.circle, selected && styles.selectedCircle]}>
    {selected && <View style={styles.filling} />}
  </View>
);

interface RadioProps {
  selected: boolean;
  text: string;
  blockNumber?: number;
}

/**
 * A height that is missing, 0 or negative is shown as a dash: 17 gives "17", while -1 gives "-".
 */
export const RPCRadioButton = ({ selected, text, blockNumber = 0 }: RadioProps) => (
  <>
    <CircleRadioButton selected={selected} />
    <View style={styles.texts}>
      <Text numberOfLines={1} style={styles.url}>
        {text}
      </Text>
      <Text numberOfLines={1} style={styles.height}>
        {`${t('rpc_settings_label_block_height')}: ${blockNumber > 0 ? blockNumber : '-'}`}
      </Text>
    </View>
  </>
);

interface Props {
  /**
   * The key for the test result and the test ids. It has to be the full URL even where the text
   * shows a masked one.
   */
  url: string;
  /** What is shown of the URL. */
  text: string;
  selected: boolean;
  onSelect: () => void;
  /** Opens what can be done with one of the user's own URLs. */
  onInfo?: () => void;
}

/** An RPC URL to choose, with the latest answer of its node. */
export function RPCSettingItem({ url, text, selected, onSelect, onInfo }: Props) {
  // Undefined until this URL has a result, and also without a context; height, ping and state are
  // then all passed on as undefined.
  const result = useNetworkStateContext()?.networkStates[url];
  return (
    <View style={styles.row}>
      <Pressable
        testID={`rpc-${url}`}
        accessibilityRole="radio"
        accessibilityLabel={text}
        aria-checked={selected}
        onPress={onSelect}
        style={styles.radio}
      >
        <RPCRadioButton selected={selected} text={text} blockNumber={result?.blockNumber} />
      </Pressable>
      <NetworkState ping={result?.ping} state={result?.networkState} />
      <Pressable
        testID={`rpcInfo-${url}`}
        accessibilityRole="button"
        accessibilityLabel={`${t('more')}: ${text}`}
        disabled={!onInfo}
        hitSlop={10}
        onPress={onInfo}
        style={[styles.info, !onInfo && styles.disabledInfo]}
      >
        <Image source={icon.infoGray} style={styles.infoIcon} />
      </Pressable>
    </View>
  );
}

/**
 * Without onInfo the info button is dimmed and disabled but still rendered, so the pings of
 * default and own URLs stay in line.
 */
const styles = StyleSheet.create({
  row: { minHeight: 66, flexDirection: 'row', alignItems: 'center', paddingRight: 16 },
  radio: { flex: 1, alignSelf: 'stretch', flexDirection: 'row', alignItems: 'center', paddingLeft: 16 },
  circle: {
    width: 18,
    height: 18,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 9,
    borderWidth: 1.5,
    borderColor: color.t6,
  },
  selectedCircle: { borderColor: color.main },
  filling: { width: 10, height: 10, borderRadius: 5, backgroundColor: color.main },
  texts: { flex: 1, marginHorizontal: 12 },
  url: { color: color.t2, fontSize: 14, lineHeight: 20 },
  height: { marginTop: 2, color: color.t4, fontSize: 12, lineHeight: 17 },
  info: { marginLeft: 10 },
  disabledInfo: { opacity: 0.2 },
  infoIcon: { width: 18, height: 18 },
});
