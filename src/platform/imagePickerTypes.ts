export interface PickOptions {
  /** A new picture from the camera, which the user must have allowed, in place of one that is there. */
  fromCamera?: boolean;
  media?: 'photo' | 'video' | 'mixed';
  /** Lets the user cut the picture. */
  allowsEditing?: boolean;
}

export interface PickedImage {
  uri: string;
  fileName: string;
  mimeType: string;
  /** The file's bytes. */
  base64: string;
  width: number;
  height: number;
}
