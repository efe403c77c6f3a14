import type { SignFlowProps } from '@/features/SignFlow/flowTypes';
import { sealMessage } from '@/wallet/signer/seal';
import type { ProofParams } from '@/wallet/signRequest/signParams';
import { getProofText } from './coldWalletSigning';
import { OfflineSignBase } from './OfflineSignBase';

/** Signs the proof that this cold device holds the keys of an address that another phone wants to watch. */
export function OfflineSignAddColdWalletFlow({ request }: SignFlowProps<ProofParams>) {
  const data = getProofText(request.signParams.typedData);
  return (
    <OfflineSignBase
      request={request}
      getSealed={({ address, fileId }) =>
        sealMessage({ chainType: 'ETHEREUM', address, fileId, data, isHex: false }, 'proof')
      }
    />
  );
}
