import { render, screen } from '@testing-library/react';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { expect, test } from 'vitest';
import { defaultOptions, type PageOptions } from '../bridge/pageOptions';
import { PageOptionsContext } from './PageOptionsContext';
import { WebViewHeader } from './WebViewHeader';

const doNothing = () => {};

test.each<[string, Partial<PageOptions>]>([
  ['lies over the page', { trans: '1' }],
  ['appears over the page', { trans: '1', trans_y: '100' }],
  ['disappears above the page', { trans_y: '100' }],
])('menu and cross keep the app’s colours in a header that %s', (_, options) => {
  render(
    <SafeAreaInsetsContext.Provider value={{ top: 0, bottom: 0, left: 0, right: 0 }}>
      <PageOptionsContext.Provider value={{ ...defaultOptions, hfg: '#ffffff', hbg: '#000000', ...options }}>
        <WebViewHeader title="" canGoBack={false} goBack={doNothing} close={doNothing} showMenu={doNothing} />
      </PageOptionsContext.Provider>
    </SafeAreaInsetsContext.Provider>,
  );
  const capsule = screen.getByTestId('webViewClose').parentElement as HTMLElement;
  expect(getComputedStyle(capsule).backgroundColor).toBe('rgb(255, 255, 255)');
  expect(capsule.innerHTML).not.toContain('flood-color="#ffffff');
});
