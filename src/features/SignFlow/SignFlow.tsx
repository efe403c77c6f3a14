import { useEffect, useRef, useState } from 'react';
import { NavigationService } from '@/ui/navigation/NavigationService';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import type { SignMode } from '@/wallet/signRequest/signRequest';
import { flowRegistry } from './flows/flowRegistry';
import type { SignFlowComponent, SignFlowProps, SignFlowRequest } from './flowTypes';
import { previewRegistry } from './previews/previewRegistry';
import { SignFlowBase, useSignFlow } from './SignFlowBase';
import { UnavailableWarning } from './steps/UnavailableWarning';

type Props = SignFlowRequest & ScreenProps;

const CANCEL_DELAY_MS = 100;

/** Stands for a flow that this version of the app doesn't have. */
function UnavailableFlow({ request }: SignFlowProps) {
  const flow = useSignFlow(request, ['unavailable']);
  return (
    <SignFlowBase
      flow={flow}
      steps={{ unavailable: () => <UnavailableWarning handleCancel={flow.close} /> }}
    />
  );
}

export const getSignFlowComponent = (signMode: SignMode): SignFlowComponent =>
  flowRegistry[signMode] ?? UnavailableFlow;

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

/** Serves one request and sees to it that the request ends with the sheet, however that goes away. */
function RequestSheet({ navigation, route, ...request }: Props) {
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

  const Flow = getSignFlowComponent(request.signMode);
  const Preview = previewRegistry[request.options.previewType ?? ''] ?? UnavailableWarning;
  return <Flow request={ofFlow} Preview={Preview} />;
}

/** A new request in the open sheet begins from nothing: no step, fee or text of the last one may stay. */
function SignFlowScreen(props: Props) {
  return <RequestSheet key={props.requestId} {...props} />;
}
SignFlowScreen.navigationOptions = { headerShown: false };

export const SignFlow = withScreenComponent(SignFlowScreen);
