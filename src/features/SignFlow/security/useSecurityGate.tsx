import { type ReactElement, useMemo, useState } from 'react';
import { genEthereumCaip2FromChainId } from '@/base/caip2';
import { isEthereum, isTron } from '@/base/chainTypes';
import { toBN } from '@/base/math';
import type { SignFlowHandle } from '@/features/SignFlow/flowTypes';
import { type Facts, findReceivers, findRights, type Right } from '@/wallet/signer/facts/facts';
import { findEthereumNetwork } from '@/wallet/signRequest/requestNetwork';
import { AddressSecurityView } from './AddressSecurityView';
import type { SecurityNetwork } from './DefaultApproveSecurity';
import type { Suspects } from './findRisk';

/** Signed data count on the network that they name, wherever the wallet is. */
function findPlace({ chainId }: Facts, network: SecurityNetwork): SecurityNetwork {
  if (chainId === undefined) return network;
  const unknown = { chainType: 'ETHEREUM', caip2: genEthereumCaip2FromChainId(chainId) } as const;
  return findEthereumNetwork(chainId) ?? unknown;
}

/** Only allowances on these chains have a whitelist. */
const hasWhitelist = ({ chainType }: SecurityNetwork) => isEthereum(chainType) || isTron(chainType);

/** Nothing more or less leaves an allowance as it is. */
const isGiven = ({ isEnd, change, amount }: Right) => !isEnd && !(change && toBN(amount).isZero());

function findSuspects(facts: Facts, network: SecurityNetwork): Suspects {
  const others = facts.deeds.flatMap((deed) => {
    if (deed.kind === 'message') return deed.named ?? [];
    return 'contract' in deed && deed.contract ? deed.contract : [];
  });
  const spenders = hasWhitelist(network) ? findRights(facts).filter(isGiven) : [];
  return {
    addresses: [...new Set([...findReceivers(facts), ...others])],
    spenders: [...new Set(spenders.map(({ holder }) => holder))],
  };
}

/**
 * What holds back the preview of somebody else's request until everybody who gets something out of the signature
 * has been looked up; nothing once they have passed. A new fee or nonce looks nobody up again.
 */
export function useSecurityGate(
  { request, network, close }: SignFlowHandle,
  facts: Facts | undefined,
): ReactElement | null {
  const { asker } = request.options;
  const [passed, setPassed] = useState('');
  const suspects = useMemo(() => facts && findSuspects(facts, network), [facts, network]);
  const place = useMemo(() => (facts ? findPlace(facts, network) : network), [facts, network]);
  const key = JSON.stringify(suspects);
  if (!asker || !suspects?.addresses.length || key === passed) return null;
  return (
    <AddressSecurityView
      key={key}
      network={place}
      host={asker.host}
      suspects={suspects}
      onCancel={close}
      onPass={() => setPassed(key)}
    />
  );
}
