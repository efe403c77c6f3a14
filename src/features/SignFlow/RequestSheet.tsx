import { useEffect, useRef, useState } from 'react';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { type ScreenProps, useScreenHandlers } from '@/ui/navigation/withScreenComponent';
import type { PreviewComponent, SignFlowComponent, SignFlowRequest } from './flowTypes';

export type SignScreenProps = SignFlowRequest & ScreenProps;
type FindFlow = (request: SignFlowRequest) => { Flow: SignFlowComponent; Preview: PreviewComponent };

const CANCEL_DELAY_MS = 100;

/** Takes the sheet away, with the screens that it has opened above itself. */
function useHideScreen({ navigation, route }: ScreenProps) {
  const isLeaving = useRef(false);

  const hideScreen = () => {
    isLeaving.current = true;
    // Below another stack, or the lock, the sheet goes as soon as it is on top again.
    if (!navigation || navigation.getParent()?.isFocused() === false) return;
    const { routes } = navigation.getState();
    const place = routes.findIndex(({ key }) => key === route?.key);
    if (place > 0) NavigationService.pop(routes.length - place);
    else if (place === 0) NavigationService.popStack();
  };

  useScreenHandlers({
    onDidFocus: () => {
      if (isLeaving.current) hideScreen();
    },
  });
  return hideScreen;
}

interface SheetProps extends SignScreenProps {
  findFlow: FindFlow;
}

/**
 * Serves one request and sees to it that the request ends with the sheet, however that goes away. Its key is the
 * request's id: a new request in the open sheet begins from nothing, no step, fee or text of the last one may stay.
 */
export function RequestSheet({ navigation, route, findFlow, ...request }: SheetProps) {
  const hideScreen = useHideScreen({ navigation, route });
  const isEnded = useRef(false);
  const end = useRef(() => {
    if (isEnded.current) return;
    isEnded.current = true;
    request.options.onSignCancel?.();
  }).current;
  useEffect(() => end, [end]);

  const [ofFlow] = useState(() => ({
    ...request,
    options: {
      ...request.options,
      onSignCancel: () => {
        hideScreen();
        setTimeout(end, CANCEL_DELAY_MS);
      },
    },
  }));

  const { Flow, Preview } = findFlow(request);
  return <Flow request={ofFlow} Preview={Preview} />;
}
