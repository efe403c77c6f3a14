/*
 * Produces the user's part of a market maker trade: the fill data, a salt, the hash of the
 * transaction that carries them, and a signature. The order becomes fill data, fill data and salt
 * go into the hash, and signTypedDataAsync signs that hash joined with the receiver. Salt and fill
 * data are returned too, since the hash depends on both.
 */
import { concat, dataSlice } from 'ethers/utils';
import {
  generatePseudoRandomSalt,
  getTransactionHex,
  SignatureType,
} from '@/features/Exchange/rules/orderProtocol';
import type { WalletRecord } from '@/store/models/types';
import { type FindContract, readContractAddresses } from './exchangeContracts';
import { encodeZeroExFillData } from './fillData';
import { signTypedDataAsync } from './signTypedData';
import type { QuotedOrder } from './types';

/** Signs the transaction by which the exchange's contract fills a market maker's order for the user. */
export async function signPmmOrderWithEip712Async(
  wallet: WalletRecord,
  order: QuotedOrder,
  receiver: string | undefined,
  password: string,
  derivedKey?: string,
  findContract: FindContract = readContractAddresses(),
) {
  // An empty receiver counts as none, so the tokens then go to the wallet's own address.
  const receiverAddress = (receiver || wallet.address).toLowerCase();
  const fillData = encodeZeroExFillData(order);
  const salt = generatePseudoRandomSalt().toFixed();
  const executeTxHash = getTransactionHex(findContract('exchange'), fillData, salt, findContract('PMM'));
  // The receiver is part of what is signed, so it must be the same value that is packed into the
  // signature below.
  const eip712HashHex = concat([executeTxHash, receiverAddress]);
  const raw = await signTypedDataAsync({ wallet, eip712HashHex, password, derivedKey });
  // The signer returns r, s, v, but here v goes first: byte 64, then bytes 0 to 63. The 20 bytes
  // of the receiver and one type byte follow, 65 + 20 + 1 = 86 in all.
  const signature = concat([
    dataSlice(raw, 64, 65),
    dataSlice(raw, 0, 64),
    receiverAddress,
    new Uint8Array([SignatureType.Wallet]),
  ]);
  return { executeTxHash, fillData, salt, signature };
}
