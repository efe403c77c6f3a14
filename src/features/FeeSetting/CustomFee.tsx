import { Fragment, useState } from 'react';
import { toSafeNumStr } from '@/base/format/numbers';
import { toBN } from '@/base/math';
import { ConfirmBtn, Divider, FeeInput, FormContainer, FormSection } from '@/features/Transfer/fee/customFee';
import { withDecimalPoint } from '@/features/Transfer/inputs/decimalKeyboard';
import { FINE } from './feeRules';
import type { FeeField, FeeValues } from './types';

interface State {
  values: FeeValues;
  /** The values were typed, not set by the opener or a level. */
  isOwn: boolean;
  /** What has been typed since the values were set. */
  texts: Partial<Record<keyof FeeValues, string>>;
  /** Grows with every set of values, for which the fields begin anew. */
  edition: number;
}

/** The values of a fee while the user changes them. `isOwn`: he has typed the opening ones, too. */
export function useFeeForm(opening: FeeValues, isOwn = false) {
  const [saved, setSaved] = useState(opening);
  const [state, setState] = useState<State>({ values: opening, isOwn, texts: {}, edition: 0 });
  return {
    ...state,
    set: (values: FeeValues) =>
      setState(({ edition }) => ({ values, isOwn: false, texts: {}, edition: edition + 1 })),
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
  return isTyped ? validate(withDecimalPoint(readText(form, field))) : FINE;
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
                key={`${field.name}${form.edition}`}
                label={field.label}
                feeUnit={field.unit}
                defaultValue={readText(form, field)}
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
