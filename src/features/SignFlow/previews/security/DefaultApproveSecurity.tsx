import { useEffect, useState } from 'react';
import { isEthereum, isTron } from '@/base/chainTypes';
import { chainClients } from '@/chains/chainClients';
import { createNetworkNode } from '@/chains/ethereum/networkNode';
import { PreviewLoading } from '@/features/SignFlow/steps/PreviewLoading';
import { SignFlowConfirmButton } from '@/features/SignFlow/steps/SignFlowConfirmButton';
import { getLeaveControl, StepFrame } from '@/features/SignFlow/steps/StepFrame';
import { t } from '@/i18n/translate';
import type { NetworkRecord } from '@/store/models/types';
import { AlertModal } from '@/ui/dialog/AlertModal';
import { color, StyleSheet } from '@/ui/style';
import { ApproveSecurityChecklist } from './ApproveSecurityChecklist';
import { BulletLine } from './BulletLine';

export type SecurityNetwork = Pick<NetworkRecord, 'caip2' | 'chainType'> & Partial<NetworkRecord>;

interface Props {
  network: SecurityNetwork;
  /** The spender. */
  address: string;
  onConfirm: () => void;
  onCancel: () => void;
}

/** A key holds the address, where a contract is to be expected. */
async function isPlainAccount(network: SecurityNetwork, address: string): Promise<boolean> {
  if (isEthereum(network.chainType)) {
    return createNetworkNode(network).isPersonalAddress(address);
  }
  return isTron(network.chainType) && chainClients.TRON.isEOA(address);
}

/** Before an address that nobody knows may take tokens, the user has to think twice. */
export function DefaultApproveSecurity({ network, address, onConfirm, onCancel }: Props) {
  const [isPlain, setIsPlain] = useState<boolean>();
  const [isComplete, setIsComplete] = useState(false);
  const [isAsking, setIsAsking] = useState(false);

  useEffect(() => {
    let isOpen = true;
    isPlainAccount(network, address)
      .catch(() => false)
      .then((answer) => isOpen && setIsPlain(answer));
    return () => {
      isOpen = false;
    };
  }, [network, address]);

  if (isPlain === undefined) return <PreviewLoading handleCancel={onCancel} />;
  const answerWith = (action: () => void) => () => {
    setIsAsking(false);
    action();
  };
  return (
    <StepFrame
      header={{ title: t('approve_security_default_title'), left: getLeaveControl(0, onCancel) }}
      footer={
        <SignFlowConfirmButton
          title={t('next')}
          disabled={!isComplete}
          onPress={() => (isPlain ? setIsAsking(true) : onConfirm())}
        />
      }
    >
      <ApproveSecurityChecklist address={address} isPlainAccount={isPlain} onChange={setIsComplete} />
      <AlertModal
        visible={isAsking}
        onDismiss={() => setIsAsking(false)}
        messages={[1, 2].map((number) => (
          <BulletLine
            key={number}
            text={t(`approve_security_default_second_confirm_${number}`)}
            style={styles.warning}
            textStyle={styles.warningText}
          />
        ))}
        cancelText={t('continue_approve')}
        cancelTextStyle={styles.goOn}
        onCancel={answerWith(onConfirm)}
        confirmText={t('terminate')}
        onConfirm={answerWith(onCancel)}
      />
    </StepFrame>
  );
}

const styles = StyleSheet.create({
  warning: { marginBottom: 8 },
  warningText: { color: color.t2, fontSize: 14, lineHeight: 21 },
  goOn: { color: color.red },
});
