import { useState } from 'react';
import { isEIP1559Supported } from '@/chains/fees/eip1559';
import { isOptimistic } from '@/chains/fees/optimism';
import { transferScreen } from '@/features/Transfer/transferScreen';
import { findNetwork, type TransferFormProps } from '@/features/Transfer/useTransferForm';
import { TransferEthereumEIP1559 } from './TransferEthereumEIP1559';
import { TransferEthereumLegacy } from './TransferEthereumLegacy';
import { TransferEthereumOptimistic } from './TransferEthereumOptimistic';

/** The form that fits how the network takes its fees. */
function EthereumForm({ payParams }: TransferFormProps) {
  const [{ chainType, chainId }] = useState(() => findNetwork(payParams));
  if (isEIP1559Supported(chainType, chainId)) return <TransferEthereumEIP1559 payParams={payParams} />;
  if (isOptimistic(chainType, chainId)) return <TransferEthereumOptimistic payParams={payParams} />;
  return <TransferEthereumLegacy payParams={payParams} />;
}

export const TransferEthereum = transferScreen('TransferEthereum', EthereumForm);
