import { Fragment, type ReactNode } from 'react';
import { SettingItemBorder } from '@/ui/list/SettingItem';

/** Rows with a line between them. */
export const Rows = ({ children }: { children: ReactNode[] }) =>
  children.filter(Boolean).map((row, index) => (
    // The rows of a wallet keep their places.
    // biome-ignore lint/suspicious/noArrayIndexKey: see above
    <Fragment key={index}>
      {index > 0 && <SettingItemBorder />}
      {row}
    </Fragment>
  ));
