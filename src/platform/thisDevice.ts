const HOST = /^((.+\.)?localhost|127\.\d+\.\d+\.\d+|\[::1\])$/;

/** Whether the address leads to the device that asks, which no one on the way can listen to. */
export const isOnThisDevice = (url: string): boolean => URL.canParse(url) && HOST.test(new URL(url).hostname);
