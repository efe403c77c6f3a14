import type { NetworkRecord, WalletRecord } from '@/store/models/types';

// What the start calls of features that the app doesn't have yet. Nothing here does anything: each feature
// takes its lines away and gives the importing module its own.

/** Sessions with DApps over WalletConnect, version 1. */
export const WalletConnectV1Manager = {
  updateSession(_wallet: WalletRecord, _network: NetworkRecord): void {},
  resetInstance(): void {},
};

/** Sessions with DApps over WalletConnect, version 2. */
export async function createSignClient(): Promise<void> {}
export function subscribe(): void {}
export function emitUpdateSession(): void {}
export function updateSession(_wallet: WalletRecord): void {}

/** Loads what the exchange and the market screens show. */
export async function updateQuandrelConfig(): Promise<void> {}
export async function updateQuandrelTokens(): Promise<void> {}
export async function updateOtcConfig(): Promise<void> {}
export async function updateMarketScreenDataAsync(): Promise<void> {}
