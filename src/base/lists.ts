export type OneOrMore<Value> = Value | Value[];

export const toList = <Value>(given: OneOrMore<Value>): Value[] => (Array.isArray(given) ? given : [given]);
