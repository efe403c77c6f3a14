/** The pieces of which fee previews and fee-setting screens are built. */
export { FeeTabBar } from '@/features/Common/FeeTabBar';
export { Loading } from '@/ui/buttons/Loading';
export { ConfirmBtn, Divider, FeeInput, FormContainer, FormSection } from './customFee';
export { FeeAlert, type FeeAlertHandle } from './FeeAlert';
export { FeeAnimatedText } from './FeeAnimatedText';
export { FeeCountdown } from './FeeCountdown';
export { FeeDetail, Formula } from './FeeDetail';
export { FeeGear } from './FeeGear';
export { FeePreview } from './FeePreview';
export { FeeRange } from './FeeRange';
export { FeeContent, FeeSingle, FeeSpeed, RangeItem } from './FeeSingle';
export { FeeTabs } from './FeeTabs';
export { MsgType, TabKey } from './types';
export { useFeeTexts } from './useFeeTexts';
