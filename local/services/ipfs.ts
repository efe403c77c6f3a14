/*
 * Stores text in the shared files map under the key id/path, so putting to the same path again
 * overwrites, and reading a path without an entry throws a ServiceError.
 */
import { type MakeService, ServiceError } from './service';

/** Keeps a file at each path of each identity's space. */
export const ipfs: MakeService = ({ state: { files } }) => ({
  methods: {
    'ipfs.getContentByPath'(ipfsId: string, path: string) {
      const content = files.get(`${ipfsId}/${path}`);
      if (content === undefined) throw new ServiceError(`open ${path}: no such file or directory`);
      return content;
    },
    'ipfs.putContentByPath'(ipfsId: string, path: string, content: string) {
      files.set(`${ipfsId}/${path}`, content);
      return 'ok';
    },
  },
});
