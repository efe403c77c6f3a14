import { withModalName } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';

export interface SendOrderModesIntroParams {
  handleConfirm?: () => void;
  handleLearnMore?: () => void;
}

export const sendOrderModesIntroModal = {
  show: (params: SendOrderModesIntroParams = {}): void =>
    NavigationService.navigate(withModalName('SendOrderModesIntroModal', params)),
  hide: (): void => NavigationService.pop(),
};
