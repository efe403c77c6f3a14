import { selectIsOffline } from '@/store/localData/globalSelectors';

type Variables = Record<string, unknown>;

export const OUT_OF_BUILD_IN_VARIABLES_ERROR_MESSAGE =
  'An attempt was made to access a variable outside the set of permitted variables';

/** A template with each ${name} filled in; fails when a name has no value. */
export function injectVariables(template: string, variables: Variables = {}): string {
  const known: Variables = { isOffline: selectIsOffline(), ...variables };
  return template.replace(/\$\{([a-z_]\w+)\}/g, (_, name: string) => {
    const value = Object.hasOwn(known, name) ? known[name] : undefined;
    if (value === undefined || value === null) throw new Error(OUT_OF_BUILD_IN_VARIABLES_ERROR_MESSAGE);
    return String(value);
  });
}

/** A template with each ${name} filled in; one that can't be stays as it is. */
export function mustInjectVariables(template: string, variables?: Variables): string {
  try {
    return injectVariables(template, variables);
  } catch {
    return template;
  }
}

export const handleIsOffline = (template?: string): boolean =>
  Boolean(template) && mustInjectVariables(template as string) === 'true';

/** The text of an entry's badge. */
export const handleFunctionBarStatus = (template: string, variables: Variables): string =>
  mustInjectVariables(template, variables);
