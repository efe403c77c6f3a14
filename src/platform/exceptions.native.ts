type ExceptionHandler = (error: unknown) => void;
type SystemHandler = (error: unknown, isFatal?: boolean) => void;

interface ErrorUtilities {
  setGlobalHandler(handler: SystemHandler): void;
  getGlobalHandler(): SystemHandler;
}

let toolkitHandler: SystemHandler | undefined;

/** Calls the handler, which replaces an earlier one, for every exception that no code caught. */
export function setGlobalExceptionHandler(handler: ExceptionHandler): void {
  const { ErrorUtils } = globalThis as typeof globalThis & { ErrorUtils: ErrorUtilities };
  toolkitHandler ??= ErrorUtils.getGlobalHandler();
  ErrorUtils.setGlobalHandler((error, isFatal) => {
    handler(error);
    // The toolkit's own handler would close a released app.
    if (__DEV__) toolkitHandler?.(error, isFatal);
  });
}
