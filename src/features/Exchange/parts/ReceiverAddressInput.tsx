import { type Ref, useCallback, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { type StyleProp, type TextInputProps, type TextStyle, View, type ViewStyle } from 'react-native';
import type { ChainId } from '@/base/caip2';
import { isAddress } from '@/base/chains';
import type { ChainType } from '@/base/chainTypes';
import { messageOf } from '@/base/text';
import { isValidNSDomain } from '@/features/Transfer/receiver/domains';
import { mayBeName } from '@/features/Transfer/receiver/mayBeName';
import { getAddressFromDomain } from '@/features/Transfer/receiver/resolveName';
import { t, tt } from '@/i18n/translate';
import { addressApi } from '@/services/api/address';
import { Toast } from '@/ui';
import { TextField } from '@/ui/form/TextField';
import { color, StyleSheet } from '@/ui/style';

export interface ReceiverMapping {
  /** As typed. */
  address: string;
  /** As resolved; empty where a name has no address. */
  mappingAddress: string;
}

const NO_CATEGORY = { category: '', message: '', gas: 0, data: '' };
export type ReceiverCategory = typeof NO_CATEGORY;

export interface ReceiverInputHandle {
  /** Takes the text on the screen without waiting for a pause, and answers the address that it means. */
  settle: () => Promise<string>;
}

type ChangeAddress = (text: string, chainType?: ChainType) => Promise<boolean>;

interface Props extends Omit<TextInputProps, 'value' | 'onChangeText' | 'style'> {
  ref?: Ref<ReceiverInputHandle>;
  address?: string;
  chainType?: ChainType;
  chainId?: ChainId | null;
  onMappingAddress: (mapping: ReceiverMapping) => void;
  onMappingCategory?: (category: ReceiverCategory) => void;
  onMappingNSCategory?: (serviceName: string, address: string) => void;
  /** Hears when a name is being looked up. */
  onLoading?: (isLoading: boolean) => void;
  /** Gets the operation that takes a text as if it had been typed. */
  setMappingFunction?: (changeAddress: ChangeAddress) => void;
  /** Takes every text at once and as it stands. */
  disableValidateOnChange?: boolean;
  containerStyle?: StyleProp<ViewStyle>;
  inputStyle?: StyleProp<TextStyle>;
}

const PAUSE = 1000;

async function findCategory(address: string, { chainType, chainId }: Props): Promise<ReceiverCategory> {
  if (!chainType || !isAddress(address, chainType)) return NO_CATEGORY;
  const [info] = await addressApi.getInfo([{ address, chainType, chainId: chainId ?? undefined }]);
  if (!info || info.type === 'nowatch') return NO_CATEGORY;
  const { type, message, gas, data } = info;
  return { category: type, message: message ?? '', gas: Number(gas ?? 0), data: String(data ?? '') };
}

/** The address of a receiver on another chain, or a name that stands for it. */
export function ReceiverAddressInput(props: Props) {
  const {
    ref,
    address = '',
    chainType,
    chainId,
    onMappingAddress,
    onMappingCategory,
    onMappingNSCategory,
    onLoading,
    setMappingFunction,
    disableValidateOnChange,
    editable = true,
    containerStyle,
    inputStyle,
    ...field
  } = props;
  const [text, setText] = useState(address);
  const latest = useRef(props);
  latest.current = props;
  const memory = useRef({
    text: address,
    /** What the owner has heard last, and may hand back. */
    told: undefined as string | undefined,
    run: 0,
    timer: undefined as ReturnType<typeof setTimeout> | undefined,
    isPending: false,
    settled: Promise.resolve(''),
  }).current;

  const take = useCallback(
    async (typed: string, type = latest.current.chainType): Promise<string> => {
      memory.run += 1;
      const { run } = memory;
      const isLatest = () => memory.run === run;
      const trimmed = typed.trim();
      const report = (mappingAddress: string, serviceName = '') => {
        const { onMappingAddress, onMappingCategory, onMappingNSCategory } = latest.current;
        memory.told = typed;
        onMappingAddress({ address: typed, mappingAddress });
        onMappingNSCategory?.(serviceName, serviceName && mappingAddress);
        if (!onMappingCategory) return;
        findCategory(mappingAddress, { ...latest.current, chainType: type }).then(
          (category) => isLatest() && onMappingCategory(category),
          () => isLatest() && onMappingCategory(NO_CATEGORY),
        );
      };
      if (latest.current.disableValidateOnChange || !type || !isValidNSDomain(trimmed)) {
        report(trimmed);
        return trimmed;
      }
      latest.current.onLoading?.(true);
      try {
        if (!(await mayBeName(trimmed, type))) {
          if (isLatest()) report(trimmed);
          return trimmed;
        }
        const resolved = await getAddressFromDomain(trimmed, type);
        if (isLatest()) report(resolved.address, resolved.serviceName);
        return resolved.address;
      } catch (error) {
        if (isLatest()) {
          Toast.info(tt(messageOf(error)));
          report('');
        }
        return '';
      } finally {
        if (isLatest()) latest.current.onLoading?.(false);
      }
    },
    [memory],
  );

  const takeNow = useCallback(
    (typed: string, type?: ChainType) => {
      clearTimeout(memory.timer);
      memory.isPending = false;
      memory.settled = take(typed, type);
      return memory.settled;
    },
    [memory, take],
  );

  useImperativeHandle(ref, () => {
    const settle = async (): Promise<string> => {
      if (memory.isPending) void takeNow(memory.text);
      const { settled } = memory;
      const meant = await settled;
      // The user may have typed on while a name was looked up.
      return memory.isPending || settled !== memory.settled ? settle() : meant;
    };
    return { settle };
  }, [memory, takeNow]);

  const handleChange = (typed: string) => {
    memory.text = typed;
    setText(typed);
    clearTimeout(memory.timer);
    if (disableValidateOnChange) {
      void takeNow(typed);
      return;
    }
    // An answer about the former text is none by now.
    memory.run += 1;
    memory.isPending = true;
    memory.timer = setTimeout(() => void takeNow(typed), PAUSE);
  };

  const knownChain = useRef(chainType);
  useEffect(() => {
    // An owner may hand back what it was told, while the user types on.
    if (address === memory.told && chainType === knownChain.current) return;
    knownChain.current = chainType;
    const isOpening = memory.told === undefined;
    memory.text = address;
    setText(address);
    if (isOpening || !latest.current.disableValidateOnChange) void takeNow(address, chainType);
  }, [address, chainType, memory, takeNow]);

  useEffect(() => {
    latest.current.setMappingFunction?.(async (typed, type) => {
      const meant = await takeNow(typed, type);
      return Boolean(meant) || !typed.trim();
    });
    return () => {
      clearTimeout(memory.timer);
      memory.run += 1;
    };
  }, [memory, takeNow]);

  return (
    <View style={containerStyle}>
      <TextField
        placeholder={t('input_address')}
        accessibilityLabel={field.placeholder ?? t('input_address')}
        autoCapitalize="none"
        autoComplete="off"
        autoCorrect={false}
        {...field}
        editable={editable}
        value={text}
        onChangeText={handleChange}
        style={[styles.input, { color: editable ? color.t2 : color.t4 }, inputStyle]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  input: { padding: 0, fontSize: 13 },
});
