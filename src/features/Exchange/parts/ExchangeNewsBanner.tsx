/** The title of the exchange's latest news; a press opens all of them. */
export function ExchangeNewsBanner() {
  return null;
}
