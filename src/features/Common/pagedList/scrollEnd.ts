export interface ScrollEndEvent {
  nativeEvent: {
    contentOffset: { y: number };
    layoutMeasurement: { height: number };
    contentSize: { height: number };
  };
}

/** Calls back when a scroll has come to rest at the end of the list. */
export function onScrollReachEnd({ nativeEvent }: ScrollEndEvent, callback: () => void): void {
  const { contentOffset, layoutMeasurement, contentSize } = nativeEvent;
  if (Math.ceil(contentOffset.y + layoutMeasurement.height) >= contentSize.height) callback();
}
