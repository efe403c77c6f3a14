import { t } from '@/i18n/translate';
import { GestureLayout, withModal } from '@/libs/eui/modal/withModal';
import { ScreenMessage } from '../ScreenMessage';
import { withScreenComponent } from '../withScreenComponent';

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
