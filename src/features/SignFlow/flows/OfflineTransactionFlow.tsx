import type { SignFlowProps } from '@/features/SignFlow/flowTypes';
import { seal } from '@/wallet/signer/seal';
import { getEthereumParams } from '@/wallet/signer/signParameters';
import { OfflineSignBase } from './OfflineSignBase';

/** Signs a transaction that a watch wallet has shown to this cold device. */
export const OfflineTransactionFlow = ({ request }: SignFlowProps) => (
  <OfflineSignBase
    request={request}
    getSealed={(wallet) => seal(getEthereumParams(request.signParams, wallet))}
  />
);
