import { hexlify } from 'ethers';
import { chainTypes } from '@/base/chainTypes';
import { addHexPrefix, isERC20TokenApprove } from '@/chains/ethereum/callData';
import { SafetyMode } from '@/features/SignFlow/safetyMode';
import { genWalletId } from '@/store/models/ids';
import type { NetworkRecord } from '@/store/models/types';
import { getHWPath, getNetwork } from '@/store/wallets/derivations';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { seal, sealMessage } from '@/wallet/signer/seal';
import type { SealedOf } from '@/wallet/signer/sealed';
import { signByMode, signHW } from '@/wallet/signer/signer';
import { validateSignInput } from '@/wallet/signer/signInput';
import { getEthereumParams } from '@/wallet/signer/signParameters';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import { type SignParams, type SignResult, signModes } from '@/wallet/signRequest/signRequest';

/** How the user has authorised a payment; kept in memory while it runs. */
export interface Authorization {
  safetyMode: SafetyMode;
  password?: string;
  derivedKey?: string;
}

const { ETHEREUM } = chainTypes;

function findWallet(address: string) {
  const wallet = selectWalletById(genWalletId(ETHEREUM, address));
  if (!wallet) throw new Error('invalid_wallet');
  return wallet;
}

const getDevicePlace = () => ({ path: String(getHWPath({ chainType: ETHEREUM })), network: getNetwork() });

const signSealed = (sealed: SealedOf<'ETHEREUM'>, { safetyMode, ...secrets }: Authorization) =>
  safetyMode === SafetyMode.torvi ? signHW(sealed, getDevicePlace()) : signByMode(sealed, secrets);

/** The signature of a personal message: a text, or bytes. */
export async function signMessage(
  address: string,
  message: string | Uint8Array,
  authorization: Authorization,
): Promise<string> {
  const isHex = typeof message !== 'string';
  const { fileId } = findWallet(address);
  const data = isHex ? hexlify(message).slice(2) : message;
  const sealed = sealMessage({ chainType: ETHEREUM, address, fileId, isHex, data });
  const { sign } = (await signSealed(sealed, authorization)) as { sign: string };
  return addHexPrefix(sign);
}

/** What the sheet of this payment has shown already. */
const CHECKED = ['tokenBalance', 'ethFee', 'tokenBalanceAndFee', 'value'];

/** Signs a transaction on Ethereum. An approval asks the user in the signing sheet. */
export async function signTransaction(
  request: SignParams & { from: string },
  getAuthorization: () => Authorization,
  { symbol, network }: { symbol: string; network: NetworkRecord },
): Promise<SignResult> {
  const { from } = request;
  const { fileId } = findWallet(from);
  const signParams = { ...request, chainType: ETHEREUM, fileId, chainId: network.chainId };
  const previewParams = { from, symbol, feeCustomizable: true };
  if (isERC20TokenApprove(request.data)) {
    const signed = await signFlowService.ethereumSignTransaction(signParams, previewParams, {
      previewType: 'PreviewERC20Approve',
      throwError: true,
    });
    await signFlowService.hide();
    if (!signed?.signResult) throw new Error('user_canceled');
    return signed;
  }
  const authorization = getAuthorization();
  const { safetyMode, ...secrets } = authorization;
  if (safetyMode !== SafetyMode.torvi) {
    const skipped = safetyMode === SafetyMode.derivedKey ? [...CHECKED, 'password'] : CHECKED;
    validateSignInput(signModes.onlineTransaction, { ...signParams, ...secrets }, previewParams, skipped);
  }
  const sealed = seal(getEthereumParams(signParams, findWallet(from)));
  return { signResult: await signSealed(sealed, authorization), signParams };
}
