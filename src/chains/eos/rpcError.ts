interface NodeRefusal {
  error: { code: number | string; what: string; details: ({ message?: string } | string)[] };
}

const isRefusal = (value: unknown): value is NodeRefusal => {
  const { code, details, what } = (value as Partial<NodeRefusal> | null)?.error ?? {};
  return code !== undefined && details !== undefined && what !== undefined;
};

function readRefusal(message: unknown): string {
  let refusal = message;
  try {
    if (typeof message === 'string') refusal = JSON.parse(message);
  } catch {}
  if (!isRefusal(refusal)) return typeof message === 'string' ? message : JSON.stringify(message);
  const { code, details, what } = refusal.error;
  const [detail] = details;
  return `${code}: ${(typeof detail === 'object' && detail?.message) || what}`;
}

/** Throws what a node's answer says, without the record or the page around it. */
export function raiseEosRpcError(error: unknown): never {
  const { message, status } = (error ?? {}) as { message?: unknown; status?: number };
  const text = message ? readRefusal(message) : JSON.stringify(error);
  const reason = /<title>\s*(.*?)\s*<\/title>/is.exec(text)?.[1] ?? text;
  throw Object.assign(new Error(reason), { status });
}
