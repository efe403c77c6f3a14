import { useEffect, useRef } from 'react';
import { NavigationService } from './NavigationService';

/** Closes the screen, for work that ends later: one that the user has left meanwhile closes no other. */
export function useClose(): () => void {
  const isOpen = useRef(true);
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);
  return () => {
    if (isOpen.current) NavigationService.pop();
  };
}
