/*
 * Signs what zkSync payments need from an Ethereum wallet: personal messages, transactions and
 * approvals. Messages and transactions are sealed first and then go to `signSealed`, which picks
 * the hardware wallet or the signing by password or key. A transaction takes two calls:
 * `prepareTransaction` seals it without any authorisation, and `signTransaction` signs what that
 * returned. An approval goes through the app's signing flow instead, where the user is asked
 * separately.
 */
import { hexlify } from 'ethers';
import { chainTypes } from '@/base/chainTypes';
import { addHexPrefix } from '@/chains/ethereum/callData';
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
import type { TransactionParams } from '@/wallet/signRequest/signParams';
import { type SignResult, signModes } from '@/wallet/signRequest/signRequest';
import type { RuleName } from '@/wallet/signRequest/validation/ruleNames';

/** How the user has authorised a payment; kept in memory while it runs. */
export interface Authorization {
  safetyMode: SafetyMode;
  password?: string;
  derivedKey?: string;
}

const { ETHEREUM } = chainTypes;

/**
 * Throws for an address without an Ethereum wallet in the store, so callers can read `fileId`
 * without a check.
 */
function findWallet(address: string) {
  const wallet = selectWalletById(genWalletId(ETHEREUM, address));
  if (!wallet) throw new Error('invalid_wallet');
  return wallet;
}

const getDevicePlace = () => ({ path: String(getHWPath({ chainType: ETHEREUM })), network: getNetwork() });

/**
 * Splits off `safetyMode`, so `signByMode` gets just the password or derived key; the hardware
 * path is handed neither.
 */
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
  // `hexlify` turns the bytes 0 and 255 into `0x00ff`, and `slice` leaves `00ff`. A string goes on
  // unchanged with `isHex` false, even if it looks like hex.
  const data = isHex ? hexlify(message).slice(2) : message;
  const sealed = sealMessage({ chainType: ETHEREUM, address, fileId, isHex, data });
  const { sign } = (await signSealed(sealed, authorization)) as { sign: string };
  return addHexPrefix(sign);
}

/** What the sheet of this payment has shown already. */
const CHECKED: RuleName[] = ['tokenBalance', 'ethFee', 'tokenBalanceAndFee', 'value'];

interface Context {
  symbol: string;
  network: NetworkRecord;
}

type TransactionRequest = TransactionParams<'ETHEREUM'> & { from: string };

/**
 * `fileId` and `chainId` come after the spread, so they win over values that the request may
 * carry.
 */
const complete = (request: TransactionRequest, { symbol, network }: Context) => ({
  signParams: {
    ...request,
    fileId: findWallet(request.from).fileId,
    chainId: network.chainId,
  },
  previewParams: { from: request.from, symbol, feeCustomizable: true },
});

/** Makes what will be signed on Ethereum. */
export function prepareTransaction(request: TransactionRequest, context: Context) {
  const { signParams, previewParams } = complete(request, context);
  // Sealed once, here; `signTransaction` passes this object on and doesn't build it from
  // `signParams` again.
  const sealed = seal(getEthereumParams(signParams, findWallet(request.from)));
  return { signParams, previewParams, sealed };
}

export async function signTransaction(
  { signParams, previewParams, sealed }: ReturnType<typeof prepareTransaction>,
  authorization: Authorization,
): Promise<SignResult> {
  const { safetyMode, ...secrets } = authorization;
  if (safetyMode !== SafetyMode.torvi) {
    // A derived key takes the place of the password, so the rule about the password is skipped as
    // well.
    const skipped: RuleName[] = safetyMode === SafetyMode.derivedKey ? [...CHECKED, 'password'] : CHECKED;
    // The result isn't used: a refusal has to be thrown, and then nothing gets signed.
    validateSignInput(signModes.onlineTransaction, { ...signParams, ...secrets }, previewParams, skipped);
  }
  return { signResult: await signSealed(sealed, authorization), signParams };
}

/** An allowance has the signing sheet ask the user. */
export async function signApproval(request: TransactionRequest, context: Context): Promise<SignResult> {
  const { signParams, previewParams } = complete(request, context);
  const signed = await signFlowService.ethereumSignTransaction(signParams, previewParams, {
    previewType: 'PreviewERC20Approve',
    throwError: true,
  });
  await signFlowService.hide();
  // A sheet that ends without a signature becomes the error that `useZksyncPayment` passes over in
  // silence.
  if (!signed?.signResult) throw new Error('user_canceled');
  return signed;
}
