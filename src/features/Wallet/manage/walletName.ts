import { type TextKey, t } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { updateWallet } from '@/store/wallets/walletActions';
import { Form } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { showPrompt } from '@/ui/dialog/showPrompt';
import type { FormRule } from '@/ui/form/validate';

export type NameRule = FormRule<string, TextKey>;

const length: NameRule = { validator: 'isLength', arguments: [1, 12], message: 'invalid_wallet_name' };

interface Question {
  wallet: Pick<WalletRecord, 'id' | 'name'>;
  title: string;
  /** What a name must keep to besides its length. */
  rules?: NameRule[];
}

/** Asks for a wallet's new name; an empty one changes nothing. */
export function askForName({ wallet: { id, name: oldName }, title, rules = [] }: Question): void {
  const rename = (name: string) => {
    if (!name.trim() || name === oldName) return;
    Form.validate<{ name: string }, TextKey>(
      { name: { validate: [length, ...rules] } },
      { name },
      (_, { messages }) => {
        const [problem] = messages.name ?? [];
        if (problem) showAlert(null, t(problem));
        else dispatch(updateWallet({ id, name }));
      },
    );
  };
  showPrompt({ title, message: '', placeholder: oldName, onConfirm: rename });
}
