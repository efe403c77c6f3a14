import { jsonrpc } from '@/services/http/client';
import { getIpfsHost } from '@/services/http/hosts';

interface Place {
  /** The identity's own space. */
  ipfsId: string;
  path: string;
}

/** The stored text; the empty text for an empty file. Fails when there is none. */
export const getContentByPath = async ({ ipfsId, path }: Place): Promise<string> =>
  (await jsonrpc.get<string | null>(getIpfsHost(), 'ipfs.getContentByPath', [ipfsId, path])) ?? '';

export async function putContentByPath({
  ipfsId,
  path,
  content,
}: Place & { content: string }): Promise<void> {
  await jsonrpc.get(getIpfsHost(), 'ipfs.putContentByPath', [ipfsId, path, content]);
}
