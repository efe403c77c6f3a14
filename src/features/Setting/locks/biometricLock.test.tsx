/*
 * Checks the biometric lock from both sides: the switch in the settings that stores it, and the
 * door that it opens. Only the edges are mocked, namely the platform's prompt and alert and the
 * navigation, so touchIDAuth, unlock and the store run for real. Tests hold a prompt open, look at
 * the state in between, then settle it and let promises and fake time pass. They count on is.iOS()
 * being false, as the pattern switch would otherwise never show.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { renderScreen } from '@/features/Identity/testScreen';
import { updateGesturePassword } from '@/native/gestureLock';
import { makeBiometricError } from '@/platform/biometricsTypes';
import { selectEnabledTouchID, selectGesturePassword } from '@/store/deviceSelectors';
import { dispatch } from '@/store/storeAccessor';
import { DoorTouchID } from './DoorTouchID';
import { SecuritySetting } from './SecuritySetting';

/**
 * Hoisted because vi.mock is moved above the imports, and its factories need these values by then.
 */
const app = vi.hoisted(() => ({
  mode: 'fingerprint',
  authenticate: vi.fn(),
  release: vi.fn(async () => {}),
  alert: vi.fn(),
  lock: { replace: vi.fn(), popStack: vi.fn(), navigate: vi.fn() },
}));
vi.mock('@/platform/biometrics', () => ({
  // Read at each call, so a test can change the mode before it renders.
  getBiometricMode: async () => app.mode,
  authenticateBiometrically: app.authenticate,
  cancelBiometricPrompt: app.release,
}));
vi.mock('@/platform/alert', () => ({ alert: app.alert }));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: { execDelayTaskSoon() {} },
  lockNavigation: app.lock,
}));

/** Lets promises settle first, then time pass. */
async function pass(ms = 0): Promise<void> {
  await act(() => vi.advanceTimersByTimeAsync(0));
  await act(() => vi.advanceTimersByTimeAsync(ms));
}

/** The prompt as it stays open until the test ends it. */
function holdPrompt() {
  // The promise's executor runs at once, so the real resolve and reject have replaced these empty
  // ones before the object is returned.
  const end = { resolve: () => {}, reject: (_error: Error) => {} };
  app.authenticate.mockReturnValueOnce(
    new Promise<void>((resolve, reject) => Object.assign(end, { resolve, reject })),
  );
  return end;
}

beforeEach(() => {
  vi.useFakeTimers();
  // Clears the calls but keeps the implementations; release needs its own, since touchIDAuth
  // chains a catch to the result.
  vi.clearAllMocks();
  app.mode = 'fingerprint';
});
afterEach(() => vi.useRealTimers());

describe('the switch of the biometric lock', () => {
  const toggle = async () => {
    fireEvent.keyDown(screen.getByRole('switch'), { key: 'Enter' });
    await pass(300);
  };
  const shown = () => screen.getByRole('switch').getAttribute('aria-checked');
  // The alert's third argument holds the buttons in the order of askToDisable: 0 keeps the lock, 1
  // switches it off.
  const answer = (index: number) => act(async () => app.alert.mock.lastCall?.[2][index].onPress());

  it('stores the lock only after the check, and takes it away only after the answer', async () => {
    renderScreen(<SecuritySetting />);
    await pass();
    // Must come before the toggle: without a prepared answer the mock returns undefined, which
    // can't be chained.
    const refused = holdPrompt();
    await toggle();
    // The switch has moved while the prompt is open, but the store hasn't.
    expect([shown(), selectEnabledTouchID()]).toEqual(['true', false]);
    refused.reject(makeBiometricError('AuthenticationFailed'));
    await pass(300);
    expect([shown(), selectEnabledTouchID()]).toEqual(['false', false]);

    const passed = holdPrompt();
    await toggle();
    passed.resolve();
    await pass(2000);
    expect([shown(), selectEnabledTouchID()]).toEqual(['true', true]);

    await toggle();
    // The opposite gap: the switch is already off, yet the lock holds until the question is
    // answered.
    expect([shown(), selectEnabledTouchID()]).toEqual(['false', true]);
    await answer(0);
    await pass(300);
    expect([shown(), selectEnabledTouchID()]).toEqual(['true', true]);
    await toggle();
    await answer(1);
    // The lock must be off at the end, as beforeEach doesn't reset the store and an enabled one
    // would hide the pattern switch from the next tests.
    expect(selectEnabledTouchID()).toBe(false);
  });

  it('stays on for the pattern until its question is answered', async () => {
    renderScreen(<SecuritySetting />);
    await pass();
    // A stored pattern makes SecuritySetting swap the biometric switch for that of the pattern,
    // which mounts switched on.
    await act(async () => dispatch(updateGesturePassword('a lock')));
    await toggle();
    await pass(300);
    expect([shown(), selectGesturePassword()]).toEqual(['true', 'a lock']);
    await answer(1);
    await pass(300);
    // With the pattern gone and a sensor present, the biometric switch is back, and it is off.
    expect([shown(), selectGesturePassword()]).toEqual(['false', '']);
  });

  it('makes way for the pattern on a phone without a sensor', async () => {
    app.mode = 'none';
    renderScreen(<SecuritySetting />);
    await pass();
    expect(screen.getByText('gesture_password')).toBeTruthy();
  });
});

describe('the biometric lock', () => {
  it.each([
    ['the start', {}, () => expect(app.lock.replace).toHaveBeenCalledWith({ screen: 'MainStack' })],
    ['the running app', { isCover: true }, () => expect(app.lock.popStack).toHaveBeenCalledOnce()],
  ])('opens to %s as soon as the owner is recognised', async (_, props, expectOpen) => {
    const prompt = holdPrompt();
    renderScreen(<DoorTouchID {...props} />);
    await pass();
    // While the prompt is open, neither way out of the lock may have been taken.
    expect([app.lock.replace, app.lock.popStack].flatMap(({ mock }) => mock.calls)).toEqual([]);
    prompt.resolve();
    await pass();
    expectOpen();
  });

  it('tells why it stays shut, and asks again at a tap', async () => {
    app.authenticate.mockRejectedValueOnce(makeBiometricError('AuthenticationFailed'));
    renderScreen(<DoorTouchID />);
    await pass();
    expect(screen.getByText('verify_fingerprint_failed')).toBeTruthy();
    expect(app.release).toHaveBeenCalled();
    app.authenticate.mockResolvedValueOnce(undefined);
    // This tap only works because the refusal has cleared isAsking.
    fireEvent.click(screen.getByTestId('touchIn'));
    await pass();
    expect(app.lock.replace).toHaveBeenCalledOnce();
  });

  it('leads to the password where there is no sensor', async () => {
    app.mode = 'none';
    renderScreen(<DoorTouchID isCover />);
    await pass();
    expect(screen.getByText('fingerprint_not_available_use_password')).toBeTruthy();
    // The failed sensor check alone leads to the message; no prompt is tried.
    expect(app.authenticate).not.toHaveBeenCalled();
    fireEvent.click(screen.getByTestId('unlockByPassword'));
    // isCover travels along, so the password screen also knows that it lies over the running app.
    expect(app.lock.navigate).toHaveBeenCalledWith({ screen: 'DoorPassword', passProps: { isCover: true } });
  });
});
