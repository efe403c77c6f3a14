import { fireEvent, render } from '@testing-library/react';
import { expect, test } from 'vitest';
import { Image } from './Image';

const listPictures = (container: HTMLElement) =>
  [...container.querySelectorAll('img')].map((picture) => picture.getAttribute('src'));

test('a picture whose address has changed leaves nothing of the one before, also when it fails', () => {
  const source = (name: string) => ({ uri: `https://pictures.example/${name}.png` });
  const { container, rerender } = render(<Image source={source('first')} />);
  rerender(<Image source={source('second')} />);
  expect(listPictures(container)).toEqual([source('second').uri]);
  fireEvent.error(container.querySelector('img') as HTMLElement);
  expect(listPictures(container)).toEqual([]);
});
