import type { ChainType } from '@/base/chainTypes';
import { DataRow } from '@/features/SignFlow/steps/DataRow';
import { t } from '@/i18n/translate';
import type { Deed } from '@/wallet/signer/facts/facts';
import { DeedRow } from './DeedRow';
import { describeDeed, findDanger } from './describeDeed';
import { Warning } from './Warning';

interface Props {
  deed: Deed;
  chainType: ChainType;
  /** Of the labels, in design points. */
  width?: number;
  /** The address that the sheet names already. */
  receiver?: string;
}

/** One thing that a signature does, in the rows of a sheet. */
export function DeedRows({ deed, chainType, width, receiver }: Props) {
  const danger = findDanger(deed);
  const isTold = deed.kind === 'call' && deed.contract === receiver;
  return (
    <>
      {danger ? <Warning text={t(danger)} /> : null}
      {describeDeed(isTold ? { ...deed, contract: undefined } : deed, chainType).map((row, index) =>
        row.as === 'data' ? (
          // biome-ignore lint/suspicious/noArrayIndexKey: rows stay where they are
          <DataRow key={index} label={row.label} data={row.value} width={width} />
        ) : (
          // biome-ignore lint/suspicious/noArrayIndexKey: rows stay where they are
          <DeedRow key={index} row={row} width={width} />
        ),
      )}
    </>
  );
}
