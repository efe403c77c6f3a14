import type { ReactNode } from 'react';
import { t, tt } from '@/i18n/translate';
import { type Deed, type Facts, formatPayment, type Operation } from '@/wallet/signer/facts/facts';
import { ActionPanel } from './ActionPanel';
import { formatRight } from './DeedRows';
import { Warning } from './Warning';

function getOperation(deed: Deed, messageTitle: string): Operation | null {
  switch (deed.kind) {
    case 'action':
      return deed;
    case 'payment':
      if (deed.operation !== undefined) return deed.operation;
      return {
        name: 'transfer',
        rows: [
          ['payment_amount', formatPayment(deed)],
          ...(deed.from ? [['payer_address', deed.from] as [string, string]] : []),
          ['payee_address', deed.to],
        ],
      };
    case 'right':
      return {
        name: 'request_allowance',
        rows: [
          ['allowance_amount', formatRight(deed)],
          ['allowance_address', deed.holder],
        ],
      };
    case 'trade':
      return {
        name: 'exchange_token',
        rows: [
          ['payment_amount', formatPayment(deed.sold)],
          ['receive_amount', formatPayment(deed.bought)],
          ['payee_address', deed.to],
        ],
      };
    case 'call':
      return {
        name: 'contract',
        rows: [
          ['contract', deed.contract ?? ''],
          ['data', deed.data],
        ],
      };
    case 'message':
      return { name: messageTitle, rows: [['message', deed.text]] };
    case 'blind':
      return { name: '', rows: [['data', deed.data]] };
  }
}

interface Props {
  facts: Facts;
  /** Above a message. */
  messageTitle?: string;
  isRightAligned?: boolean;
  /** Below the deeds. */
  children?: ReactNode;
}

/** What a signature does, deed by deed in the chain's own names; dangers stand first. */
export function DeedPanel({ facts: { deeds }, messageTitle = '', isRightAligned, children }: Props) {
  const groups = deeds.flatMap((deed) => {
    const operation = getOperation(deed, messageTitle);
    if (!operation) return [];
    const rows = operation.rows.map(([label, value]): [string, string] => [tt(label), value]);
    return [{ title: operation.name && tt(operation.name), rows }];
  });
  return (
    <ActionPanel
      isRightAligned={isRightAligned}
      top={
        <>
          {deeds.some((deed) => deed.kind === 'action' && deed.holders) ? (
            <Warning text={t('sign_handover_warning')} />
          ) : null}
          {deeds.some(({ kind }) => kind === 'blind') ? <Warning text={t('sign_hash_warning')} /> : null}
        </>
      }
      groups={groups}
    >
      {children}
    </ActionPanel>
  );
}
