import { Fragment } from 'react';
import { Text } from 'react-native';
import type { ChainType } from '@/base/chainTypes';
import { matches, spellOutMarks } from '@/base/text';
import { nameText } from '@/i18n/fixedTexts';
import { t } from '@/i18n/translate';
import { color, StyleSheet } from '@/ui/style';
import type { Deed, Facts, Operation } from '@/wallet/signer/facts/facts';
import { DeedRow } from './DeedRow';
import { type DeedText, describeDeed, findDanger } from './describeDeed';
import { Warning } from './Warning';

interface Group {
  title: string;
  rows: DeedText[];
}

/** Longer than any address or hash. */
const isBytes = matches(/^(0x)?[\da-f]{140,}$/i);

const describeOperation = ({ name, rows }: Operation): Group => ({
  title: name,
  rows: rows.map(([label, value]) => ({
    label: nameText(label),
    value: spellOutMarks(value),
    ...(isBytes(value) && { as: 'data' }),
  })),
});

/** Nothing for what the deed before it has told. */
function describeGroup(deed: Deed, chainType: ChainType, messageTitle: string): Group | undefined {
  const rows = describeDeed(deed, chainType);
  switch (deed.kind) {
    case 'action':
      return describeOperation(deed);
    case 'payment':
      if (deed.operation === null) return undefined;
      return deed.operation ? describeOperation(deed.operation) : { title: 'transfer', rows };
    case 'right':
      return { title: 'request_allowance', rows };
    case 'trade':
      return { title: 'exchange_token', rows };
    case 'call':
      return { title: 'contract', rows };
    case 'message':
      return { title: messageTitle, rows };
    case 'blind':
      return { title: '', rows };
  }
}

interface Props {
  facts: Facts;
  chainType: ChainType;
  /** Above a message. */
  messageTitle?: string;
  isRightAligned?: boolean;
}

/** What a signature does, deed by deed, in the chain's own names where it has any; dangers stand first. */
export function DeedPanel({ facts: { deeds }, chainType, messageTitle = '', isRightAligned }: Props) {
  const dangers = [...new Set(deeds.map(findDanger))];
  return (
    <>
      {dangers.map((danger) => danger && <Warning key={danger} text={t(danger)} />)}
      {deeds.map((deed, place) => {
        const { title, rows } = describeGroup(deed, chainType, messageTitle) ?? { title: '', rows: [] };
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: equal deeds can follow each other, and none moves
          <Fragment key={place}>
            {title ? (
              <Text accessibilityRole="header" style={styles.title}>
                {nameText(title)}
              </Text>
            ) : null}
            {rows.map((row, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: rows stay where they are
              <DeedRow key={index} row={row} isRightAligned={isRightAligned} />
            ))}
          </Fragment>
        );
      })}
    </>
  );
}

const styles = StyleSheet.create({
  title: { paddingTop: 12, color: color.t2, fontSize: 16, lineHeight: 22, fontWeight: '500' },
});
