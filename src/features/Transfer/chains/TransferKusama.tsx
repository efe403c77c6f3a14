import { transferScreen } from '@/features/Transfer/transferScreen';
import { SubstrateForm } from './substrateForm';

export const TransferKusama = transferScreen('TransferKusama', (props) => (
  <SubstrateForm chain="KUSAMA" {...props} />
));
