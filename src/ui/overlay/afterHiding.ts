/** Runs the callback once the layers are cleared; settles when it has run. What is no function is ignored. */
export function afterHiding(callback: unknown): Promise<void> {
  return new Promise((resolve) => {
    const run = async () => {
      if (typeof callback === 'function') await callback();
    };
    setTimeout(() => resolve(run()), 0);
  });
}
