/*
 * Builds two illustrations of 279 by 120 at import by joining strings of shapes. Both go through
 * card, which lays the ground first, so that the rows or icons are drawn over it.
 */
import { box, circle, draw, place } from '@/ui/icon/draw';

const GROUND = '#F4F8FB';
const LINE = '#DCE6EE';
const MAIN = '#098DE6';

/**
 * The box is centred: 52 + 175 leaves 52 on the right. With rows at 8, 45 and 82, the gaps are 7
 * and the last ends at 112, 8 above the edge.
 */
const row = (y: number, color: string, isChosen = false) =>
  box(52, y, 175, 30, 8, '#ffffff') +
  circle(70, y + 15, 8, color) +
  box(86, y + 12, 70, 6, 3, LINE) +
  (isChosen ? place('check', MAIN, { x: 200, y: y + 6, size: 18, stroke: 1.9 }) : '');

const card = (rows: string) => draw(279, 120, box(0, 0, 279, 120, 12, GROUND) + rows);

/** A list of wallets, one of them in use. */
export const walletsPicture = card(row(8, '#0790C4') + row(45, '#FF9E00', true) + row(82, '#4B4F8C'));

/** One wallet on several networks. */
export const networksPicture = card(
  '<path d="M139.5 52v18M139.5 70H66v10M139.5 70v10M139.5 70H213v10" fill="none" stroke="#B9D8EE" stroke-width="2" stroke-linejoin="round"/>' +
    circle(139.5, 34, 20, MAIN) +
    place('wallet', '#ffffff', { x: 127.5, y: 22 }) +
    [66, 139.5, 213]
      .map((x, index) => {
        // Colours pair with the x positions by index; a fourth position would get MAIN.
        const color = ['#0790C4', '#2D5B8E', '#7C6BD6'][index] ?? MAIN;
        return circle(x, 95, 14, color) + place('layers', '#ffffff', { x: x - 9, y: 86, size: 18 });
      })
      .join(''),
);
