import { expect, test, vi } from 'vitest';
import { chainClients } from '@/chains/chainClients';
import { seal } from '@/wallet/signer/seal';
import { findReceivers } from './facts';
import { readFacts } from './readFacts';

const EVE = '15p4Nnnty4Zr9fmXZJV6EtQyCbzqynEJbLt3vKdUFpbpAfCY';
const addProxy = { callIndex: '0x1d01', args: { delegate: { id: EVE }, proxy_type: 'Any', delay: 0 } };

test.each<[string, object, boolean]>([
  ['proxy.addProxy', addProxy.args, true],
  ['proxy.proxy', { real: { id: EVE }, force_proxy_type: null, call: addProxy }, true],
  ['utility.batchAll', { calls: [addProxy] }, true],
  ['recovery.createRecovery', { friends: [EVE], threshold: 1, delay_period: 0 }, true],
  ['utility.batch', { calls: [{ callIndex: '0x1b00', args: { friends: [EVE], threshold: 1 } }] }, true],
  ['proxy.removeProxy', addProxy.args, false],
  ['balances.transfer', { dest: { id: EVE }, value: 1 }, false],
])('%s gives the account away: %s', async (name, args, isHandover) => {
  const [sectionName, methodName] = name.split('.');
  const decoded = { args, method: { sectionName, methodName } };
  vi.spyOn(chainClients.KUSAMA, 'decodeMethod').mockResolvedValue(decoded as never);
  const payload = {
    address: 'me',
    nonce: 0,
    blockHash: '',
    genesisHash: '',
    specVersion: 1,
    transactionVersion: 1,
  };
  const call = { ...payload, method: '0x01', era: '0x00', input: { rawData: '' } };
  const facts = await readFacts(seal({ ...call, chainType: 'KUSAMA' }));
  expect(facts.deeds).toMatchObject([
    { kind: 'action', [isHandover ? 'holders' : 'receivers']: [expect.anything()] },
  ]);
  expect(findReceivers(facts)).toEqual([EVE]);
});
