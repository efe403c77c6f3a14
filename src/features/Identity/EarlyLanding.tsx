import { useState } from 'react';
import { View } from 'react-native';
import { size } from '@/ui/style';
import { keepEarlyChoice } from './earlyChoice';
import { type LandingChoice, LandingPage } from './LandingPage';
import { LandingDots, LandingSlide, LandingSlides } from './landingSlides';

const pictures = (
  <LandingSlides>
    <View style={{ flex: 1 }}>
      <LandingSlide index={0} />
    </View>
    <LandingDots shown={0} />
  </LandingSlides>
);

/** The landing page before there is an app: what is chosen here opens as soon as it can. */
export function EarlyLanding() {
  const [choice, setChoice] = useState<LandingChoice>();

  const choose = (chosen: LandingChoice) => {
    setChoice(chosen);
    keepEarlyChoice(chosen);
  };

  return (
    <View style={size.absoluteFillObject}>
      <LandingPage pictures={pictures} onChoose={choose} waitingFor={choice} />
    </View>
  );
}
