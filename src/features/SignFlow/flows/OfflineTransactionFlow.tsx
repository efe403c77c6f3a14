import type { SignFlowProps } from '@/features/SignFlow/flowTypes';
import { OfflineSignBase } from './OfflineSignBase';

/** Signs a transaction that a watch wallet has shown to this cold device. */
export const OfflineTransactionFlow = ({ request }: SignFlowProps) => (
  <OfflineSignBase request={request} getSignParams={({ fileId }) => ({ ...request.signParams, fileId })} />
);
