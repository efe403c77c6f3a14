import { version } from '../../package.json';

export interface Notification {
  id: number | string;
  category: string;
  /** In seconds. */
  timestamp: number;
  displayGroup?: 'wallet' | 'system';
  [field: string]: unknown;
}

export interface Profile {
  email: string;
  quizPassed: boolean;
}

/** An output of a Bitcoin-like chain that can be spent; the amount is in satoshis. */
export interface Coin {
  txHash: string;
  vout: number;
  amount: number;
  /** In hexadecimal. */
  script: string;
}

/** What the backend remembers. Tests and developers change it at will while the network runs. */
export interface State {
  /** Whether callers without a valid login token get HTTP 401. */
  requiresLogin: boolean;
  /** The valid login tokens; clear them to let every login expire. */
  tokens: Set<string>;
  /** Registrations by device token. */
  devices: Map<string, unknown>;
  /** Profiles by the identifier of the identity. */
  profiles: Map<string, Profile>;
  notifications: Notification[];
  riskDomains: { domain: string; level: 'WARNING' | 'BLOCK' }[];
  /** What the security service knows, by address in lower case. */
  addressInfo: Map<string, { type: 'normal' | 'warning' | 'block'; message: string }>;
  /** The coins of Bitcoin, Litecoin and Bitcoin Cash, and the heights at which transactions were sent. */
  bitcoin: { coins: Coin[]; sent: Map<string, number> };
  latestVersion: {
    version: string;
    forceUpdate: boolean;
    alert: boolean;
    checkFrequency: number;
    downloadUrl: string;
    title: string;
    body: string;
    changelog: string;
  };
}

export const makeState = (): State => ({
  requiresLogin: false,
  tokens: new Set(),
  devices: new Map(),
  profiles: new Map(),
  notifications: [],
  riskDomains: [
    { domain: 'risky.example', level: 'WARNING' },
    { domain: 'stolen.example', level: 'BLOCK' },
  ],
  addressInfo: new Map(),
  bitcoin: { coins: [], sent: new Map() },
  latestVersion: {
    version,
    forceUpdate: false,
    alert: false,
    checkFrequency: 86_400,
    downloadUrl: '',
    title: '',
    body: '',
    changelog: '',
  },
});
