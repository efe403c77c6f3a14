import { t } from '@/i18n/translate';
import { GestureLayout } from '@/ui/modal/Layout';
import { withModal } from '@/ui/modal/withModal';
import { ScreenMessage } from '@/ui/navigation/ScreenMessage';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';

function ComingSoonScreen() {
  return <ScreenMessage text={t('gray_scales_comingsoon')} />;
}

/** Stands for each screen that isn't built yet. */
export const ComingSoon = withScreenComponent(ComingSoonScreen);

const SheetContent = () => (
  <GestureLayout>
    <ComingSoonScreen />
  </GestureLayout>
);

/** Stands for each sheet that isn't built yet. */
export const ComingSoonSheet = withModal(SheetContent, { height: 200 });
