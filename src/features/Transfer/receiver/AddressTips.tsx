import { useEffect, useRef, useState } from 'react';
import { Pressable, type View } from 'react-native';
import type { ChainId } from '@/base/caip2';
import type { ChainType } from '@/base/chainTypes';
import { t } from '@/i18n/translate';
import type { NetworkRecord } from '@/store/models/types';
import { Loading } from '@/ui/buttons/Loading';
import { Tip } from '@/ui/overlay/Tip';
import { StyleSheet } from '@/ui/style';
import { Toast } from '@/ui/toast/Toast';
import { ENSResolveError } from './nameErrors';
import { checkReceiver, type DisplayTip, listDisplayTips, type ReceiverTips } from './receiverTips';
import { TipLabel, TipsBubble } from './TipsBubble';

export interface AddressTipsProps {
  network?: NetworkRecord;
  chainId?: ChainId;
  value?: string;
  chainType: ChainType;
  /** Hears the findings and the text they belong to; the checks start anew when another function is given. */
  handleAddressChange?: (tips: ReceiverTips, text: string) => void;
  /** Resolve names and nothing else. */
  onlyENS?: boolean;
  /** The cursor is in the field: what is no name yet may become one. */
  isTyping?: boolean;
}

/** Who stops for so long has finished. */
const PAUSE = 1500;

/** Tells of a name without an address, once it has been written. */
function useProblem(isTyping: boolean): (message: string | undefined) => void {
  const [problem, setProblem] = useState<string>();
  useEffect(() => {
    if (!problem) return;
    const tell = () => {
      Toast.info(problem);
      setProblem(undefined);
    };
    if (!isTyping) return tell();
    const timer = setTimeout(tell, PAUSE);
    return () => clearTimeout(timer);
  }, [problem, isTyping]);
  return setProblem;
}

/** Checks a receiver at every change of its text; findings of a text that has gone are dropped. */
export function AddressTips({
  network,
  chainId,
  value = '',
  chainType,
  handleAddressChange,
  onlyENS = false,
  isTyping = false,
}: AddressTipsProps) {
  const [tips, setTips] = useState<ReceiverTips>();
  const [isBusy, setIsBusy] = useState(false);
  const networkNow = useRef(network);
  networkNow.current = network;
  const setProblem = useProblem(isTyping);

  useEffect(() => {
    let isCurrent = true;
    setTips(undefined);
    setProblem(undefined);
    setIsBusy(value.trim() !== '');
    const query = { text: value, chainType, chainId, network: networkNow.current, onlyENS };
    checkReceiver(query).then(({ tips: found, error }) => {
      if (!isCurrent) return;
      if (error instanceof ENSResolveError) setProblem(error.message);
      setTips(found);
      handleAddressChange?.(found, value);
      setIsBusy(false);
    });
    return () => {
      isCurrent = false;
    };
  }, [value, chainType, chainId, onlyENS, handleAddressChange, setProblem]);

  if (isBusy)
    return <Loading testID="checkingReceiver" accessibilityLabel={t('loading')} style={styles.busy} />;
  const shown = tips ? listDisplayTips(tips) : [];
  return shown[0] ? <TipsLabel first={shown[0]} tips={shown} /> : null;
}

/** The label of the weightiest finding; a bubble with all of them opens by itself and on a press. */
function TipsLabel({ first, tips }: { first: DisplayTip; tips: DisplayTip[] }) {
  const label = useRef<View>(null);

  const open = () =>
    label.current?.measureInWindow((x, y, width, height) => {
      // The answer can come after the label has gone.
      if (!label.current) return;
      Tip.hide();
      Tip.show({
        position: { x: x + width / 2, y: y + height },
        align: 'bottom',
        title: <TipsBubble tips={tips} />,
      });
    });

  const openFirst = useRef(open);
  useEffect(() => {
    const timer = setTimeout(() => openFirst.current(), 0);
    return () => {
      clearTimeout(timer);
      // The bubble speaks of a receiver that is no longer there.
      Tip.hide();
    };
  }, []);

  return (
    <Pressable
      ref={label}
      accessibilityRole="button"
      accessibilityLabel={first.label}
      testID="addressTips"
      hitSlop={8}
      onPress={open}
      style={styles.label}
    >
      <TipLabel tip={first} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  busy: { marginLeft: 8 },
  label: { marginLeft: 8 },
});
