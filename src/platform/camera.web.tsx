/*
 * Reads QR codes in a browser, from the live camera or from picture files. Frames and files alike
 * are painted on a canvas and handed as raw pixels to a decoder that is loaded on demand. In the
 * reader the effects form a chain: one obtains the stream, the next loads the decoder once there
 * is a stream, and another reads frames at an interval once both are there. If the camera cannot
 * be started, a file field takes the place of the video, and the decoder is loaded when a picture
 * is chosen.
 */
import { type ChangeEvent, type CSSProperties, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { CodeReaderProps } from './cameraTypes';
import type { decodePicture, Picture } from './codeDecoder';
import type { PermissionState } from './permissionState';
import { showShortToast } from './shortToast';
import { platformText } from './texts';
import { WEB_FONT } from './webFont';

const READ_INTERVAL_MS = 150;
const LARGEST_SIDE = 1000;

const RETRY_MS = 1000;

/** Large, and of no use before the camera runs. A load that fails can be tried again. */
const loadDecoder = () => import('./codeDecoder');

const tellOffline = () => showShortToast(platformText('network_error'));

const hasNoCamera = (error: unknown) =>
  !navigator.mediaDevices || (error instanceof DOMException && error.name === 'NotFoundError');

/**
 * Being `async`, it turns a missing `mediaDevices` into a rejected promise rather than an
 * exception at the call, so callers handle both kinds of failure in one place.
 */
const startCamera = async () =>
  navigator.mediaDevices.getUserMedia({ audio: false, video: { facingMode: 'environment' } });

const stopCamera = (stream: MediaStream) => {
  for (const track of stream.getTracks()) track.stop();
};

export async function getCameraPermission(): Promise<PermissionState> {
  // Some browsers don't tell this permission apart.
  const status = await navigator.permissions?.query({ name: 'camera' }).catch(() => undefined);
  // A question not asked yet, a refusal and a browser that cannot tell all come out as "denied";
  // "blocked" is not used here.
  return status?.state === 'granted' ? 'granted' : 'denied';
}

/** Without a camera the answer is "granted" too: the reader then takes picture files. */
export async function requestCameraPermission(): Promise<PermissionState> {
  try {
    // The stream is opened just to make the browser ask; unless it is stopped, the camera stays
    // on.
    stopCamera(await startCamera());
    return 'granted';
  } catch (error) {
    return hasNoCamera(error) ? 'granted' : 'denied';
  }
}

function drawPicture(image: HTMLVideoElement | ImageBitmap, width: number, height: number): Picture | null {
  // Pictures are shrunk, never enlarged: 4000 × 3000 gives a scale of 0.25 and a canvas of 1000 ×
  // 750, while 640 × 480 keeps its size.
  const scale = Math.min(1, LARGEST_SIDE / Math.max(width, height));
  const canvas = document.createElement('canvas');
  canvas.width = Math.round(width * scale);
  canvas.height = Math.round(height * scale);
  const context = canvas.getContext('2d', { willReadFrequently: true });
  // `getImageData` throws on an empty canvas, and a very narrow picture can round to one: 3000 × 1
  // becomes 1000 × 0.
  if (!context || canvas.width === 0 || canvas.height === 0) return null;
  // Transparent parts count as white paper.
  context.fillStyle = '#fff';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.drawImage(image, 0, 0, canvas.width, canvas.height);
  return context.getImageData(0, 0, canvas.width, canvas.height);
}

/** The text of the QR code in the picture file; null when there is none. */
export async function readCodeFromImage(uri: string): Promise<string | null> {
  const { decodePicture } = await loadDecoder();
  const image = await createImageBitmap(await (await fetch(uri)).blob());
  const picture = drawPicture(image, image.width, image.height);
  image.close();
  return picture && decodePicture(picture);
}

/** The camera's picture; on a device without a camera a field for picture files. */
export function CodeReader({ onRead, torch = false, style }: CodeReaderProps) {
  const video = useRef<HTMLVideoElement>(null);
  const [stream, setStream] = useState<MediaStream>();
  const [takesFiles, setTakesFiles] = useState(false);
  const [decode, setDecode] = useState<typeof decodePicture>();
  const report = useRef(onRead);
  // The interval and the file field call through this ref, so they reach the newest `onRead`
  // without an effect having to start again when the parent passes another function.
  report.current = onRead;

  useEffect(() => {
    let left = false;
    let started: MediaStream | undefined;
    startCamera().then(
      (camera) => {
        // The browser may answer after the reader has gone. The cleanup has run by then and found
        // no stream to stop, so a late one is stopped here.
        if (left) stopCamera(camera);
        else {
          started = camera;
          setStream(camera);
        }
      },
      () => setTakesFiles(true),
    );
    return () => {
      left = true;
      if (started) stopCamera(started);
    };
  }, []);

  useEffect(() => {
    if (!stream) return;
    let left = false;
    let timer: ReturnType<typeof setTimeout>;
    const load = async (tell?: () => void) => {
      try {
        const { decodePicture } = await loadDecoder();
        // React calls a function that is given to a setter, so the decoder is wrapped in another
        // one to be stored itself.
        setDecode(() => decodePicture);
      } catch {
        if (left) return;
        tell?.();
        // The timer calls `load` without `tell`, so the user hears of the failure once per stream
        // while the attempts go on.
        timer = setTimeout(load, RETRY_MS);
      }
    };
    void load(tellOffline);
    return () => {
      left = true;
      clearTimeout(timer);
    };
  }, [stream]);

  useEffect(() => {
    const element = video.current;
    if (!stream || !element) return;
    // The video gets its stream before the decoder is there, so the user sees the camera's picture
    // during the load.
    element.srcObject = stream;
    if (!decode) return;
    const timer = setInterval(() => {
      if (element.readyState < element.HAVE_CURRENT_DATA) return;
      const picture = drawPicture(element, element.videoWidth, element.videoHeight);
      const text = picture && decode(picture);
      if (text) report.current(text);
    }, READ_INTERVAL_MS);
    return () => clearInterval(timer);
  }, [stream, decode]);

  useEffect(() => {
    const [track] = stream?.getVideoTracks() ?? [];
    const light = { advanced: [{ torch } as MediaTrackConstraintSet] };
    // A camera without a light refuses.
    track?.applyConstraints(light).catch(() => undefined);
  }, [stream, torch]);

  const readFile = async (event: ChangeEvent<HTMLInputElement>) => {
    const [file] = event.target.files ?? [];
    // Browsers report no change when the same file is chosen twice, so the field is emptied. The
    // file is taken out first, as this empties the list too.
    event.target.value = '';
    if (!file) return;
    // `readCodeFromImage` loads the decoder itself, but its failures are all turned into null
    // below. Loading it here first tells a lost connection from a picture without a code.
    const decoder = await loadDecoder().catch(() => undefined);
    if (!decoder) return tellOffline();
    const address = URL.createObjectURL(file);
    const text = await readCodeFromImage(address).catch(() => null);
    URL.revokeObjectURL(address);
    if (text) report.current(text);
    else showShortToast(platformText('no_qrcode_in_picture'));
  };

  return (
    <View style={[styles.container, style]}>
      {takesFiles ? (
        <label style={pictureField}>
          {platformText('select_picture')}
          <input
            type="file"
            accept="image/*"
            data-testid="codeReaderFile"
            onChange={readFile}
            style={coveringInput}
          />
        </label>
      ) : (
        <video
          ref={video}
          autoPlay
          muted
          playsInline
          style={{ width: '100%', height: '100%', objectFit: 'cover' }}
        />
      )}
    </View>
  );
}

/**
 * The relative position makes the label the frame in which the invisible file field is placed.
 */
const pictureField: CSSProperties = {
  position: 'relative',
  boxSizing: 'border-box',
  maxWidth: 168,
  padding: '11px 18px',
  borderRadius: 22,
  background: '#fff',
  color: '#191c1e',
  font: `500 15px/22px ${WEB_FONT}`,
  textAlign: 'center',
};

const coveringInput: CSSProperties = {
  position: 'absolute',
  inset: 0,
  width: '100%',
  opacity: 0,
  cursor: 'pointer',
};

const styles = StyleSheet.create({
  container: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden', backgroundColor: '#000' },
});
