/** iOS has no toasts of its own. */
export function showShortToast(_text: string): void {}
