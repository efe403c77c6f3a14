/*
 * Wraps expo-camera for phones. Both permission calls reduce the library's answer to one of three
 * states through the same function, and the reader passes on the text of QR codes alone, from the
 * live camera as from a picture file.
 */
import { Camera, CameraView, type PermissionResponse, scanFromURLAsync } from 'expo-camera';
import type { CodeReaderProps } from './cameraTypes';
import type { PermissionState } from './permissionState';

function stateOf({ granted, canAskAgain }: PermissionResponse): PermissionState {
  if (granted) return 'granted';
  // "blocked" means that the system will not show its question again, so asking once more is of no
  // use.
  return canAskAgain ? 'denied' : 'blocked';
}

export const getCameraPermission = async (): Promise<PermissionState> =>
  stateOf(await Camera.getCameraPermissionsAsync());

export const requestCameraPermission = async (): Promise<PermissionState> =>
  stateOf(await Camera.requestCameraPermissionsAsync());

/** The text of the QR code in the picture file; null when there is none. */
export const readCodeFromImage = async (uri: string): Promise<string | null> =>
  (await scanFromURLAsync(uri, ['qr']))[0]?.data ?? null;

export function CodeReader({ onRead, torch = false, style }: CodeReaderProps) {
  return (
    <CameraView
      style={style}
      facing="back"
      enableTorch={torch}
      barcodeScannerSettings={{ barcodeTypes: ['qr'] }}
      onBarcodeScanned={({ data }) => onRead(data)}
    />
  );
}
