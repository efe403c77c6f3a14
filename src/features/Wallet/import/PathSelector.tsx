import { useState } from 'react';
import { View } from 'react-native';
import { type ChainType, isBitcoin, isEos, isEthereum } from '@/base/chainTypes';
import { toPlainCharacters } from '@/base/text';
import { t } from '@/i18n/translate';
import { selectDefaultNetworkByEnv } from '@/store/networks/networkSelectors';
import {
  ETHEREUM_CUSTOM_PATH,
  ETHEREUM_DEFAULT_PATH,
  ETHEREUM_LEDGER_PATH,
  getChainPath,
} from '@/store/wallets/paths';
import { SEGWIT_NONE, SEGWIT_P2WPKH } from '@/store/wallets/sources';
import { TextField } from '@/ui/form/TextField';
import { color, StyleSheet, size } from '@/ui/style';
import { ChoiceRow } from './ChoiceRow';

interface Props {
  chainType: ChainType;
  /** Hears of each path that the user picks or types. */
  handlePathChange: (path: string) => void;
  /** The address type of Bitcoin: the path goes back to its default with it. */
  isP2WPKH?: boolean;
}

/** The last one can be changed by hand. */
function listPaths(chainType: ChainType, isP2WPKH: boolean): { name: string; path: string }[] {
  if (isEthereum(chainType)) {
    return [
      { name: t('default'), path: ETHEREUM_DEFAULT_PATH },
      { name: 'Ledger', path: ETHEREUM_LEDGER_PATH },
      { name: t('custom_path'), path: ETHEREUM_CUSTOM_PATH },
    ];
  }
  if (!isBitcoin(chainType) && !isEos(chainType)) return [];
  const chainId = selectDefaultNetworkByEnv(chainType)?.chainId ?? '';
  const path = getChainPath(chainId, chainType, isP2WPKH ? SEGWIT_P2WPKH : SEGWIT_NONE) ?? '';
  return [{ name: t('default'), path }];
}

function Selector({ chainType, handlePathChange, isP2WPKH = false }: Props) {
  const [paths] = useState(() => listPaths(chainType, isP2WPKH));
  const [chosen, setChosen] = useState(0);
  const [path, setPath] = useState(paths[0]?.path ?? '');
  const isLast = chosen === paths.length - 1;
  if (paths.length === 0) return null;

  const change = (text: string) => {
    setPath(text);
    handlePathChange(text);
  };

  return (
    <>
      <ChoiceRow
        testID="path"
        label={t('path')}
        value={isEthereum(chainType) ? (isLast ? paths[chosen]?.name : path) : undefined}
        choices={paths.map((entry) => ({
          name: entry.name,
          description: entry.path,
          isChosen: entry.path === path,
        }))}
        onChoose={(index) => {
          setChosen(index);
          change(paths[index]?.path ?? '');
        }}
      />
      {isLast ? (
        <View style={styles.field}>
          <TextField
            accessibilityLabel={t('path')}
            testID="pathInput"
            autoCapitalize="none"
            autoCorrect={false}
            autoComplete="off"
            value={path}
            onChangeText={(text) => change(toPlainCharacters(text))}
            style={styles.input}
          />
        </View>
      ) : null}
    </>
  );
}

/** Chooses where in a phrase's tree of keys the wallet lies; nothing for chains with one place only. */
export const PathSelector = (props: Props) => (
  <Selector key={`${props.chainType}-${props.isP2WPKH}`} {...props} />
);

const styles = StyleSheet.create({
  field: {
    paddingHorizontal: 20,
    borderTopWidth: size.pixel,
    borderTopColor: color.t8,
    backgroundColor: color.white,
  },
  input: {
    height: 50,
    padding: 0,
    color: color.label,
    fontSize: 15,
    fontWeight: '500',
  },
});
