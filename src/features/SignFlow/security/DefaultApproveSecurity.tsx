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
  /** Who would take tokens. */
  spenders: string[];
  onConfirm: () => void;
  onCancel: () => void;
}

/** A key holds the address, where a contract is to be expected. Nobody has one for address 0. */
async function isPlainAccount(network: SecurityNetwork, address: string): Promise<boolean> {
  if (isEthereum(network.chainType)) {
    return Number(address) !== 0 && createNetworkNode(network).isPersonalAddress(address);
  }
  return isTron(network.chainType) && chainClients.TRON.isEOA(address);
}

async function findPlainAccounts(network: SecurityNetwork, addresses: string[]): Promise<string[]> {
  const answers = await Promise.all(
    addresses.map((address) => isPlainAccount(network, address).catch(() => false)),
  );
  return addresses.filter((_, index) => answers[index]);
}

/** Before an address that nobody knows may take tokens, the user has to think twice. */
export function DefaultApproveSecurity({ network, spenders, onConfirm, onCancel }: Props) {
  const [plainAccounts, setPlainAccounts] = useState<string[]>();
  const [isComplete, setIsComplete] = useState(false);
  const [isAsking, setIsAsking] = useState(false);

  useEffect(() => {
    let isOpen = true;
    void findPlainAccounts(network, spenders).then((found) => isOpen && setPlainAccounts(found));
    return () => {
      isOpen = false;
    };
  }, [network, spenders]);

  if (!plainAccounts) return <PreviewLoading handleCancel={onCancel} />;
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
          onPress={() => (plainAccounts.length > 0 ? setIsAsking(true) : onConfirm())}
        />
      }
    >
      <ApproveSecurityChecklist plainAccounts={plainAccounts} onChange={setIsComplete} />
      <AlertModal
        visible={isAsking}
        onDismiss={() => setIsAsking(false)}
        messages={([1, 2] as const).map((number) => (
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
