import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { MovingView } from './MovingView';

it('has its frames where the page finds them', () => {
  const animationName = { from: { transform: 'scale(0.7)' }, to: { transform: 'scale(1.2)' } };
  render(<MovingView testID="halo" movement={{ animationName, animationDuration: '800ms' }} />);
  const style = getComputedStyle(screen.getByTestId('halo'));
  const rules = [...document.styleSheets].flatMap(({ cssRules }) => [...cssRules]);
  const frames = rules.find(({ cssText }) => cssText.startsWith(`@keyframes ${style.animationName} `));
  expect(frames?.cssText).toMatch(/scale\(0\.7\).*scale\(1\.2\)/s);
  expect(style.animationDuration).toBe('800ms');
});
