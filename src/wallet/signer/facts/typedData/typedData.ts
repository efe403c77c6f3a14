import { bytesToHex } from '@noble/hashes/utils.js';
import { isETHAddress } from '@/base/addresses/addresses';
import { isSafeChainId } from '@/base/caip2';
import { matches, spellOutMarks } from '@/base/text';
import { readSignedData, type TypedData, typedDataHash } from '@/native/keyStore/chains/typedData';
import type { Facts } from '@/wallet/signer/facts/facts';
import type { FactSource } from '@/wallet/signer/facts/source';
import type { SealedMessageOf } from '@/wallet/signer/sealed';
import { readCall, readTransaction } from './calls';
import { readHashes } from './hashes';
import { readMarketOrders } from './marketOrders';
import { readOrder } from './orders';
import { readPayment } from './payments';
import { isPlainPermit, readPermits } from './permits';
import { readSafe } from './safe';
import { isOwner, isRecord, type Reader, readNumber, type SignedData, toAddress } from './signedData';

/** In the order of the sheet. */
const readers: Reader[] = [
  readPayment,
  readPermits,
  readOrder,
  readMarketOrders,
  readCall,
  readSafe,
  readTransaction,
  readHashes,
];

/** So dYdX and Paradex ask for the key of an account that they keep. */
const ACCOUNT_KEY = matches(/^(dYdX Chain Onboarding|STARK Key)$/i);

/** Every address in it but the signer's own. */
function findNamed(data: SignedData, value: unknown): string[] {
  if (isRecord(value)) return Object.values(value).flatMap((member) => findNamed(data, member));
  const isOther = isETHAddress(value) && Number(value) !== 0 && !isOwner(data, value);
  return isOther ? [toAddress(value)] : [];
}

function parse(text: string): TypedData | undefined {
  try {
    const typedData: unknown = JSON.parse(text);
    return isRecord(typedData) && isRecord(typedData.types) ? (typedData as unknown as TypedData) : undefined;
  } catch {
    return undefined;
  }
}

/** What typed data say; nothing where there is only their hash. Refuses data that are not what the hash stands for. */
export function readTypedData(
  { request }: SealedMessageOf<'ETHEREUM'>,
  source: FactSource,
): Facts | undefined {
  const text = request.typedData ?? request.data;
  const typedData = parse(text);
  if (!typedData) return undefined;
  const signed = bytesToHex(typedDataHash(request.data));
  const isSigned = [true, false].some((isVersion4) => bytesToHex(typedDataHash(text, isVersion4)) === signed);
  if (!isSigned) throw new Error('invalid_tx');
  const { domain = {}, message } = readSignedData(typedData);
  // Polygon's tokens name it in the salt.
  const chainId = Number(readNumber(domain.chainId ?? domain.salt));
  const { primaryType } = typedData;
  const place = { chainId: String(chainId), owner: request.address };
  const data: SignedData = { primaryType, domain, message: message ?? {}, ...place, source };
  return {
    deeds: [
      ...readers.flatMap((read) => read(data)),
      {
        kind: 'message',
        text: spellOutMarks(JSON.stringify(message, null, 2) ?? ''),
        ...(ACCOUNT_KEY(message?.action) && { warning: 'sign_account_key_warning' }),
        // Plain permits tell who gets something, and taking one back must be free.
        ...(!isPlainPermit(data) && { named: findNamed(data, message) }),
      },
    ],
    ...(isSafeChainId(chainId) && { chainId }),
  };
}
