import { Dimensions, PixelRatio, Platform } from 'react-native';
import { getCountry, getDeviceLocale, getDeviceToken, getReadableVersion, getTimeZone } from '@/base/device';
import { getHelpDeskHost } from '@/base/supportHosts';
import { deviceInfo } from '@/platform/deviceInfo';
import { setting } from '@/platform/settings';
import { sendRequest } from '@/services/http/client';
import { selectLocale } from '@/store/deviceSelectors';
import { selectIdentity } from '@/store/wallets/walletSelectors';

export interface Ticket {
  email: string;
  subject: string;
  comment: string;
  currentAddress: string;
  /** What `uploadFiles` gave. */
  attachments: string[];
  tags: string[];
}

export interface Attachment {
  fileName: string;
  /** In base64. */
  data: string;
}

/** A ticket that was given up too early would be filed twice. */
const TICKET_TIMEOUT = 30_000;
const UPLOAD_TIMEOUT = 10_000;
/** What a slow line carries in a millisecond. */
const BYTES_PER_MS = 50;

/** How a ticket's text names the fields of the portrait. */
const portraitLabels = {
  Device: 'Device And OS',
  DeviceLocale: 'Device Locale',
  TimeZone: 'Location',
  Country: 'Country',
  'App-Version': 'App Version',
  'App-Locale': 'App Locale',
  'Screen-Size': 'Screen Size',
  Density: 'Density',
  'Wallet-Address': 'Wallet Address',
  'Device-Token': 'Device Token',
  Identifier: 'Identifier',
};

type PortraitField = keyof typeof portraitLabels;

/** What the help desk shows beside a user's message. */
export function getUserPortrait(walletAddress: string): Record<PortraitField, string> {
  const { width, height } = Dimensions.get('window');
  return {
    Device: [deviceInfo.getBrand(), deviceInfo.getModel(), deviceInfo.getSystemVersion()].join(' '),
    DeviceLocale: getDeviceLocale(),
    TimeZone: getTimeZone(),
    Country: getCountry().name,
    'App-Version': getReadableVersion(),
    'App-Locale': selectLocale(),
    'Screen-Size': `${width}x${height}`,
    Density: `@${PixelRatio.get()}x`,
    'Wallet-Address': walletAddress,
    'Device-Token': getDeviceToken(),
    Identifier: selectIdentity()?.identifier ?? '',
  };
}

const describe = (portrait: Record<PortraitField, string>): string =>
  Object.entries(portrait)
    .map(([field, value]) => `${portraitLabels[field as PortraitField]}: ${value}`)
    .join('\n    \n');

/** Sends the headers given and none of the wallet backend's. */
const post = <Answer>(path: string, type: string, data: unknown, timeout: number) =>
  sendRequest<Answer>({
    method: 'post',
    url: `${getHelpDeskHost()}/api/v2/${path}`,
    headers: { 'Content-Type': type },
    timeout,
    data,
  });

/** Files a ticket at the help desk. */
export async function createRequest(ticket: Ticket): Promise<unknown> {
  const { email, subject, comment, currentAddress, attachments, tags } = ticket;
  const request = {
    requester: { name: getDeviceToken(), email },
    subject,
    comment: { body: comment, uploads: attachments },
    tags: ['2.0', selectLocale(), Platform.OS, getReadableVersion(), ...tags],
    custom_fields: [
      { id: Number(setting('HELP_DESK_EMPTY_FIELD', '0')), value: null },
      {
        id: Number(setting('HELP_DESK_PORTRAIT_FIELD', '0')),
        value: describe(getUserPortrait(currentAddress)),
      },
    ],
  };
  return post('requests', 'application/json', { request }, TICKET_TIMEOUT);
}

const readBytes = ({ data }: Attachment) =>
  Uint8Array.from(atob(data), (character) => character.charCodeAt(0));

/** The tokens under which a ticket names the files, in the order of the files. */
export async function uploadFiles(attachments: Attachment[]): Promise<string[]> {
  const files = attachments.map((attachment) => ({ ...attachment, bytes: readBytes(attachment) }));
  // They travel side by side and share the line.
  const size = files.reduce((sum, { bytes }) => sum + bytes.length, 0);
  const timeout = UPLOAD_TIMEOUT + Math.ceil(size / BYTES_PER_MS);
  const upload = ({ fileName, bytes }: (typeof files)[number]) =>
    post<{ upload?: { token?: string } }>(
      `uploads?filename=${encodeURIComponent(fileName)}`,
      'application/binary',
      bytes,
      timeout,
    );
  const answers = await Promise.all(files.map(upload));
  return answers.map((answer) => answer.upload?.token ?? '');
}
