/*
 * Runs the browser's reporter against a stubbed `fetch` that takes each envelope apart and
 * collects it in `sent`, then checks the scrubber on its own. The reporter keeps its state in its
 * module, so the steps of the first test build on each other: processors and tags added earlier
 * still hold after the second `init`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { crashReporting } from './crashReporting';
import { scrub } from './reportScrubber';

const sent: { address: string; type: string; item: Record<string, unknown> }[] = [];

beforeEach(() => {
  sent.length = 0;
  vi.stubGlobal('fetch', async (address: string, { body }: { body: string }) => {
    // An envelope has three lines: its own header, the item's header and the item.
    const [, head, item] = body.split('\n').map((line) => JSON.parse(line));
    sent.push({ address, type: head.type, item });
    return new Response();
  });
});

afterEach(() => {
  vi.unstubAllGlobals();
});

/**
 * `init` with a DSN also sends a session, which is not counted here.
 */
const events = () => sent.filter(({ type }) => type === 'event');

test('a report waits for its processor and carries its scope', async () => {
  const told = vi.fn();
  crashReporting.addReportProcessor((_report, error) => told(error));
  crashReporting.init({ dsn: '' });
  crashReporting.captureMessage('no service');
  // No waiting is needed: the first processor is called before `captureMessage` returns.
  expect(told).toHaveBeenCalledWith('no service');

  crashReporting.init({ dsn: 'https://0123@errors.example/path/42' });
  crashReporting.setTag('environment', 'prod');
  let release = () => {};
  // Only a report with the `held` tag has to wait, until `release` is called; for others the
  // processor returns nothing.
  crashReporting.addReportProcessor(({ tags }) =>
    tags?.held ? new Promise<void>((resolve) => (release = resolve)) : undefined,
  );

  crashReporting.withScope((scope) => {
    scope.setTags({ held: 'yes' });
    crashReporting.captureException(new TypeError('first'));
  });
  crashReporting.captureMessage('second');
  // The second report overtakes the first, since each waits for its own run of the processors.
  await vi.waitFor(() => expect(events()).toHaveLength(1));
  expect(events()[0]?.item).toMatchObject({ message: 'second', tags: { environment: 'prod' } });
  expect(events()[0]?.item.tags).not.toHaveProperty('held');

  release();
  await vi.waitFor(() => expect(events()).toHaveLength(2));
  const { address, item } = events()[1] ?? {};
  // The last part of the DSN's path moves behind `/api/`, and the key before the @ goes into the
  // query.
  expect(address).toMatch(/^https:\/\/errors\.example\/path\/api\/42\/envelope\/\?sentry_key=0123/);
  expect(item).toMatchObject({ tags: { held: 'yes' }, exception: { values: [{ type: 'TypeError' }] } });
});

test('secrets never leave in a report', () => {
  const privateKey = 'ac0974bec39a17e36ba4a6b4d238ff944bacb478cbed5efcae784d7bf4f2ff80';
  // Twelve words, the first with a capital letter.
  const phrase = `Test ${'test '.repeat(10)}junk`;
  const tezosKey = 'edsk3QoqBuvdamxouPhin7swCvkQNgq4jP5KZPbwWNnwdZpSpJiEbq';
  const report = {
    message: `cannot sign with 0x${privateKey}`,
    extra: {
      password: 'hunter2',
      params: [{ derivedKey: 'abcdef', note: `phrase: ${phrase}` }],
      other: tezosKey,
      entered: 'L4rK1yDtCWekvXuE6oXD9jCYfFNV2cWRpVuPLBcCU2z8TrisoyY1',
      url: 'velmorav2://wc?uri=wc:1@2&symKey=99887766',
      headers: { Authorization: 'Token 1234567890' },
      address: '0x52908400098527886E0F7030069857D2E4169EE7',
    },
  };
  const text = JSON.stringify(scrub(report));
  for (const secret of [
    privateKey,
    phrase,
    tezosKey,
    'hunter2',
    'abcdef',
    'L4rK1y',
    '99887766',
    '1234567890',
  ]) {
    expect(text).not.toContain(secret);
  }
  // An account address of 40 hex digits has to stay readable, unlike the private key of 64.
  expect(text).toContain('0x52908400098527886E0F7030069857D2E4169EE7');
});
