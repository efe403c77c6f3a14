/*
 * Fills the LandingSlides frame with a Carousel that draws each slide by its index and the dots by
 * the shown one.
 */
import { Carousel } from '@/features/Common/Carousel';
import { LandingDots, LandingSlide, LandingSlides, SLIDE_COUNT } from './landingSlides';

const INTERVAL = 5000;

export const LandingCarousel = () => (
  <LandingSlides>
    <Carousel
      count={SLIDE_COUNT}
      interval={INTERVAL}
      renderSlide={(index) => <LandingSlide index={index} />}
      renderDots={(shown) => <LandingDots shown={shown} />}
      style={fill}
    />
  </LandingSlides>
);

const fill = { flex: 1 };
