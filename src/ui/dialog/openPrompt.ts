let open: Promise<void> | undefined;

/** Notes that a prompt is open; the function that it gives tells that this one has gone. */
export function notePrompt(): () => void {
  let settle = () => {};
  const gone = new Promise<void>((resolve) => {
    settle = resolve;
  });
  open = gone;
  return () => {
    if (open === gone) open = undefined;
    settle();
  };
}

/** Settles when the open prompt has gone; nothing where none is open. Another one would take its place. */
export const getOpenPrompt = (): Promise<void> | undefined => open;
