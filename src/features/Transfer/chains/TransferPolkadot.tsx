import { transferScreen } from '@/features/Transfer/transferScreen';
import { SubstrateForm } from './substrateForm';

export const TransferPolkadot = transferScreen('TransferPolkadot', (props) => (
  <SubstrateForm chain="POLKADOT" {...props} />
));
