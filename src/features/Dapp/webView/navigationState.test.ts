import { expect, test } from 'vitest';
import type { PageNotice } from '../bridge/types';
import { followNavigation, isArchive, type NavigationState } from './navigationState';

const SWAP = 'https://swap.example/';
const NEWS = 'https://news.example/';

/** What the header shows after each notice, for a page that its opener called "Swap". */
function follow(presetTitle: string, notices: PageNotice[]) {
  let state: NavigationState = { title: '', url: SWAP, canGoBack: false, pushCount: 0, previousHost: '' };
  return notices.map((notice) => {
    const rules = {
      originHost: 'swap.example',
      presetTitle,
      getFallback: ({ title }: NavigationState) => title || presetTitle,
    };
    state = followNavigation(state, notice, rules);
    return [state.title, state.canGoBack];
  });
}

test("the opener's title stands for its site alone", () => {
  const visit = (url: string, title: string, canGoBack = false) => ({ url, title, canGoBack });
  const visits = [visit(SWAP, 'dex v2'), visit(NEWS, 'News', true), visit(SWAP, 'dex v2', true)];
  expect(follow('Swap', visits)).toEqual([
    ['Swap', false],
    ['News', true],
    ['Swap', true],
  ]);
  // An address that stood in for the title gives way to it.
  expect(follow('', [visit(SWAP, SWAP), visit(SWAP, 'dex v2')])).toEqual([
    [SWAP, false],
    ['dex v2', false],
  ]);
});

test('a site of one document can go back as often as it went on', () => {
  const step = (path: string, api: string) => ({ url: SWAP + path, title: 'dex', api });
  const steps = [
    step('a', 'pushState'),
    step('b', 'pushState'),
    step('c', 'replaceState'),
    step('a', 'popState'),
    step('', 'popState'),
  ];
  expect(follow('', steps).map(([, canGoBack]) => canGoBack)).toEqual([true, true, true, true, false]);
});

test('whatever a page says of its address, it is kept as the browser writes it', () => {
  const state = { title: '', url: SWAP, canGoBack: false, pushCount: 0, previousHost: '' };
  const rules = { originHost: 'swap.example', presetTitle: '', getFallback: () => '' };
  const keep = (url: string) => followNavigation(state, { url }, rules).url;
  expect(['https:///swap.example/', 'https://swap.\nexample/a', 'about:blank'].map(keep)).toEqual([
    SWAP,
    `${SWAP}a`,
    SWAP,
  ]);
});

test('messages that travel as addresses are no pages, and a download is none either', () => {
  const state = { title: '', url: SWAP, canGoBack: false, pushCount: 0, previousHost: '' };
  const rules = { originHost: 'swap.example', presetTitle: '', getFallback: () => '' };
  const notice = { url: 'react-js-navigation://postMessage?{}', api: 'pushState' };
  expect(followNavigation(state, notice, rules)).toMatchObject({ url: SWAP, canGoBack: false });
  expect(isArchive({ url: `${SWAP}app.ZIP`, loading: true })).toBe(true);
  expect(isArchive({ url: `${SWAP}app.zip`, loading: false })).toBe(false);
});
