import { type ComponentType, useLayoutEffect, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { type ChainType, isEos } from '@/base/chainTypes';
import { t } from '@/i18n/translate';
import { selectDefaultNetworkByEnv } from '@/store/networks/networkSelectors';
import type { RootState } from '@/store/state';
import { getImportMode, KEYSTORE, MNEMONIC, PRIVATE, PRIVATE_ETH, WATCHING } from '@/store/wallets/sources';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { ScreenMessage } from '@/ui/navigation/ScreenMessage';
import { toScanner } from '@/ui/navigation/toScanner';
import { useSecretParams } from '@/ui/navigation/useSecretParams';
import {
  type ScreenProps,
  type ScreenRoute,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { icon } from '@/ui/style';
import { randomName } from '@/wallet/accounts/identityWallets';
import { EosMnemonicImportForm } from './EosMnemonicImportForm';
import { EosPrivateKeyImportForm } from './EosPrivateKeyImportForm';
import type { ImportFormProps } from './importForm';
import { KeystoreImportForm } from './KeystoreImportForm';
import { MnemonicImportForm } from './MnemonicImportForm';
import { PrivateKeyImportForm } from './PrivateKeyImportForm';
import { type ImportScreenMode, readScan } from './scanRules';
import { WatchImportForm } from './WatchImportForm';

interface Params {
  chainType: ChainType;
  /** Left out: the first one of the chain. */
  mode?: ImportScreenMode;
  /** For the form's main field. */
  content?: string;
}

const getMode = ({ chainType, mode = getImportMode(chainType)[0] }: Params) => mode ?? MNEMONIC;

/** The form of the chain and the mode; nothing for a way that the app doesn't offer. */
function findForm(params: Params): ComponentType<ImportFormProps> | undefined {
  const { chainType } = params;
  switch (getMode(params)) {
    case MNEMONIC:
      return isEos(chainType) ? EosMnemonicImportForm : MnemonicImportForm;
    case PRIVATE:
    case PRIVATE_ETH:
      if (!getImportMode(chainType).includes(PRIVATE)) return undefined;
      return isEos(chainType) ? EosPrivateKeyImportForm : PrivateKeyImportForm;
    case KEYSTORE:
      return KeystoreImportForm;
    case WATCHING:
      return WatchImportForm;
    default:
      return undefined;
  }
}

const getHeader = (route: ScreenRoute) => {
  const params = route.params as Params;
  return {
    title: t('import_$chaintype_wallet', { chainType: randomName(params.chainType) }),
    headerRight: () =>
      findForm(params) ? renderHeaderButtons(route, { id: 'toScanner', icon: icon.scan }) : null,
  };
};

function ImportPage({ navigation, route, ...params }: Params & ScreenProps) {
  const { chainType, content = '' } = params;
  const [importContent, setImportContent] = useState(content);
  const network = useSelector((state: RootState) => selectDefaultNetworkByEnv(state, chainType));
  const Form = findForm(params);

  const header = useRef(() => route && navigation?.setOptions(getHeader(route)));
  useLayoutEffect(() => header.current(), []);

  const handleScanCallback = (text: string) => {
    const place = { mode: getMode(params), chainType, chainId: network?.chainId ?? '' };
    setImportContent(readScan(text, place));
    NavigationService.pop();
  };

  useScreenHandlers({
    toScanner: () =>
      toScanner({ type: 'callback', from: 'WalletImport', chainType, scanCallback: handleScanCallback }),
  });

  if (!Form || !network) return <ScreenMessage text={t('gray_scales_comingsoon')} />;
  return <Form chainType={chainType} chainId={network.chainId} importContent={importContent} />;
}

/** A link can turn the open screen into that of another import, which begins anew. */
function WalletImportScreen(props: Params & ScreenProps) {
  useSecretParams(props);
  return <ImportPage key={[props.chainType, props.mode, props.content].join()} {...props} />;
}

export const WalletImport = withScreenComponent(WalletImportScreen);
