import type { SignFlowProps } from '@/features/SignFlow/flowTypes';
import { seal } from '@/wallet/signer/seal';
import { getEthereumParams } from '@/wallet/signer/signParameters';
import type { TransactionParams } from '@/wallet/signRequest/signParams';
import { OfflineSignBase } from './OfflineSignBase';

/** Signs a transaction that a watch wallet has shown to this cold device. */
export const OfflineTransactionFlow = ({ request }: SignFlowProps<TransactionParams<'ETHEREUM'>>) => (
  <OfflineSignBase
    request={request}
    getSealed={(wallet) => seal(getEthereumParams(request.signParams, wallet))}
  />
);
