// The screens whose rows the user drags come in one script: the large libraries for it are in no other.
export { TokenList } from '@/features/Assets/tokens/TokenList';
export { StarDappsManage } from '@/features/Dapp/settings/StarDappsManage';
export { PairsManage } from '@/features/Market/PairsManage';
