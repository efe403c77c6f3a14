import { t } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { updateWallet } from '@/store/wallets/walletActions';
import { Form } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { showPrompt } from '@/ui/dialog/showPrompt';
import type { FormRule } from '@/ui/form/validate';

const length: FormRule = { validator: 'isLength', arguments: [1, 12], message: 'invalid_wallet_name' };

interface Question {
  wallet: Pick<WalletRecord, 'id' | 'name'>;
  title: string;
  /** What a name must keep to besides its length. */
  rules?: FormRule[];
}

/** Asks for a wallet's new name; an empty one changes nothing. */
export function askForName({ wallet: { id, name: oldName }, title, rules = [] }: Question): void {
  const rename = (name: string) => {
    if (!name.trim() || name === oldName) return;
    Form.validate({ name: { validate: [length, ...rules] } }, { name }, (isValid, { messages }) => {
      if (isValid) dispatch(updateWallet({ id, name }));
      else showAlert(null, t(messages.name?.[0]));
    });
  };
  showPrompt({ title, message: '', placeholder: oldName, onConfirm: rename });
}
