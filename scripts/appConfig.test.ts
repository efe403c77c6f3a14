import { expect, test, vi } from 'vitest';

test("phones reach the hosts of the build's settings with encryption alone, however these name them", async () => {
  const settings = {
    MAIN_DOMAIN: 'Maker.example:8443',
    MAIN_DOMAIN_STANDS: 'stand.example, maker.example',
    EOS_STAKEVOTE_HOST: 'vote.example',
    HELP_DESK_HOST: 'https://help.example/desk',
    PRODUCTION_HOSTS: '{"rails":"https://RAILS.example:444/rpc","wallet":"https://maker.example"}',
    SENTRY_URL: 'https://key@reports.example/1',
    WALLET_CONNECT_RELAY_URL: 'wss://relay.example',
    LOCAL_NETWORK: 'http://192.168.1.4:4700',
    APP_ID: 'com.maker.wallet',
  };
  for (const [name, value] of Object.entries(settings)) vi.stubEnv(`EXPO_PUBLIC_${name}`, value);
  const { default: config } = await import('../app.config');
  const { NSExceptionDomains } = config.ios?.infoPlist?.NSAppTransportSecurity ?? {};
  const names = ['maker', 'stand', 'vote', 'help', 'rails', 'reports', 'relay'];
  expect(Object.keys(NSExceptionDomains).sort()).toEqual(names.map((name) => `${name}.example`).sort());
  vi.unstubAllEnvs();
});
