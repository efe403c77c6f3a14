import { NavigationContext, NavigationRouteContext } from '@react-navigation/native';
import { useContext } from 'react';
import { NavigationService } from './NavigationService';

/** Closes the screen, for work that ends later: one that the user has left meanwhile closes no other. */
export function useClose(): () => void {
  const navigation = useContext(NavigationContext);
  const route = useContext(NavigationRouteContext);
  return () => {
    // A screen that is on its way out is still mounted.
    const isOpen = navigation?.getState().routes.some(({ key }) => key === route?.key);
    if (isOpen) NavigationService.pop();
  };
}
