export { getHeaderRightBtnForBiometryAuth } from '@/components/Wallet/manage/biometryAuth';
