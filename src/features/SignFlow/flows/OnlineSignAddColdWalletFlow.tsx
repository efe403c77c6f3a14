/*
 * Shows typed data as a QR code, scans the signature that comes back, and completes the request
 * only if the address recovered from it equals the one asked for. There is no preview or password
 * step, so the sheet opens with the code, and going back from there closes it.
 */
import { isChecksumEqual } from '@/base/addresses/addresses';
import { CASE_IDS } from '@/base/codes/caseIds';
import { COLD_WALLET_MIN_VERSION } from '@/base/codes/offlineSigning';
import { encodeUrlScheme } from '@/base/codes/scheme';
import type { SignFlowProps } from '@/features/SignFlow/flowTypes';
import { SignFlowBase, useSignFlow } from '@/features/SignFlow/SignFlowBase';
import { useSigning } from '@/features/SignFlow/steps/useSigning';
import type { ProofParams } from '@/wallet/signRequest/signParams';
import { getProofText, recoverTypedSignature } from './coldWalletSigning';

/**
 * A function, so that the rejected promise arises at the call; one made while the module loads
 * could surface as an unhandled rejection.
 */
const refuse = () => Promise.reject(new Error('cannot_sign_with_watching_wallet'));
const noKey = { sign: refuse, signOnDevice: refuse };

/** Has a cold device prove that it holds the keys of an address, before that is added as a watch wallet. */
export function OnlineSignAddColdWalletFlow({ request }: SignFlowProps<ProofParams>) {
  const flow = useSignFlow(request, ['onlineQRCode', 'onlineQRReader']);
  const { signParams, previewParams, options } = request;
  const { chainType, address = '', typedData } = signParams;
  const { mode, isAddWatch } = previewParams;
  const data = JSON.stringify(typedData);
  const asked = { chainType, address, data, mode, isAddWatch };

  const signing = useSigning(flow, {
    // Only the cold device signs.
    getTask: () => ({ signParams: asked, ...noKey }),
    getOnlineUrlScheme: () =>
      encodeUrlScheme({
        protocol: chainType.toLowerCase(),
        userCaseId: CASE_IDS.sign.id,
        subUserCaseId: CASE_IDS.sign.subs.typedData,
        targetAddress: address,
        params: { data, isAddWatch, minVersion: COLD_WALLET_MIN_VERSION },
      }),
    onScanned: async (signResult, completion) => {
      // Text and flag must match what `OfflineSignAddColdWalletFlow` seals,
      // `getProofText(typedData)` with `isHex: false`; if one side changes alone, another address
      // is recovered and the check below throws.
      const signer = await recoverTypedSignature({
        data: getProofText(typedData),
        signature: signResult.sign,
        isHex: false,
      });
      if (!isChecksumEqual(chainType, signer, address)) throw new Error('signature_not_match_watch');
      // The sheet can close while the recovery is awaited; the signature is then dropped.
      if (!flow.isClosing()) await options.onSignComplete?.(signResult, completion);
    },
  });

  return (
    <SignFlowBase
      flow={flow}
      steps={{ onlineQRCode: signing.renderOnlineQRCode, onlineQRReader: signing.renderOnlineQRReader }}
    />
  );
}
