/*
 * Renders Image in a DOM and checks which picture addresses remain after a new source, a failed
 * load and a regained connection.
 */
import { fireEvent, render } from '@testing-library/react';
import { expect, test } from 'vitest';
import { Image } from './Image';

const listPictures = (container: HTMLElement) =>
  [...container.querySelectorAll('img')].map((picture) => picture.getAttribute('src'));

const source = (name: string) => ({ uri: `https://pictures.example/${name}.png` });

test('a picture whose address has changed leaves nothing of the one before, also when it fails', () => {
  const { container, rerender } = render(<Image source={source('first')} />);
  rerender(<Image source={source('second')} />);
  expect(listPictures(container)).toEqual([source('second').uri]);
  fireEvent.error(container.querySelector('img') as HTMLElement);
  // The address before must not come back once the new one has failed.
  expect(listPictures(container)).toEqual([]);
});

test('a picture that failed without a connection comes with it', () => {
  const { container } = render(<Image source={source('late')} />);
  fireEvent.error(container.querySelector('img') as HTMLElement);
  expect(listPictures(container)).toEqual([]);
  // Image then forgets the failure and raises its key, so the picture is mounted anew and asked
  // for again.
  fireEvent(window, new Event('online'));
  expect(listPictures(container)).toEqual([source('late').uri]);
});
