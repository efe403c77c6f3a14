/*
 * Shows a warning banner and keeps its handle in a ref, so that it can be hidden on request and is
 * hidden when the component unmounts.
 */
import { useEffect, useRef } from 'react';
import { t } from '@/i18n/translate';
import { Toast } from '@/ui';

const DURATION = 3000;

/** The banner that tells of a word in the wrong place. */
export function useOrderWarning() {
  const toast = useRef<ReturnType<typeof Toast.show>>(undefined);
  // The ref keeps the first closure, so the effect below cleans up only on unmount.
  const hide = useRef(() => void toast.current?.hide()).current;
  useEffect(() => hide, [hide]);
  const show = () => {
    toast.current = Toast.show({
      type: 'warning',
      align: 'top',
      model: 'banner',
      duration: DURATION,
      message: t('error_mnemonic_order'),
    });
  };
  return { show, hide };
}
