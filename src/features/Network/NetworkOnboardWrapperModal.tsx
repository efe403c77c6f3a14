/*
 * Builds the introduction pages of three layer-2 networks from short descriptions and picks one by
 * the network name in the route's params. The pages are made once, when the module loads, so each
 * keeps its component identity; made during a render, they would be mounted anew each time. Texts
 * are looked up while drawing, by keys put together from the network's short name.
 */
import { type Benefit, OnboardPageContent } from '@/features/Common/OnboardPage';
import { type TextKey, t } from '@/i18n/translate';
import { openUrl } from '@/platform/linking';
import { track } from '@/services/analytics/analytics';
import { getHelpCenterUrl } from '@/services/support/pages';
import { withModal } from '@/ui/modal/withModal';

interface PageProps {
  hasGestureHeader?: boolean;
}

/** As it stands in the text keys. */
type Layer2 = 'arbitrum' | 'optimism' | 'zksync';

interface Introduction {
  headerTitle: string;
  name: Layer2;
  benefits: readonly Benefit[];
  article: string;
  /** Reports that the article is opened. */
  event?: string;
}

const makePage = ({ headerTitle, name, benefits, article, event }: Introduction) => {
  // The event goes out before the link is opened, and only for a page that names one; a link that
  // fails to open is ignored.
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

/**
 * For 'optimism' this gives why_optimism and why_optimism_desc_p1 to p3, so a new network needs
 * all of these texts; the number of notes is free.
 */
const makeBenefits = (name: Layer2, notes: TextKey[]): Benefit[] => [
  { title: `why_${name}`, desc: [`why_${name}_desc_p1`, `why_${name}_desc_p2`, `why_${name}_desc_p3`] },
  { title: 'important_note', desc: notes },
];

export const Arbitrum = makePage({
  headerTitle: 'Arbitrum',
  name: 'arbitrum',
  benefits: makeBenefits('arbitrum', ['arbitrum_important_note_desc_p1']),
  article: '4406585952665',
  event: 'arbitrum_guide_more',
});

export const Optimism = makePage({
  headerTitle: 'Optimism',
  name: 'optimism',
  benefits: makeBenefits('optimism', ['optimism_important_note_desc_p1', 'optimism_important_note_desc_p2']),
  article: '4744964607385',
});

export const ZkSync = makePage({
  headerTitle: 'zkSync',
  name: 'zksync',
  benefits: makeBenefits('zksync', [
    'zksync_important_note_desc_p1',
    'zksync_important_note_desc_p2',
    'zksync_important_note_desc_p3',
  ]),
  article: '4405480116889',
});

/**
 * A Map answers to these three names only, whereas a plain object would also find inherited ones
 * such as 'constructor'.
 */
const pages = new Map(Object.entries({ Arbitrum, Optimism, ZkSync }));

interface Props {
  route?: { params?: PageProps & { network?: string } };
}

function Content({ route }: Props) {
  const { network = '', hasGestureHeader = true } = route?.params ?? {};
  // A missing or unknown name falls back to Arbitrum.
  const Page = pages.get(network) ?? Arbitrum;
  return <Page hasGestureHeader={hasGestureHeader} />;
}

/** Shows the introduction of a layer-2 network. */
export const NetworkOnboardWrapperModal = withModal(Content);
