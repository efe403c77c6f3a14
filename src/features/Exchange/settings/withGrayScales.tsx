import type { ComponentType, Ref } from 'react';
import { GrayScalesGate } from '@/features/Common/grayScale/GrayScalesGate';

/** Shows the component only where the backend lets the feature at the dotted path run. */
export function withGrayScales<Props extends object>(
  Content: ComponentType<Props>,
  { path }: { path: string },
) {
  const Gated = (props: Props & { ref?: Ref<unknown> }) => (
    <GrayScalesGate path={path}>
      <Content {...props} />
    </GrayScalesGate>
  );
  Gated.displayName = `withGrayScales${Content.displayName || Content.name || 'Unknown'}`;
  return Gated;
}
