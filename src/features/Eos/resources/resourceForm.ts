import { type Ref, useImperativeHandle, useRef } from 'react';
import { messageOf } from '@/base/text';
import { tt } from '@/i18n/translate';
import { showAlert } from '@/ui/dialog/showAlert';
import type { EosTxPayload } from '@/wallet/eos/transactions';

/** What a page's button asks of the form that the page shows. */
export interface ResourceFormHandle {
  /** Tells the user what is wrong, if anything. */
  isValid: () => Promise<boolean>;
  /** Of what has been checked last, whatever has been typed since. */
  getPreviewParams: () => EosTxPayload;
}

interface ResourceForm<Values> {
  /** Reads the screen and checks it; throws a message for the user. */
  check: () => Promise<Values>;
  build: (values: Values) => EosTxPayload;
}

export function useResourceForm<Values>(
  ref: Ref<ResourceFormHandle> | undefined,
  form: ResourceForm<Values>,
): void {
  const latest = useRef(form);
  latest.current = form;
  const checked = useRef<{ values: Values }>(undefined);
  useImperativeHandle(
    ref,
    () => ({
      async isValid() {
        checked.current = undefined;
        try {
          checked.current = { values: await latest.current.check() };
          return true;
        } catch (error) {
          showAlert('', tt(messageOf(error)));
          return false;
        }
      },
      getPreviewParams() {
        if (!checked.current) throw new Error('invalid_amount');
        return latest.current.build(checked.current.values);
      },
    }),
    [],
  );
}
