import { Fragment, useState } from 'react';
import { toSafeNumStr } from '@/base/format/numbers';
import { toBN } from '@/base/math';
import { ConfirmBtn, Divider, FeeInput, FormContainer, FormSection } from '@/features/Transfer/fee/customFee';
import { isAmbiguous, withDecimalPoint } from '@/features/Transfer/inputs/decimalKeyboard';
import { FINE, refuse } from './feeRules';
import type { FeeField, FeeValues } from './types';

interface State {
  values: FeeValues;
  /** The values were typed, not set by the opener or a level. */
  isOwn: boolean;
  /** What has been typed since the values were set. */
  texts: Partial<Record<keyof FeeValues, string>>;
}

/** The values of a fee while the user changes them. `isOwn`: he has typed the opening ones, too. */
export function useFeeForm(opening: FeeValues, isOwn = false) {
  const [saved, setSaved] = useState(opening);
  const [state, setState] = useState<State>({ values: opening, isOwn, texts: {} });
  return {
    ...state,
    set: (values: FeeValues) => setState({ values, isOwn: false, texts: {} }),
    type({ name, toValue }: FeeField, typed: string) {
      const text = typed.trim();
      setState(({ values, texts, ...others }) => ({
        ...others,
        values: { ...values, [name]: toValue(toSafeNumStr(withDecimalPoint(text))) },
        texts: { ...texts, [name]: text },
      }));
    },
    save: () => setSaved(state.values),
    isChanged: (fields: FeeField[]) =>
      fields.some(({ name }) => !toBN(state.values[name] || 0).eq(toBN(saved[name] || 0))),
  };
}

export type FeeForm = ReturnType<typeof useFeeForm>;

const readText = ({ texts, values }: FeeForm, { name, toText }: FeeField): string => {
  const value = values[name];
  return texts[name] ?? (toBN(value).isFinite() ? toText(value) : '');
};

/** What the opener or a level has set is taken as it is; for a typed fee the network can have become too dear. */
function check(form: FeeForm, field: FeeField) {
  const { name, partner, validate } = field;
  const isTyped = form.isOwn || [name, partner].some((typed) => typed && form.texts[typed] !== undefined);
  if (!isTyped) return FINE;
  const amount = withDecimalPoint(readText(form, field));
  return isAmbiguous(amount) ? refuse('ambiguous_$amount', { amount }) : validate(amount);
}

interface Props {
  form: FeeForm;
  /** Groups of fields, with a line between them. */
  fields: FeeField[][];
  onConfirm: () => void;
}

/** The fields of a typed fee. */
export function CustomFee({ form, fields, onConfirm }: Props) {
  const isValid = fields.flat().every((field) => check(form, field).valid);
  return (
    <FormContainer>
      {fields.map((group, index) => (
        <Fragment key={group[0]?.name}>
          {index > 0 && <Divider />}
          <FormSection>
            {group.map((field) => (
              <FeeInput
                key={field.name}
                label={field.label}
                feeUnit={field.unit}
                value={readText(form, field)}
                msg={check(form, field).msg}
                onChangeText={(text) => form.type(field, text)}
              />
            ))}
          </FormSection>
        </Fragment>
      ))}
      <FormSection>
        <ConfirmBtn disabled={!isValid} onConfirm={onConfirm} />
      </FormSection>
    </FormContainer>
  );
}
