export interface PickedImage {
  uri: string;
  fileName: string;
  mimeType: string;
  /** The file's bytes. */
  base64: string;
  width: number;
  height: number;
}
