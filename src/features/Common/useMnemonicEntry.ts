import { useEffect, useRef, useState } from 'react';
import type { TextInputProps } from 'react-native';
import { t } from '@/i18n/translate';
import {
  type EditingWord,
  findEditingWord,
  lastWrongMnemonicWord,
  replaceWord,
  type Selection,
} from './mnemonicWords';
import type { Banner } from './useBanner';

const CURSOR_DELAY = 100;

export interface MnemonicEntry {
  mnemonic: string;
  isFocused: boolean;
  getEditingWord: () => EditingWord;
  /** Takes a word in place of the one being edited. */
  pick: (word: string) => void;
  clear: () => void;
  /** For the phrase's field. */
  fieldProps: Pick<
    TextInputProps,
    'value' | 'onChangeText' | 'selection' | 'onSelectionChange' | 'onFocus' | 'onBlur'
  >;
}

/** What is typed or pasted as a phrase; a word that can't be part of one is named in the banner. */
export function useMnemonicEntry(banner: Banner, initial = ''): MnemonicEntry {
  const [mnemonic, setMnemonic] = useState(initial);
  const [isFocused, setIsFocused] = useState(false);
  const [selection, setSelection] = useState<Selection>();
  /** Where the cursor is to go; the field moves it by itself otherwise. */
  const [wanted, setWanted] = useState<Selection>();
  const latest = useRef(initial);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  const check = () => {
    if (lastWrongMnemonicWord(latest.current) === undefined) {
      banner.hide();
      return;
    }
    banner.show(() => {
      const word = lastWrongMnemonicWord(latest.current);
      if (word === undefined) return undefined;
      return { type: 'warning', message: t('$word_is_a_invalid_mnemonic_word', { word }) };
    });
  };

  const change = (text: string) => {
    latest.current = text;
    setMnemonic(text);
    setWanted(undefined);
    check();
  };

  const getEditingWord = () => findEditingWord(mnemonic, selection);

  const pick = (word: string) => {
    const { text, cursor } = replaceWord(mnemonic, getEditingWord().index, word);
    change(text);
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setWanted({ start: cursor, end: cursor }), CURSOR_DELAY);
  };

  return {
    mnemonic,
    isFocused,
    getEditingWord,
    pick,
    clear: () => change(''),
    fieldProps: {
      value: mnemonic,
      onChangeText: change,
      selection: wanted,
      onSelectionChange: ({ nativeEvent }) => {
        setSelection(nativeEvent.selection);
        setWanted(undefined);
      },
      onFocus: () => {
        setIsFocused(true);
        check();
      },
      onBlur: () => setIsFocused(false),
    },
  };
}
