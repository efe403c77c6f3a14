import { t } from '@/i18n/translate';
import { openUrl } from '@/platform/linking';
import { track } from '@/services/analytics/analytics';
import { getHelpCenterUrl } from '@/services/support/pages';
import { withModal } from '@/ui/modal/withModal';
import { type Benefit, OnboardPageContent } from './OnboardPage';

interface PageProps {
  hasGestureHeader?: boolean;
}

interface Introduction {
  headerTitle: string;
  /** Part of the text keys. */
  name: string;
  benefits: readonly Benefit[];
  article: string;
  /** Reports that the article is opened. */
  event?: string;
}

const linesOf = (key: string, count: number) =>
  Array.from({ length: count }, (_, index) => `${key}_desc_p${index + 1}`);

const makePage = ({ headerTitle, name, benefits, article, event }: Introduction) => {
  const learnMore = () => {
    const url = getHelpCenterUrl(article);
    if (event) track(event, { actionType: 'click', url });
    openUrl(url).catch(() => {});
  };
  return ({ hasGestureHeader }: PageProps) => (
    <OnboardPageContent
      headerTitle={headerTitle}
      title={t(`what_is_${name}_title`)}
      desc={t(`what_is_${name}_desc`)}
      benefits={benefits}
      learnMore={learnMore}
      hasGestureHeader={hasGestureHeader}
    />
  );
};

const makeBenefits = (name: string, noteCount: number): Benefit[] => [
  { title: `why_${name}`, desc: linesOf(`why_${name}`, 3) },
  { title: 'important_note', desc: linesOf(`${name}_important_note`, noteCount) },
];

export const Arbitrum = makePage({
  headerTitle: 'Arbitrum',
  name: 'arbitrum',
  benefits: makeBenefits('arbitrum', 1),
  article: '4406585952665',
  event: 'arbitrum_guide_more',
});

export const Optimism = makePage({
  headerTitle: 'Optimism',
  name: 'optimism',
  benefits: makeBenefits('optimism', 2),
  article: '4744964607385',
});

export const ZkSync = makePage({
  headerTitle: 'zkSync',
  name: 'zksync',
  benefits: makeBenefits('zksync', 3),
  article: '4405480116889',
});

const pages = new Map(Object.entries({ Arbitrum, Optimism, ZkSync }));

interface Props {
  route?: { params?: PageProps & { network?: string } };
}

function Content({ route }: Props) {
  const { network = '', hasGestureHeader = true } = route?.params ?? {};
  const Page = pages.get(network) ?? Arbitrum;
  return <Page hasGestureHeader={hasGestureHeader} />;
}

/** Shows the introduction of a layer-2 network. */
export const NetworkOnboardWrapperModal = withModal(Content);
