import { type Glyph, glyphs } from './glyphs';

export interface IconSource {
  uri: string;
  /** Its own size, in design points. */
  width: number;
  height: number;
}

const STROKE = 'fill="none" stroke-linecap="round" stroke-linejoin="round"';

function toAddress(width: number, height: number, markup: string): string {
  const size = `width="${width}" height="${height}" viewBox="0 0 ${width} ${height}"`;
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" ${size}>${markup}</svg>`;
  const ascii = svg.replace(/[^\x20-\x7e]/gu, (character) => `&#${character.codePointAt(0)};`);
  return `data:image/svg+xml;base64,${btoa(ascii)}`;
}

/**
 * Draws markup whose coordinates are design points; text may hold any character. Few of all icons ever show: each gets
 * its address when that is first asked for.
 */
export function draw(width: number, height: number, markup: string): IconSource {
  let uri: string | undefined;
  return {
    get uri() {
      uri ??= toAddress(width, height, markup);
      return uri;
    },
    width,
    height,
  };
}

/** A glyph as markup: its grid is scaled to `size` points and laid at the given place. */
export function place(
  glyph: Glyph,
  color: string,
  { x = 0, y = 0, size = 24, stroke = 1.5, fill = 'none' } = {},
) {
  const scale = size / 24;
  const position = x || y || scale !== 1 ? ` transform="translate(${x} ${y}) scale(${scale})"` : '';
  const style = `${STROKE.replace('none', fill)} stroke="${color}" stroke-width="${stroke / scale}"`;
  return `<path d="${glyphs[glyph]}" ${style}${position}/>`;
}

export const circle = (x: number, y: number, radius: number, fill: string, opacity = 1) =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="${fill}"${opacity < 1 ? ` fill-opacity="${opacity}"` : ''}/>`;

export const box = (
  x: number,
  y: number,
  width: number,
  height: number,
  radius: number,
  fill: string,
  opacity = 1,
) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${fill}"${
    opacity < 1 ? ` fill-opacity="${opacity}"` : ''
  }/>`;

export const words = (
  text: string,
  x: number,
  y: number,
  fontSize: number,
  color: string,
  anchor = 'start',
) =>
  `<text x="${x}" y="${y}" font-size="${fontSize}" font-family="Helvetica, Roboto, sans-serif" font-weight="500" fill="${color}" text-anchor="${anchor}">${text}</text>`;

/** A plain line icon. */
export const line = (glyph: Glyph, color: string, stroke = 1.5) =>
  draw(24, 24, place(glyph, color, { stroke }));

/** A line icon that fills its outline too. */
export const solid = (glyph: Glyph, color: string) => draw(24, 24, place(glyph, color, { fill: color }));

/** A glyph in white on a full disc. */
export const disc = (glyph: Glyph, background: string, color = '#ffffff', stroke = 1.75) =>
  draw(24, 24, circle(12, 12, 12, background) + place(glyph, color, { x: 2.4, y: 2.4, size: 19.2, stroke }));

/** A glyph on a disc tinted with the glyph's own colour. */
export const soft = (glyph: Glyph, color: string) =>
  draw(40, 40, circle(20, 20, 20, color, 0.12) + place(glyph, color, { x: 9, y: 9, size: 22, stroke: 1.6 }));

/** A picture for cards, dialogs and empty pages: a large glyph before a soft ground. */
export function picture(glyph: Glyph, color: string, size = 120) {
  const middle = size / 2;
  const inner = size * 0.44;
  return draw(
    size,
    size,
    circle(middle, middle, size * 0.42, color, 0.1) +
      circle(size * 0.88, size * 0.2, size * 0.035, color, 0.35) +
      circle(size * 0.1, size * 0.72, size * 0.025, color, 0.35) +
      place(glyph, color, { x: middle - inner / 2, y: middle - inner / 2, size: inner, stroke: size / 48 }),
  );
}
