import type { ChainId } from '@/base/caip2';
import type { NetworkRecord } from '@/store/models/types';
import { withModalName } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';

export interface DappInfo {
  dappUrl: string;
  dappLogo?: unknown;
  dappName?: string;
  /** Ends the connection with a peer once its request has ended. */
  disconnect?: () => void;
}

/** The network that the user is asked about. */
export interface ChainPreview
  extends Partial<Pick<NetworkRecord, 'chainName' | 'nativeCurrency' | 'blockExplorers'>> {
  chainId: ChainId;
  /** The first one is shown. */
  rpcUrls: string[];
}

interface Question {
  chain: ChainPreview;
  dappInfo: DappInfo;
  mode: 'create' | 'switch';
  /** The sheet is there. */
  onShown?: () => void;
}

/** The parameters of the sheet `NodePreviewModal`. */
export interface NodePreviewParams extends Question {
  onCancel(): void;
  onConfirm(allowSwitch: boolean): void;
  /** To be called when the sheet has gone, whatever closed it. */
  onDismiss(): void;
}

export interface ChainAnswer {
  result: null;
}

let dismissOpenSheet: () => void = () => {};

/**
 * Asks the user about a page's request in the sheet `NodePreviewModal`. The first answer counts; `approve`
 * carries the request out and closes the sheet.
 */
export const askAboutNetwork = (question: Question, approve: (allowSwitch: boolean) => void) =>
  new Promise<ChainAnswer>((resolve, reject) => {
    let isAnswered = false;
    const first =
      <Args extends unknown[]>(answer: (...args: Args) => void) =>
      (...args: Args) => {
        if (isAnswered) return;
        isAnswered = true;
        answer(...args);
      };
    const cancel = () => reject(new Error('user_canceled'));

    const params: NodePreviewParams = {
      ...question,
      onCancel: first(() => {
        cancel();
        NavigationService.pop();
      }),
      onConfirm: first((allowSwitch) => {
        try {
          approve(allowSwitch);
          resolve({ result: null });
        } catch (error) {
          reject(error);
          NavigationService.pop();
        }
      }),
      onDismiss: first(cancel),
    };

    // An open sheet would go on with the new parameters.
    dismissOpenSheet();
    dismissOpenSheet = params.onDismiss;
    NavigationService.navigateWithoutThrottle(withModalName('NodePreviewModal', params));
    question.onShown?.();
  });
