/** Fails when the task takes longer; what it has begun goes on. */
export function withTimeout<Result>(task: () => Promise<Result>, limit: number): Promise<Result> {
  let timer: ReturnType<typeof setTimeout>;
  const end = new Promise<never>((_resolve, reject) => {
    timer = setTimeout(() => reject(new Error('timeout')), limit);
  });
  return Promise.race([task(), end]).finally(() => clearTimeout(timer));
}
