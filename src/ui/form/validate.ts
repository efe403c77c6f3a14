const checks = {
  isLength: (value: unknown, min = 0, max = Number.POSITIVE_INFINITY) => {
    const length = [...textOf(value)].length;
    return length >= Number(min) && length <= Number(max);
  },
  equals: (value: unknown, other?: unknown) => textOf(value) === textOf(other),
};

const textOf = (value: unknown) => (value === undefined || value === null ? '' : String(value));

export interface FormRule<Value = string, Message = string> {
  /** A check by its name, or a function that gives a true value for a good one. */
  validator: keyof typeof checks | ((value: Value) => unknown);
  /** What a named check gets after the value. */
  arguments?: readonly unknown[];
  message: Message;
}

export type FormRules<Values, Message = string> = {
  [Field in keyof Values]?: { title?: string; validate: readonly FormRule<Values[Field], Message>[] };
};

export interface FormResult<Values, Message = string> {
  valid: boolean;
  /** The failing fields alone, in the order of the rules; each with the messages of its failing rules. */
  messages: { [Field in keyof Values]?: Message[] };
}

function passes<Value>({ validator, arguments: rest = [] }: FormRule<Value, unknown>, value: Value): boolean {
  if (typeof validator === 'function') return Boolean(validator(value));
  const check = checks[validator] as (...values: unknown[]) => boolean;
  return check(value, ...rest);
}

/** Checks the values and tells the result; showing the first message is up to the caller. */
export function validate<Values extends object, Message = string>(
  rules: FormRules<Values, Message>,
  values: Values,
  callback?: (valid: boolean, result: FormResult<Values, Message>) => void,
): boolean {
  const messages: FormResult<Values, Message>['messages'] = {};
  for (const field of Object.keys(rules) as (keyof Values)[]) {
    const failing = (rules[field]?.validate ?? []).filter((rule) => !passes(rule, values[field]));
    if (failing.length > 0) messages[field] = failing.map(({ message }) => message);
  }
  const valid = Object.keys(messages).length === 0;
  callback?.(valid, { valid, messages });
  return valid;
}
