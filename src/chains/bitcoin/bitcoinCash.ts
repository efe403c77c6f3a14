export * from '@/chains/bitcoin/cashAddress';
export { bitcoinCashClient } from '@/chains/bitcoin/family';
