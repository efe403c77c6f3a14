/*
 * Lets the user enter, or pick from the contacts, the address that receives a token on another
 * chain. The parent owns the address: typed and mapped input as well as a chosen contact reach it
 * through changeXChainReceiver and come back as xChainReceiver. A tip beside the label explains
 * the field. It shows on a press of the label and whenever the input reports an address after its
 * first report.
 */
import { type Ref, useEffect, useRef, useState } from 'react';
import { Animated, Platform, Pressable, Text, View } from 'react-native';
import type { ChainId } from '@/base/caip2';
import type { ChainType } from '@/base/chainTypes';
import { type TextKey, t } from '@/i18n/translate';
import { Image, Triangle } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { nativeDriver } from '@/ui/nativeDriver';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { ReceiverAddressInput, type ReceiverInputHandle } from './ReceiverAddressInput';

interface Props {
  /**
   * Handed straight to the inner input, so the parent controls that input through it.
   */
  ref?: Ref<ReceiverInputHandle>;
  chainId?: ChainId;
  /** The chain on which the bought token is delivered. */
  xChainType: ChainType;
  xChainReceiver: string;
  changeXChainReceiver: (receiver: string) => void;
}

/**
 * Chains without an entry fall back to the general address text.
 */
const placeholders: Partial<Record<ChainType, TextKey>> = {
  COSMOS: 'input_cosmos_address',
  BITCOIN: 'input_btc_address',
  EOS: 'input_eos_account',
};

/**
 * Both times are in milliseconds.
 */
const FADE = 1000;
const SHOWN = 4000;

/** A tip that fades in, and out again after a while. */
function useTip() {
  const [isVisible, setIsVisible] = useState(false);
  const opacity = useRef(new Animated.Value(0)).current;
  // Held in a ref, so that every render and the cleanup at unmount work on the same array.
  const timers = useRef<ReturnType<typeof setTimeout>[]>([]).current;
  const stop = () => {
    // splice(0) empties the array while it hands over the timers, so a second stop finds nothing
    // left to clear.
    for (const timer of timers.splice(0)) clearTimeout(timer);
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: only at the end
  useEffect(() => stop, []);

  // Starts from whatever opacity the tip has now, so a press during a fade turns it round without
  // a jump to 0 or 1.
  const fade = (toValue: number) =>
    Animated.timing(opacity, { toValue, duration: FADE, useNativeDriver: nativeDriver }).start();
  const show = () => {
    // Without this, timers of an earlier press would cut the new showing short: with presses at 0
    // and 3000 ms, the first one's fade would start at 4000, only a second after the second press.
    stop();
    setIsVisible(true);
    fade(1);
    // The tip starts to fade at 4000 ms and is transparent at 5000. It is unmounted at 8000, well
    // after the fade, so it doesn't vanish half visible.
    timers.push(
      setTimeout(() => fade(0), SHOWN),
      setTimeout(() => setIsVisible(false), 2 * SHOWN),
    );
  };
  return { isVisible, opacity, show };
}

/** Who receives a token that is delivered on another chain. */
export function CrossChainReceiverInput(props: Props) {
  const { ref, chainId, xChainType, xChainReceiver, changeXChainReceiver } = props;
  const { isVisible, opacity, show } = useTip();
  const isInitialised = useRef(false);

  // Called by the contact list. A contact without an address leaves both the receiver and the open
  // list as they are, so the user can choose another one.
  const handleContactSelect = (contact?: { address?: string }) => {
    if (!contact?.address) {
      showAlert('', t('invalid_contact_address'));
      return;
    }
    changeXChainReceiver(contact.address);
    NavigationService.back();
  };
  // The list is told the delivery chain, not the chain of the wallet that pays.
  const openContacts = () =>
    NavigationService.navigate({
      screen: 'ContactList',
      passProps: { chainType: xChainType, handleContactSelect },
    });

  return (
    <View style={styles.frame}>
      <View style={styles.header}>
        <Pressable
          accessibilityRole="button"
          testID="receiverTip"
          hitSlop={8}
          onPress={show}
          style={styles.label}
        >
          <Text style={styles.title}>{t('receiver')}</Text>
          <Image source={icon.inputAlert} style={styles.icon} />
        </Pressable>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('contacts')}
          testID="receiverContacts"
          hitSlop={8}
          onPress={openContacts}
        >
          <Image source={icon.addressBook} style={size.icon} />
        </Pressable>
        {isVisible && (
          <Animated.View pointerEvents="none" style={[styles.tip, { opacity }]}>
            <Triangle direction="left" width={6} height={10} color={color.blockUnderlayColor} />
            <Text style={styles.tipText}>{t('quandrel_xchain_receiver_tip')}</Text>
          </Animated.View>
        )}
      </View>
      <ReceiverAddressInput
        ref={ref}
        testID="xChainReceiver"
        chainId={chainId}
        chainType={xChainType}
        address={xChainReceiver}
        placeholder={t(placeholders[xChainType] ?? 'input_address')}
        onMappingAddress={({ address }) => {
          // The input's first report sets the receiver without the tip, so the tip doesn't open
          // before the user has done anything. Later reports show it. A ref is enough, as nothing
          // drawn depends on the flag.
          if (isInitialised.current) show();
          isInitialised.current = true;
          changeXChainReceiver(address);
        }}
        inputStyle={styles.input}
      />
    </View>
  );
}

/**
 * The header's zIndex keeps the tip, which is positioned outside the row's flow, above the input
 * that is drawn after it.
 */
const styles = StyleSheet.create({
  frame: { paddingVertical: 8 },
  header: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', zIndex: 1 },
  label: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  title: { color: color.t4, fontSize: 13 },
  icon: { width: 16, height: 16 },
  tip: { position: 'absolute', left: 110, top: -4, flexDirection: 'row', alignItems: 'center' },
  tipText: {
    maxWidth: 200,
    padding: 8,
    borderRadius: 6,
    color: color.white,
    fontSize: 11,
    lineHeight: 16,
    backgroundColor: color.blockUnderlayColor,
  },
  input: { height: Platform.OS === 'android' ? 32 : 30, fontSize: 15 },
});
