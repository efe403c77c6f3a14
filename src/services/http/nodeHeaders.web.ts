/** A browser sends further headers only where the node allows them, which most public nodes don't. */
export const getNodeHeaders = (): Record<string, string> => ({ 'Content-Type': 'application/json' });
