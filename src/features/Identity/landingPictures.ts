/*
 * Builds the landing page's three illustrations as SVG markup, once, when the module loads. Small
 * helpers return markup strings for a coin, a tile, a sparkle or a shadow; `scene` joins them with
 * the shared gradients and a round backdrop and passes the whole to `draw`. Order matters in every
 * string, since SVG paints later shapes over earlier ones.
 */
import { box, circle, draw, place } from '@/ui/icon/draw';
import type { Glyph } from '@/ui/icon/glyphs';

/**
 * All coordinates below are written for this canvas. The backdrop's centre at x = 168 is about
 * half of 335, so a new size means moving the shapes too.
 */
const WIDTH = 335;
const HEIGHT = 280;
const MAIN = '#098DE6';

const stops = (from: string, to: string) =>
  `<stop offset="0" stop-color="${from}"/><stop offset="1" stop-color="${to}"/>`;

/**
 * Shapes refer to these gradients by id, as in `url(#blue)`, so renaming an id here means changing
 * every such fill and stroke.
 */
const DEFINITIONS =
  `<defs><linearGradient id="sky" x1="0" y1="0" x2="0" y2="1">${stops('#DDF0FD', '#F5FAFE')}</linearGradient>` +
  `<linearGradient id="blue" x1="0" y1="0" x2="1" y2="1">${stops('#35B3F0', '#0779C9')}</linearGradient>` +
  `<linearGradient id="gold" x1="0" y1="0" x2="1" y2="1">${stops('#FFD166', '#F5A623')}</linearGradient></defs>`;

/** A soft shadow below something of the given width. */
const shadow = (x: number, y: number, radius: number) =>
  `<ellipse cx="${x}" cy="${y}" rx="${radius}" ry="${radius / 9}" fill="#0B5E96" fill-opacity=".1"/>`;

/**
 * Four curves run from tip to tip, each bent towards the centre. For (104, 42) and size 9 the path
 * starts at the top tip (104, 33), and its first curve ends at the right tip (113, 42).
 */
const sparkle = (x: number, y: number, size: number, color: string) =>
  `<path d="M${x} ${y - size}q${size * 0.18} ${size * 0.82} ${size} ${size}q-${size * 0.82} ${size * 0.18}-${size} ${size}q-${size * 0.18}-${size * 0.82}-${size}-${size}q${size * 0.82}-${size * 0.18} ${size}-${size}z" fill="${color}"/>`;

/**
 * A white rim 4 wider than the coin sets it off from what lies behind. The glyph's square is
 * centred: radius 22 at (42, 118) gives a side of 35.2, starting at (24.4, 100.4).
 */
const coin = (glyph: Glyph, color: string, x: number, y: number, radius: number) =>
  circle(x, y, radius + 4, '#ffffff') +
  circle(x, y, radius, color) +
  place(glyph, '#ffffff', { x: x - radius * 0.8, y: y - radius * 0.8, size: radius * 1.6, stroke: 2.2 });

/**
 * Degrees, clockwise when positive, around the point (x, y) of the whole canvas and not around the
 * shape's own centre.
 */
const turned = (angle: number, x: number, y: number, markup: string) =>
  `<g transform="rotate(${angle} ${x} ${y})">${markup}</g>`;

const scene = (markup: string) =>
  draw(WIDTH, HEIGHT, `${DEFINITIONS}${circle(168, 138, 122, 'url(#sky)')}${markup}`);

/** A wallet that the coins of several chains go round. */
const chains = scene(
  turned(
    -14,
    168,
    138,
    '<ellipse cx="168" cy="138" rx="150" ry="78" fill="none" stroke="#B9DDF6" stroke-width="2" stroke-dasharray="3 8" stroke-linecap="round"/>',
  ) +
    shadow(168, 218, 66) +
    turned(-9, 168, 120, box(112, 74, 104, 70, 12, '#72C8DC')) +
    turned(5, 168, 120, box(118, 72, 104, 70, 12, '#FFD166')) +
    box(102, 96, 132, 100, 18, 'url(#blue)') +
    `<path d="M102 122h132" stroke="#ffffff" stroke-opacity=".22" stroke-width="2"/>` +
    box(188, 134, 58, 32, 16, '#ffffff') +
    circle(206, 150, 7, MAIN) +
    coin('threeBars', '#4B6BDD', 42, 118, 22) +
    coin('letterB', '#FF9E00', 274, 70, 24) +
    coin('letterA', '#2E335C', 262, 212, 18) +
    coin('letterT', '#DD2E3B', 84, 222, 16) +
    sparkle(104, 42, 9, '#8FD0F5') +
    sparkle(304, 150, 7, '#FFD166'),
);

/** A phone whose lock only the own key opens. */
const keys = scene(
  shadow(160, 246, 62) +
    box(106, 28, 116, 212, 24, '#ffffff') +
    '<rect x="106" y="28" width="116" height="212" rx="24" fill="none" stroke="#BFDFF5" stroke-width="3"/>' +
    box(148, 40, 32, 6, 3, '#D6EAF8') +
    '<path d="M142 118v-16a22 22 0 0 1 44 0v16" fill="none" stroke="#0779C9" stroke-width="10" stroke-linecap="round"/>' +
    box(126, 114, 76, 62, 16, 'url(#blue)') +
    circle(164, 140, 8, '#ffffff') +
    box(160.5, 142, 7, 18, 3.5, '#ffffff') +
    box(134, 196, 60, 7, 3.5, '#E1EFF9') +
    box(146, 210, 36, 7, 3.5, '#E1EFF9') +
    turned(
      -32,
      236,
      170,
      `<circle cx="270" cy="170" r="23" fill="none" stroke="url(#gold)" stroke-width="13"/>` +
        box(184, 164, 66, 12, 6, '#F7B23B') +
        box(190, 170, 10, 22, 4, '#F7B23B') +
        box(208, 170, 10, 16, 4, '#F7B23B'),
    ) +
    sparkle(70, 84, 11, '#8FD0F5') +
    sparkle(268, 62, 8, '#72C8DC') +
    sparkle(62, 190, 7, '#FFD166'),
);

/**
 * The insets keep everything centred in the 68 square: 5 + 58 + 5 for the tinted box and 17 + 34 +
 * 17 for the glyph.
 */
const tile = (glyph: Glyph, color: string, x: number, y: number) =>
  box(x, y, 68, 68, 20, '#ffffff') +
  box(x + 5, y + 5, 58, 58, 16, color, 0.14) +
  place(glyph, color, { x: x + 17, y: y + 17, size: 34, stroke: 2.4 });

/** Apps behind a shield. */
const apps = scene(
  shadow(168, 234, 78) +
    tile('swap', MAIN, 88, 50) +
    tile('chart', '#30b151', 166, 40) +
    tile('image', '#7C6BD6', 78, 128) +
    tile('compass', '#F5A623', 156, 118) +
    '<path d="M236 132l42 15v33c0 26-17 45-42 54-25-9-42-28-42-54v-33z" fill="#ffffff"/>' +
    '<path d="M236 140l35 12.5v28c0 22-14 38-35 46-21-8-35-24-35-46v-28z" fill="url(#blue)"/>' +
    '<path d="M221 183l11 11 20-22" fill="none" stroke="#ffffff" stroke-width="7" stroke-linecap="round" stroke-linejoin="round"/>' +
    sparkle(58, 96, 9, '#FFD166') +
    sparkle(268, 66, 11, '#8FD0F5'),
);

export const landingPictures = { chains, keys, apps, width: WIDTH, height: HEIGHT };
