export interface ShareContent {
  title?: string;
  message?: string;
  /** A web address or a data URI. */
  url?: string;
  subject?: string;
  /** MIME type of the data URI. */
  type?: string;
}
