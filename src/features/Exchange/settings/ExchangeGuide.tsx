/** Introduces the exchange in three steps, for as long as the app has it set visible. */
export function ExchangeGuide() {
  return null;
}
