export * from '@/base/addresses/cashAddress';
export { bitcoinCashClient } from '@/chains/bitcoin/family';
