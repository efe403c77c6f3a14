import type { ReactNode } from 'react';
import { addBackListener } from '@/platform/backButton';
import { isLockOpen } from '@/ui/overlay/layers';
import { Overlay } from '@/ui/overlay/Overlay';

const TRANSPARENT = { backgroundColor: 'rgba(0,0,0,0)' };

type Answer = (action?: () => void) => void;

interface OverlayDialog {
  render: (tools: {
    /** Closes the dialog and then runs the action; only the first answer counts. */
    answer: Answer;
    /** An action of the caller's own, who closes the overlay himself. */
    handOver: Answer;
  }) => ReactNode;
  /** The dialog went away without an answer: other content replaced it or somebody closed the overlay. */
  onGone?: () => void;
}

/** Shows a question over the whole app. The system's back button is dead until it has gone. */
export function openOverlayDialog({ render, onGone }: OverlayDialog) {
  // The lock hides the dialog and has a way back of its own.
  const releaseBack = addBackListener(() => !isLockOpen());
  let isClosed = false;
  let isAnswered = false;

  const answer: Answer = (action) => {
    if (isClosed) return;
    isAnswered = true;
    void Overlay.close();
    action?.();
  };
  const handOver: Answer = (action) => {
    isAnswered = true;
    action?.();
  };

  Overlay.show({
    containerStyle: TRANSPARENT,
    children: render({ answer, handOver }),
    onGone: () => {
      releaseBack();
      isClosed = true;
      if (!isAnswered) onGone?.();
    },
  });
}
