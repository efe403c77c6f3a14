import { fireEvent, render, screen, waitForElementToBeRemoved } from '@testing-library/react';
import { Provider } from 'react-redux';
import { expect, test, vi } from 'vitest';
import { APP_DOWNLOAD_URL, APP_ID } from '@/base/buildConfig';
import { deviceReducer } from '@/store/slices/device';
import type { RootState } from '@/store/state';
import { bindTestStore } from '@/store/testStore';
import { VersionUpgradePopup } from './VersionUpgradePopup';

const openUrl = vi.hoisted(() => vi.fn(async (_url: string) => {}));
vi.mock('@/platform/linking', async (load) => ({ ...(await load<object>()), openUrl }));

const PLAY = 'https://play.google.com/store/apps/details';

function showForced(downloadUrl?: string): void {
  openUrl.mockClear();
  const reduce = (state: Partial<RootState>, action: { type: string }) =>
    ({ device: deviceReducer(state.device, action) }) as RootState;
  const { store } = bindTestStore(reduce({}, { type: 'START' }), reduce);
  render(
    <Provider store={store}>
      <VersionUpgradePopup latest={{ version: '99.0.0', forceUpdate: true, downloadUrl }} isPassive={false} />
    </Provider>,
  );
}

test.each([
  [`${PLAY}?id=${APP_ID}`, `${PLAY}?id=${APP_ID}`],
  [`${APP_DOWNLOAD_URL}/2.apk`, `${APP_DOWNLOAD_URL}/2.apk`],
  ['https://thief.example/velmora.apk', APP_DOWNLOAD_URL],
  [`${PLAY}?id=thief.wallet`, APP_DOWNLOAD_URL],
  ['https://play.google.com@thief.example/', APP_DOWNLOAD_URL],
  ['intent://play.google.com#Intent;package=thief.wallet;end', APP_DOWNLOAD_URL],
  [undefined, APP_DOWNLOAD_URL],
])('a server that names %s has the user go to %s', (told, opened) => {
  showForced(told);
  fireEvent.click(screen.getByText('download_apk_to_upgrade'));
  expect(openUrl.mock.calls).toEqual([[opened]]);
});

test('a forced version can be put off, so that nobody is locked out', async () => {
  showForced();
  fireEvent.click(screen.getByText('upgrade_later'));
  await waitForElementToBeRemoved(() => screen.queryByText('upgrade_later'));
});
