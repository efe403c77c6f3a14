import { type ReactNode, useRef } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { t } from '@/i18n/translate';
import { Image, Toast } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet } from '@/ui/style';
import {
  GRAY_SCALES_ALERT_TYPES,
  getGrayScalesFromPath,
  getGrayScalesLabel,
  getReason,
  isFeatureOn,
} from './grayScales';

interface Props {
  /** Dotted, as in "MarketTab.Trade". */
  path: string;
  /** Shows nothing in place of a feature that is off. */
  hidden?: boolean;
  /** Shown in its place. */
  replacement?: ReactNode;
  children?: ReactNode;
}

const openReason = (url: string) => NavigationService.navigate({ screen: 'DappView', passProps: { url } });

/** A feature that is in use stays, whatever the backend says meanwhile; one that is off comes with its permission. */
function useIsOn(path: string): boolean {
  const isAllowed = useSelector(() => isFeatureOn(getGrayScalesFromPath(path)));
  const pathInUse = useRef('');
  if (isAllowed) pathInUse.current = path;
  return pathInUse.current === path;
}

/** Shows its children where the backend lets the feature run, and else why it doesn't. */
function Gate({ path, hidden = false, replacement, children }: Props) {
  if (useIsOn(path)) return children;
  if (hidden) return null;
  if (replacement) return replacement;

  const rule = getGrayScalesFromPath(path);
  const url = rule?.url;
  return (
    <View style={styles.page}>
      <Image source={icon.placeholderNoResult} style={styles.picture} />
      <Text style={styles.label}>{getGrayScalesLabel(rule)}</Text>
      {url ? (
        <Pressable accessibilityRole="link" hitSlop={8} onPress={() => openReason(url)} style={styles.button}>
          <Text style={styles.link}>{t('view_detail')}</Text>
        </Pressable>
      ) : null}
    </View>
  );
}

interface GuardedAction {
  callback: () => void;
  /** Runs before the user is told that the feature is off. */
  onToastRenderBefore?: () => void;
}

const TOAST_DURATION = 5000;
const TOAST_LEAVES_AFTER = 350;

/** Runs the action where the backend lets the feature run, and else tells why it doesn't. */
function InterceptAction(path: string, action: GuardedAction | (() => void)): void {
  const { callback, onToastRenderBefore }: GuardedAction =
    typeof action === 'function' ? { callback: action } : action;
  const rule = getGrayScalesFromPath(path);
  if (isFeatureOn(rule)) {
    callback?.();
    return;
  }

  const url = rule?.url;
  const openDetail = (address: string) => {
    openReason(address);
    toast.autoHide({ duration: TOAST_LEAVES_AFTER });
  };
  onToastRenderBefore?.();
  const toast = Toast.show({
    type: rule?.reason ? GRAY_SCALES_ALERT_TYPES[getReason(rule)] : 'warning',
    message: getGrayScalesLabel(rule),
    align: 'center',
    duration: TOAST_DURATION,
    elements: url ? (
      <Pressable
        accessibilityRole="link"
        hitSlop={8}
        onPress={() => openDetail(url)}
        style={styles.toastButton}
      >
        <Text style={styles.toastLink}>{t('view_detail')}</Text>
      </Pressable>
    ) : undefined,
  });
}

export const GrayScalesGate = Object.assign(Gate, { InterceptAction });

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 30 },
  picture: { width: 75, height: 75 },
  label: { marginTop: 12, color: color.t4, fontSize: 13, lineHeight: 20, textAlign: 'center' },
  button: { marginTop: 14 },
  link: { color: color.main, fontSize: 14, lineHeight: 20 },
  toastButton: { alignSelf: 'flex-end', marginTop: 6 },
  toastLink: { color: color.white, fontSize: 13, lineHeight: 19, textDecorationLine: 'underline' },
});
