import { useEffect, useRef } from 'react';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { TextWarnning } from '@/features/SignFlow/steps/TextWarnning';
import { t } from '@/i18n/translate';

/** For a request whose signed bytes are none, or say something else than the request does. */
export function RefusedRequest(props: Pick<PreviewProps, 'handleCancel' | 'onRefuse'>) {
  const { onRefuse } = useRef(props).current;
  useEffect(() => {
    onRefuse?.(new Error(t('invalid_tx')));
  }, [onRefuse]);
  return <TextWarnning text={t('invalid_tx')} handleCancel={props.handleCancel} />;
}
