import { legacyKeyStore } from '@/native/bridges/legacy';

interface SignedText {
  data: string;
  signature: string;
  isHex: boolean;
}

/** The address whose key has signed the text. */
export const recoverTypedSignature = ({ data, signature, isHex }: SignedText): Promise<string> =>
  legacyKeyStore.ecRecover({ data, signature, isHex });

/** What is signed of the typed data of a proof: the value of its first entry. */
export function getProofText(typedData: unknown): string {
  const [item] = Array.isArray(typedData) ? (typedData as ({ value?: unknown } | null)[]) : [];
  return typeof item?.value === 'string' ? item.value : '';
}
