import * as applets from './applets';
import * as connection from './connection';
import { createWallets, getWallet, setWalletAddress } from './deviceWallets';
import * as gate from './gate';

/** What other features do with a hardware wallet. */
export const hardWalletService = {
  ...applets,
  ...connection,
  ...gate,
  createWallets,
  getWallet,
  setWalletAddress,
};
