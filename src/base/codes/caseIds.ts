/** What a URI may ask for: the id is written before the target, followed by that of the sub case. */
export const CASE_IDS = {
  importWallet: {
    id: 'import',
    subs: { keystore: 'keystore', mnemonic: 'mnemonic', privateKey: 'privatekey', watch: 'watch' },
  },
  addContact: { id: 'contact', subs: {} },
  pay: { id: 'pay', subs: {} },
  takerOrder: { id: 'taker', subs: {} },
  sign: {
    id: 'sign',
    subs: { personalSign: 'personal', typedData: 'typed_data', transaction: 'transaction' },
  },
  browseDapp: { id: 'dapp_browser', subs: {} },
  browseTx: { id: 'tx_browser', subs: {} },
  addToken: { id: 'token_info', subs: {} },
  newEosAccount: { id: 'new_eos_account', subs: {} },
} as const;

export type CaseId = (typeof CASE_IDS)[keyof typeof CASE_IDS]['id'];
