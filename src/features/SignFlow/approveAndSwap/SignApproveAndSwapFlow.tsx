/*
 * Puts a request for an approval and its order on the shared request sheet, with one fixed flow
 * component and a preview chosen by the request.
 */
import type { SignFlowRequest } from '@/features/SignFlow/flowTypes';
import { RequestSheet, type SignScreenProps } from '@/features/SignFlow/RequestSheet';
import { UnavailableWarning } from '@/features/SignFlow/steps/UnavailableWarning';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import type { ApproveAndSwap } from '@/wallet/signRequest/approveAndSwap';
import { ApproveAndSwapFlow } from './ApproveAndSwapFlow';
import { approveAndSwapPreviews } from './PreviewApproveAndSwap';

/**
 * A preview type that has no entry ends in UnavailableWarning.
 */
const findFlow = ({ options }: SignFlowRequest<ApproveAndSwap>) => ({
  Flow: ApproveAndSwapFlow,
  Preview: approveAndSwapPreviews[options.previewType ?? ''] ?? UnavailableWarning,
});

/**
 * The request id as key mounts a fresh sheet for each request, so state of an earlier one can't
 * carry over.
 */
const SignApproveAndSwapFlowScreen = (props: SignScreenProps<ApproveAndSwap>) => (
  <RequestSheet key={props.requestId} findFlow={findFlow} {...props} />
);
SignApproveAndSwapFlowScreen.navigationOptions = { headerShown: false };

export const SignApproveAndSwapFlow = withScreenComponent(SignApproveAndSwapFlowScreen);
