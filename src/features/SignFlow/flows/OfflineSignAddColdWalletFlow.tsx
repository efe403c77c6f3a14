import type { SignFlowProps } from '@/features/SignFlow/flowTypes';
import { getProofText } from './coldWalletSigning';
import { OfflineSignBase } from './OfflineSignBase';

/** Signs the proof that this cold device holds the keys of an address that another phone wants to watch. */
export function OfflineSignAddColdWalletFlow({ request }: SignFlowProps) {
  const { chainType, typedData } = request.signParams;
  return (
    <OfflineSignBase
      request={request}
      getSignParams={({ fileId }) => ({
        chainType,
        id: fileId,
        data: getProofText(typedData),
        isHex: false,
      })}
    />
  );
}
