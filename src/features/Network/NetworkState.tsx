/*
 * Shows the answer time of an RPC URL and starts the probe that measures it. NetworkStateWithPing
 * asks the shared context to probe, and the result comes back through that context with the URL as
 * key; NetworkState only draws it. Without a provider there is neither probe nor result, and the
 * loading icon stays.
 */
import { memo, useEffect, useRef } from 'react';
import { Text, View } from 'react-native';
import type { ChainType } from '@/base/chainTypes';
import { doNothing } from '@/base/errorReporter';
import { NetworkStates } from '@/chains/networks/rpcHealth';
import { t } from '@/i18n/translate';
import { Image } from '@/ui';
import { Spin } from '@/ui/buttons/Spin';
import { color, icon, StyleSheet } from '@/ui/style';
import { useNetworkStateContext } from './NetworkStateContext';

/**
 * Kept outside the component because a local named color hides the imported palette there.
 */
const GREY = color.t13;

const colors: Partial<Record<NetworkStates, string>> = {
  [NetworkStates.FAST]: '#3AC073',
  [NetworkStates.NORMAL]: color.warningToken,
  [NetworkStates.SLOW]: color.riskToken,
};

/**
 * Offline and disabled have words in place of the time; a ping of 120 in another state reads
 * '120ms'.
 */
function labelOf(state: NetworkStates, ping: number): string {
  if (state === NetworkStates.OFFLINE) return t('rpc_settings_label_ping_error');
  return state === NetworkStates.DISABLED ? t('rpc_network_label_deprecated') : `${ping}ms`;
}

interface Props {
  ping?: number;
  state?: NetworkStates;
}

/** How well an RPC URL answered; a turning icon while it is asked. */
export const NetworkState = memo(function NetworkState({ ping, state }: Props) {
  // Compares with undefined because a ping of 0 is a result too.
  if (ping === undefined || state === undefined) {
    return (
      <Spin duration={1500}>
        <Image source={icon.rpcLoading} style={styles.loading} />
      </Spin>
    );
  }
  const color = colors[state] ?? GREY;
  return (
    <View style={styles.state}>
      <Text numberOfLines={1} style={[styles.label, { color }]}>
        {labelOf(state, ping)}
      </Text>
      <View style={[styles.dot, { backgroundColor: color }]} />
    </View>
  );
});

interface PingProps {
  chainType: ChainType;
  rpc: string;
  /** Probes again when the URL changes. */
  isDetectRPC?: boolean;
}

export function NetworkStateWithPing({ chainType, rpc, isDetectRPC = false }: PingProps) {
  const context = useNetworkStateContext();
  const result = context?.networkStates[rpc];
  const probe = context?.updateNetworkState;

  // Remembers the first probe for callers without isDetectRPC: a new URL is then looked up in the
  // context but not probed from here.
  const wasProbed = useRef(false);
  // Relies on probe keeping its identity; were it new with each result, a row with isDetectRPC
  // would probe without end.
  useEffect(() => {
    if (wasProbed.current && !isDetectRPC) return;
    wasProbed.current = true;
    probe?.(chainType, rpc).catch(doNothing);
  }, [probe, chainType, rpc, isDetectRPC]);

  return <NetworkState ping={result?.ping} state={result?.networkState} />;
}

const styles = StyleSheet.create({
  loading: { width: 16, height: 16 },
  state: { flexDirection: 'row', alignItems: 'center' },
  label: { fontSize: 12, lineHeight: 17 },
  dot: { width: 8, height: 8, marginLeft: 6, borderRadius: 4, opacity: 0.2 },
});
