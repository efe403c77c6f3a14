export { getHeaderRightBtnForBiometryAuth } from '@/features/Wallet/manage/biometryAuth';
