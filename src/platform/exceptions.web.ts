type ExceptionHandler = (error: unknown) => void;

let removeCurrent = () => {};

/** Calls the handler, which replaces an earlier one, for every exception that no code caught. */
export function setGlobalExceptionHandler(handler: ExceptionHandler): void {
  removeCurrent();
  const page = globalThis.window;
  const report = ({ error, message }: ErrorEvent) => {
    // Browsers report a layout that settles a frame later in the same way; it is no exception.
    if (!error && message.startsWith('ResizeObserver loop')) return;
    handler(error ?? message);
  };
  page?.addEventListener('error', report);
  removeCurrent = () => page?.removeEventListener('error', report);
}
