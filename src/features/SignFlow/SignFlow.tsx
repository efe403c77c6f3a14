/*
 * Chooses the flow and the preview for a request and shows them in a RequestSheet. Modes without a
 * flow get one whose single step tells that it is unavailable.
 */
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import type { SignMode } from '@/wallet/signRequest/signRequest';
import { flowRegistry } from './flows/flowRegistry';
import type { SignFlowComponent, SignFlowProps, SignFlowRequest } from './flowTypes';
import { previewRegistry } from './previews/previewRegistry';
import { RequestSheet, type SignScreenProps } from './RequestSheet';
import { SignFlowBase, useSignFlow } from './SignFlowBase';
import { UnavailableWarning } from './steps/UnavailableWarning';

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

/**
 * An empty mode and one missing from the registry both end at UnavailableFlow, so callers always
 * get a component.
 */
export const getSignFlowComponent = (signMode: SignMode | ''): SignFlowComponent =>
  // Each mode has the requests that its flow takes.
  ((signMode && flowRegistry[signMode]) as SignFlowComponent | undefined) || UnavailableFlow;

const findFlow = ({ signMode, options }: SignFlowRequest) => ({
  Flow: getSignFlowComponent(signMode),
  Preview: previewRegistry[options.previewType ?? ''] ?? UnavailableWarning,
});

/**
 * The key gives each request a fresh mount. Without it, useSignFlow would keep the step, sender
 * and network of the request before.
 */
const SignFlowScreen = (props: SignScreenProps) => (
  <RequestSheet key={props.requestId} findFlow={findFlow} {...props} />
);
SignFlowScreen.navigationOptions = { headerShown: false };

export const SignFlow = withScreenComponent(SignFlowScreen);
