export interface ExchangeTermsPageProps {
  visible: boolean;
  onClose: () => void;
  onConfirm: () => void;
}

/** The exchange's terms of use, which the user must accept before the first trade. */
export function ExchangeTermsPage(_props: ExchangeTermsPageProps) {
  return null;
}
