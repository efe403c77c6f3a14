export { litecoinClient } from '@/chains/bitcoin/family';
