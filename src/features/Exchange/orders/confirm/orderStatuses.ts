const IN_PROGRESS = ['approving', 'unbroadcast', 'pending'];

export const isInProgress = (status: string): boolean => IN_PROGRESS.includes(status);
export const isSuccess = (status: string): boolean => status === 'success';
export const isCanceled = (status: string): boolean => status === 'canceled';
/** Whatever else the exchange names an end, such as "timeout". */
export const isFailed = (status: string): boolean =>
  !isInProgress(status) && !isSuccess(status) && !isCanceled(status);
