import { type ReactNode, useState } from 'react';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import type { NetworkRecord } from '@/store/models/types';
import { AddressSecurityView, type SecurityViewProps } from './AddressSecurityView';

interface Props extends Pick<SecurityViewProps, 'methodType' | 'address'> {
  preview: PreviewProps;
  hasWhitelist?: boolean;
  children: ReactNode;
}

/** Holds back the preview of what a DApp asks for until the address in it has passed. */
export function AddressSecurityGate({ preview, hasWhitelist = false, children, ...query }: Props) {
  const { dappUrl, currentNetwork, isAddressPassed, onAddressPass, handleCancel } = preview;
  // The flow remembers it for a preview that is shown anew.
  const [isPassed, setIsPassed] = useState(!dappUrl || isAddressPassed === true);
  if (isPassed) return children;

  const pass = () => {
    setIsPassed(true);
    if (typeof onAddressPass === 'function') onAddressPass();
  };
  return (
    <AddressSecurityView
      {...query}
      network={currentNetwork as NetworkRecord}
      dappUrl={String(dappUrl)}
      hasWhitelist={hasWhitelist}
      onCancel={handleCancel}
      onPass={pass}
    />
  );
}
