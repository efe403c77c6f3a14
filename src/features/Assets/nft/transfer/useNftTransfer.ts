import { useEffect, useRef, useState } from 'react';
import { isETHAddress } from '@/base/addresses/addresses';
import { chainTypes } from '@/base/chainTypes';
import { ETHEREUM_BLOCK_GAS_LIMIT } from '@/base/constants';
import { toBN } from '@/base/math';
import { createNetworkNode } from '@/chains/ethereum/networkNode';
import { useGasEstimate } from '@/features/Transfer/chains/useGas';
import { addGasBuffer, logSignFlow } from '@/features/Transfer/transferRules';
import { type TransferFormProps, useTransferForm } from '@/features/Transfer/useTransferForm';
import { t } from '@/i18n/translate';
import type { NftTxContext } from '@/store/transactions/historyTx';
import { signFlowService } from '@/wallet/signRequest/signFlowService';

import type { EthereumFee, TransactionParams } from '@/wallet/signRequest/signParams';
import type { PreviewParams } from '@/wallet/signRequest/signRequest';
import { ABIStand, Account, type NftContract, type NftItem, NftService } from '../NftService';
import { getNftName } from '../nftTexts';
import { encodeTransferTx, findAmountProblem, isOfOwnKind, refuseCoins } from './nftMove';

export interface NftFormProps extends Pick<TransferFormProps, 'payParams'> {
  nft: NftItem;
  contract: NftContract;
}

/** What the forms of all fee models share: the fields, their checks, the gas and the way to the signature. */
export function useNftTransfer({ payParams, nft, contract }: NftFormProps) {
  const form = useTransferForm(payParams, {}, { countsUnits: true });
  const { wallet, network, token, getMainToken, now, fields } = form;
  const isCounted = contract.ercType === ABIStand.ERC1155;
  const name = getNftName(nft, contract);

  /** Nothing until the chain has told. */
  const [balance, setBalance] = useState<number>();
  const readBalance = useRef(() =>
    NftService.onlyOnChain(Account.fromWalletAddress(wallet.address), network.caip2).getBalanceOfNft(
      nft,
      contract,
    ),
  );
  useEffect(() => {
    if (isCounted) readBalance.current().then(setBalance, () => {});
  }, [isCounted]);

  const getAmount = () => (isCounted ? now().amount : '1');

  const gas = useGasEstimate({
    getInputs: () => `${now().to} ${getAmount()}`,
    isReady: !fields.to || isETHAddress(fields.to),
    async estimate() {
      // Without a receiver or an amount, an attempt with others tells enough for the fee on show.
      const move = { from: wallet.address, to: now().to || wallet.address, amount: getAmount() || '0' };
      const data = encodeTransferTx({ nft, contract }, move).result;
      const node = createNetworkNode(network);
      const call = { from: wallet.address, to: nft.contractAddress, data, value: '0x00' };
      return addGasBuffer(await node.getEstimateGas(call), ETHEREUM_BLOCK_GAS_LIMIT).toFixed();
    },
  });

  const findProblem = (): string | undefined => {
    const { to, amount } = now();
    if (!isETHAddress(to)) return t('invalid_address');
    return isCounted && balance !== undefined ? findAmountProblem(amount, balance, name) : undefined;
  };

  /** Before anything else: whether there is a collectible to send at all. */
  const ask = async () => {
    await refuseCoins(nft, contract, form, createNetworkNode(network));
    if (!isCounted || balance !== undefined) return true;
    const held = await readBalance.current();
    setBalance(held);
    const problem = findAmountProblem(now().amount, held, name);
    if (problem) form.refuse(problem);
    return !problem;
  };

  /** Asks for the signature of what the form holds. */
  async function sign(fee: { signParams: EthereumFee; previewParams?: PreviewParams }): Promise<void> {
    const { to: target, address: rawAddress, memo } = now();
    const amount = getAmount();
    const nonStandNFTInfo = { target, isNonStandNFT: isOfOwnKind(contract) };
    const nftTxContext: NftTxContext = { nft, nftContract: contract, isNft: true, amount, nonStandNFTInfo };
    const signParams: TransactionParams<'ETHEREUM'> = {
      chainType: chainTypes.ETHEREUM,
      chainId: network.chainId,
      to: nft.contractAddress.toLowerCase(),
      value: 0,
      data: encodeTransferTx({ nft, contract }, { from: wallet.address, to: target, amount }).result,
      ...fee.signParams,
    };
    const previewParams: PreviewParams = {
      from: wallet.address,
      contractAddress: token.address,
      decimal: token.decimal,
      symbol: token.symbol,
      feeToken: getMainToken(),
      memo,
      orderInfo: isCounted ? `${amount} x ${name}` : name,
      feeCustomizable: true,
      nonStandNFTInfo,
      nftTxContext,
      rawAddress,
      ...fee.previewParams,
    };
    logSignFlow({ signParams, previewParams });
    await signFlowService.ethereumSignTransaction(signParams, previewParams, {
      previewType: 'PreviewTransfer',
      onSignComplete: form.handleSignComplete,
    });
  }

  return {
    form,
    gas,
    isCounted,
    balance,
    findProblem,
    ask,
    sign,
    /** Whether the form has all that a check of it needs, and a receiver who may be paid. */
    isComplete:
      Boolean(fields.to) &&
      fields.addressCategory !== 'block' &&
      (!isCounted || (fields.amount !== '' && !toBN(fields.amount).lt(0))),
  };
}

export type NftTransfer = ReturnType<typeof useNftTransfer>;
