import type { MakeService } from './service';

/** Risky websites and addresses. */
export const security: MakeService = ({ state }) => ({
  methods: {
    'domain.getList': () => ({ risk_domains: state.riskDomains }),
    'wallet.getInfo': (...queries: { address: string }[]) =>
      queries.flatMap(({ address }) => state.addressInfo.get(address.toLowerCase()) ?? []),
    'whitelist.checkAddress': (...queries: { address: string }[]) =>
      queries.map(({ address }) => ({
        inWhitelist: state.addressInfo.get(address.toLowerCase())?.type === 'normal',
      })),
  },
});
