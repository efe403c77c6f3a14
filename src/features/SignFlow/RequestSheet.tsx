import { type ComponentType, useEffect, useRef, useState } from 'react';
import type { ScreenProps } from '@/ui/navigation/withScreenComponent';
import type { SignParams } from '@/wallet/signRequest/signParams';
import type { PreviewComponent, SignFlowProps, SignFlowRequest } from './flowTypes';
import { useHideScreen } from './useHideScreen';

export type SignScreenProps<Params = SignParams> = SignFlowRequest<Params> & ScreenProps;
type FindFlow<Params> = (request: SignFlowRequest<Params>) => {
  Flow: ComponentType<SignFlowProps<Params>>;
  Preview: PreviewComponent;
};

const CANCEL_DELAY_MS = 100;

type SheetProps<Params> = SignScreenProps<Params> & { findFlow: FindFlow<Params> };

/**
 * Serves one request and sees to it that the request ends with the sheet, however that goes away. Its key is the
 * request's id: a new request in the open sheet begins from nothing, no step, fee or text of the last one may stay.
 */
export function RequestSheet<Params>({ navigation, route, findFlow, ...request }: SheetProps<Params>) {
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
