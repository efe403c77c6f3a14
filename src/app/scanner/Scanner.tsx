import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { type Choice, handleScheme } from '@/app/scanner/dispatch';
import { addPart, joinParts, type Parts } from '@/app/scanner/parts';
import { ScanFrame } from '@/app/scanner/ScanFrame';
import { ScannerHeader } from '@/app/scanner/ScannerHeader';
import { encodeUrlScheme } from '@/base/codes/scheme';
import { messageOf } from '@/base/text';
import { decodeIbanScheme } from '@/base/validators';
import { t, tt } from '@/i18n/translate';
import { CodeReader } from '@/platform/camera';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { ActionSheet, type ActionSheetHandle, color, icon, StyleSheet } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import type { ScannerParams } from '@/ui/navigation/toScanner';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';

const NO_PARTS: Parts = [];
const NO_CHOICES: Choice[] = [];
/** The camera starts when the screen has slid in. */
const TRANSITION_MS = 300;

/** The screens that scan an address know payment URIs, but not IBAN codes. */
function toPaymentUri(text: string): string {
  const iban = decodeIbanScheme(text) || undefined;
  if (!iban?.to) return text;
  const { to, ...params } = iban;
  return encodeUrlScheme({ targetAddress: to, params });
}

function ScannerScreen({
  type,
  scanCallback,
  scanCancel,
  from,
  selectedWallet,
  navigation,
  route,
}: ScannerParams & ScreenProps) {
  const isArmed = useRef(true);
  const collected = useRef(NO_PARTS);
  const sheet = useRef<ActionSheetHandle>(null);
  const cameraTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const [hasCamera, setHasCamera] = useState(false);
  const [isTorchOn, setIsTorchOn] = useState(false);
  const [parts, setParts] = useState(NO_PARTS);
  const [choices, setChoices] = useState(NO_CHOICES);

  useEffect(() => () => clearTimeout(cameraTimer.current), []);

  const handleCancel = scanCancel ?? (() => NavigationService.pop());
  useScreenHandlers({
    onDidFocus: () => {
      clearTimeout(cameraTimer.current);
      cameraTimer.current = setTimeout(() => setHasCamera(true), TRANSITION_MS);
    },
    // The screen that waits for a text hears of every way to leave without one.
    onBackHandlerEvent: () => {
      scanCancel?.();
      return Boolean(scanCancel);
    },
    handleCancel,
  });

  const showError = (message: string) => {
    const rearm = () => {
      isArmed.current = true;
    };
    showAlert(null, message, [{ text: 'OK', onPress: rearm }]);
  };

  const answer = async (text: string) => {
    if (!scanCallback) return showError('Scan Callback is undefined');
    try {
      await scanCallback(toPaymentUri(text));
    } catch (error) {
      showError(tt(messageOf(error)));
    }
  };

  const collect = (next: Parts) => {
    collected.current = next;
    setParts(next);
  };

  const dispatch = (text: string) => {
    const wallet = selectedWallet ?? selectCurrentWallet();
    handleScheme(text, {
      from,
      wallet,
      network: selectNetworkByWallet(wallet),
      choose: (offered) => {
        setChoices(offered);
        sheet.current?.show();
      },
    });
  };

  const read = (text: string) => {
    // Under the app's lock the camera runs on, for whoever holds the phone.
    if (!isArmed.current || !navigation?.isFocused()) return;
    isArmed.current = false;
    if (type === 'callback') return void answer(text);

    const next = addPart(collected.current, text);
    const whole = next ? joinParts(next) : text;
    if (next && whole === undefined) {
      collect(next);
      isArmed.current = true;
      return;
    }
    collect(NO_PARTS);
    dispatch(whole ?? text);
  };

  return (
    <View style={styles.screen}>
      {hasCamera && <CodeReader onRead={read} torch={isTorchOn} style={styles.camera} />}
      <ScanFrame
        tip={t('scan_qrcode')}
        subTip={from === 'WalletImport' ? '' : t('send_transaction_or_use_wallet_connect')}
        parts={parts}
        hasCorners
        isTorchOn={isTorchOn}
        onToggleTorch={() => setIsTorchOn((isOn) => !isOn)}
      />
      {route && (
        <ScannerHeader
          route={route}
          title={t('scan')}
          leftButtons={[{ id: 'handleCancel', icon: icon.backWhite }]}
        />
      )}
      <ActionSheet
        ref={sheet}
        options={choices.map(({ title }) => title)}
        cancelText={t('cancel')}
        onPress={(index) => choices[index]?.run()}
      />
    </View>
  );
}

ScannerScreen.navigationOptions = { headerShown: false };

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: color.black },
  camera: { position: 'absolute', left: 0, right: 0, top: 0, bottom: 0 },
});

/** Reads QR codes for the screen that opened it, or finds out itself what a code is for. */
export const Scanner = withScreenComponent(ScannerScreen);
