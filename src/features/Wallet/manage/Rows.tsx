import { Fragment, type ReactNode } from 'react';
import { SettingItemBorder } from '@/ui/list/SettingItem';

/** Rows with a line between them. */
export const Rows = ({ children }: { children: ReactNode[] }) =>
  children.filter(Boolean).map((row, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the rows of a wallet keep their places
    <Fragment key={index}>
      {index > 0 && <SettingItemBorder />}
      {row}
    </Fragment>
  ));
