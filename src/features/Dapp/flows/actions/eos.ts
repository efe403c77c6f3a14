/*
 * Answers what a page asks of EOS, from identity and keys to signatures and transactions.
 * Transactions go through one builder and one signing call; transact then broadcasts the result,
 * while signTransaction hands the signatures back to the page.
 */
import { hexToBytes } from '@noble/hashes/utils.js';
import { is } from '@/base/is';
import { toFields } from '@/features/Dapp/bridge/payload';
import { getNetwork } from '@/features/Dapp/flows/accounts';
import { buildEosActionRequest } from '@/features/Dapp/flows/builders/eos';
import { selectEosWalletByPublicKey } from '@/store/wallets/walletSelectors';
import type { Action, Actions } from './types';

const getPublicKeys: Action = (flow) => flow.execAction('getEosPublicKeys');

const getArbitrarySignature: Action = async (flow, payload) => {
  const { publicKey, data, whatfor, isHash } = toFields(payload);
  // The page names a key and not an account, so the first wallet holding that key signs.
  const [wallet] = selectEosWalletByPublicKey(String(publicKey));
  if (!wallet) throw new Error('can_not_find_wallet');
  // Checked before flow.sign, so the user isn't shown a request that can't be signed.
  if (!is.string(data)) throw new Error('invalid_data');
  const { address } = wallet;
  const { signResult } = await flow.sign('eosSignMessage', {
    signParams: {
      chainType: 'EOS',
      message: data,
      address,
      isHex: Boolean(isHash),
      publicKey: String(publicKey),
    },
    previewParams: { from: address, orderInfo: whatfor, ...flow.dappInfo },
    options: { previewType: 'PreviewEosAction', throwError: false },
  });
  return toFields(signResult).sign;
};

/**
 * The signer returns a list, one entry per transaction; a page's request uses the first. An empty
 * list gives undefined.
 */
const getSignatures = (signResult: unknown) => (signResult as { signs: string[] }[])[0]?.signs;

export const eosActions: Actions = {
  getIdentity: (flow, payload) => flow.execAction('getScatterIdentity', toFields(payload)),
  forgetIdentity: (flow) => flow.removeApprove(),
  suggestNetwork: ({ currentNetwork }) => getNetwork(currentNetwork),
  authenticate: getPublicKeys,
  getPublicKeys,
  getArbitrarySignature,

  async transact(flow, payload) {
    const request = await buildEosActionRequest(payload, flow.dappInfo);
    return flow.send(await flow.sign('eosSignTransaction', request));
  },

  async signTransaction(flow, payload) {
    const request = await buildEosActionRequest(payload, flow.dappInfo);
    const { txHex, transactionSerialized } = request.signParams;
    const { signResult } = await flow.sign('eosSignTransaction', request);
    const signatures = getSignatures(signResult);
    // The shape of the answer follows the request: without transactionSerialized the page gets the
    // bare signatures.
    if (!transactionSerialized) return signatures;
    // Turned into a plain array of numbers, such as [10, 255] for '0aff', rather than a typed
    // array.
    return { serializedTransaction: Array.from(hexToBytes(String(txHex))), signatures };
  },
};
