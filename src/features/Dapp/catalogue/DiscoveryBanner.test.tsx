/*
 * Checks that a touch on a banner leads to its page with address and title, and that a banner
 * without an address leads nowhere. The banner is drawn inside a real navigator, while a spy
 * collects the targets.
 */
import { NavigationContainer } from '@react-navigation/native';
import { createStackNavigator } from '@react-navigation/stack';
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { DiscoveryBanner } from './DiscoveryBanner';

const Stack = createStackNavigator();

// Each row holds the end of the test's name, the address and the expected targets.
it.each([
  ['its page', 'https://a.b', [{ screen: 'DappView', passProps: { url: 'https://a.b', title: 'news' } }]],
  ['nothing when the backend names no page', undefined, []],
])('a banner opens %s', (_, url, expected) => {
  startStore();
  const opened: object[] = [];
  // Replaces the real call, so the stack needs no DappView screen.
  vi.spyOn(NavigationService, 'navigate').mockImplementation((target) => void opened.push(target));
  const banners = [{ title: 'news', logo: 'https://a.b/c.png', url }];
  render(
    <NavigationContainer>
      <Stack.Navigator>
        <Stack.Screen name="Discovery">{() => <DiscoveryBanner banners={banners} />}</Stack.Screen>
      </Stack.Navigator>
    </NavigationContainer>,
  );
  fireEvent.click(screen.getByTestId('banner'));
  expect(opened).toEqual(expected);
});
