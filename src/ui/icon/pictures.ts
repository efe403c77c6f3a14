import { box, circle, draw, place, words } from './draw';
import { SIGN_LETTER, SIGN_SIZE, signGround } from './sign';

const MAIN = '#098DE6';
const SOFT = '#E8F4FD';
const GREY = '#949ea6';

/** The app's mark: a V cut from a rounded square. */
const velmoraMark = (size: number) =>
  draw(size, size, `<g transform="scale(${size / SIGN_SIZE})">${signGround(16)}${SIGN_LETTER}</g>`);

const AVATARS = [
  ['#DCEBFB', '#4C8FE0', '#F9C66B'],
  ['#FDE7D6', '#EE8B57', '#7C5CD6'],
  ['#DDF4EC', '#35B08B', '#F3D25C'],
  ['#EBE4FB', '#8B6AE0', '#F49AB1'],
  ['#FDE3E8', '#E7627F', '#5BB9D9'],
  ['#E0F3F8', '#2FA3BD', '#F28C6A'],
  ['#FBF0D3', '#DDA62B', '#4E9F74'],
  ['#E4E9F2', '#55698C', '#8FC7E8'],
  ['#EAF4DA', '#86AE3B', '#E9795D'],
  ['#F6E2F3', '#C260AE', '#F5BC50'],
  ['#DFE7FD', '#4A63D3', '#57C7B3'],
] as const;

/** A small landscape; each key has its own colours and lie of the land. */
export function avatar(key: number) {
  const [ground, near, sun] = AVATARS[key % AVATARS.length] ?? AVATARS[0];
  const sunX = 26 + ((key * 17) % 46);
  const sunY = 28 + ((key * 7) % 14);
  const peak = 22 + ((key * 29) % 52);
  return draw(
    96,
    96,
    box(0, 0, 96, 96, 0, ground) +
      circle(sunX, sunY, 12, sun) +
      `<path d="M0 96V68Q${peak} ${34 + (key % 4) * 5} 96 62V96Z" fill="${near}" fill-opacity=".45"/>` +
      `<path d="M0 96V80Q${96 - peak} ${52 + (key % 3) * 5} 96 82V96Z" fill="${near}"/>`,
  );
}

const quizEntry = draw(
  345,
  80,
  box(0, 0, 345, 80, 12, MAIN) +
    circle(308, 16, 56, '#ffffff', 0.1) +
    circle(38, 40, 20, '#ffffff', 0.18) +
    place('shieldCheck', '#ffffff', { x: 26, y: 28, size: 24 }),
);

const poweredBy = (name: string, width: number) =>
  draw(width, 15, words(`Powered by ${name}`, width / 2, 11, 10.5, GREY, 'middle'));

/** Two orders, one paid by the wallet and one by the service. */
const paymentSetting = draw(
  315,
  150,
  box(0, 0, 315, 150, 12, '#F4F8FB') +
    box(24, 30, 112, 90, 10, '#ffffff') +
    box(179, 30, 112, 90, 10, '#ffffff') +
    circle(80, 64, 20, MAIN, 0.12) +
    place('wallet', MAIN, { x: 68, y: 52 }) +
    circle(235, 64, 20, '#6BC7A1', 0.16) +
    place('coins', '#3FA97E', { x: 223, y: 52 }) +
    box(52, 98, 56, 6, 3, '#DCE6EE') +
    box(207, 98, 56, 6, 3, '#DCE6EE') +
    place('swap', '#9598AB', { x: 145.5, y: 63 }),
);

/** A card of one person over the wallets that come from it. */
const identityOnboard = draw(
  315,
  170,
  box(0, 0, 315, 170, 12, '#F4F8FB') +
    '<path d="M157.5 78v26M157.5 104H69v14M157.5 104v14M157.5 104H246v14" fill="none" stroke="#B9D8EE" stroke-width="2" stroke-linejoin="round"/>' +
    box(92.5, 22, 130, 60, 10, MAIN) +
    circle(120, 52, 15, '#ffffff', 0.2) +
    place('user', '#ffffff', { x: 110, y: 42, size: 20 }) +
    box(146, 42, 58, 6, 3, '#ffffff', 0.9) +
    box(146, 56, 38, 6, 3, '#ffffff', 0.5) +
    [
      ['threeBars', '#0790C4', 69],
      ['letterB', '#FF9E00', 157.5],
      ['letterA', '#4B4F8C', 246],
    ]
      .map(
        ([glyph, color, x]) =>
          circle(Number(x), 134, 17, String(color)) +
          place(glyph as 'letterB', '#ffffff', { x: Number(x) - 12, y: 122, stroke: 1.9 }),
      )
      .join(''),
);

const guide = (step: number) => {
  const glyph = (['coins', 'node', 'chart'] as const)[step - 1] ?? 'coins';
  return draw(
    280,
    180,
    circle(140, 90, 74, '#72C8DC', 0.16) +
      circle(140, 90, 48, '#72C8DC', 0.25) +
      place(glyph, '#2A8FA6', { x: 110, y: 60, size: 60, stroke: 2.6 }) +
      [1, 2, 3].map((dot) => circle(116 + dot * 12, 172, 3.5, '#72C8DC', dot === step ? 1 : 0.35)).join(''),
  );
};

const entry = (glyph: 'swap' | 'card', color: string) =>
  draw(44, 44, box(0, 0, 44, 44, 12, color, 0.12) + place(glyph, color, { x: 10, y: 10 }));

const feature = (glyph: 'letterA' | 'layers' | 'gas' | 'grid', color: string) =>
  draw(
    45,
    45,
    box(0, 0, 45, 45, 12, color, 0.12) + place(glyph, color, { x: 9.5, y: 9.5, size: 26, stroke: 1.7 }),
  );

const triangle = (path: string) => draw(24, 10, `<path d="${path}" fill="#EAECF6"/>`);

const corner = (path: string) =>
  draw(24, 24, `<path d="${path}" fill="none" stroke="#ffffff" stroke-width="3" stroke-linecap="round"/>`);

export const pictures = {
  velmoraLogo: velmoraMark(64),
  group5: velmoraMark(72),

  defaultAvatar0: avatar(0),
  defaultAvatar1: avatar(1),
  defaultAvatar2: avatar(2),
  defaultAvatar3: avatar(3),
  defaultAvatar4: avatar(4),
  defaultAvatar5: avatar(5),
  defaultAvatar6: avatar(6),
  defaultAvatar7: avatar(7),
  defaultAvatar8: avatar(8),
  defaultAvatar9: avatar(9),
  defaultAvatar10: avatar(10),

  tipsEnd: triangle('M0 0h24l-9.6 8.6a3.6 3.6 0 0 1-4.8 0z'),
  tipsStart: triangle('M0 10h24L14.4 1.4a3.6 3.6 0 0 0-4.8 0z'),

  cornerLeftTop: corner('M2 22V7a5 5 0 0 1 5-5h15'),
  cornerRightTop: corner('M2 2h15a5 5 0 0 1 5 5v15'),
  cornerRightBottom: corner('M22 2v15a5 5 0 0 1-5 5H2'),
  cornerLeftBottom: corner('M22 22H7a5 5 0 0 1-5-5V2'),
  scanLine: draw(
    240,
    4,
    '<defs><linearGradient id="g"><stop offset="0" stop-color="#25AFE6" stop-opacity="0"/><stop offset=".5" stop-color="#25AFE6"/><stop offset="1" stop-color="#25AFE6" stop-opacity="0"/></linearGradient></defs><rect width="240" height="4" rx="2" fill="url(#g)"/>',
  ),

  quizEntryZhCn: quizEntry,
  quizEntryZhTw: quizEntry,
  quizEntryEn: quizEntry,
  paymentSettingZH: paymentSetting,
  paymentSettingZHTW: paymentSetting,
  paymentSettingEN: paymentSetting,
  identityOnboard,

  eth2Guide1: guide(1),
  eth2Guide2: guide(2),
  eth2Guide3: guide(3),

  modalIexEntry: entry('swap', MAIN),
  modalOtcEntry: entry('card', '#F5A623'),
  versionOnboardArbitrum: feature('letterA', '#2D5B8E'),
  versionOnboardNetworkSwitch: feature('layers', MAIN),
  versionOnboardFee: feature('gas', '#F5A623'),
  versionOnboardFunctionbar: feature('grid', '#30B151'),

  poweredByDebank: poweredBy('DeBank', 105),
  poweredByQuandrel: poweredBy('Quandrel', 110),
  bankOfStaked: draw(130, 18, words('Bank of Staked', 65, 13, 13, '#63727d', 'middle')),
  transferDetailLine: draw(
    315,
    2,
    '<path d="M1 1h313" stroke="#D6DCE1" stroke-width="1" stroke-dasharray="4 4" stroke-linecap="round"/>',
  ),
  quandrelBottomArea: draw(
    375,
    60,
    `<path d="M0 60V34Q94 4 187 26T375 16V60Z" fill="${SOFT}"/><path d="M0 60V48Q110 22 220 42T375 34V60Z" fill="${MAIN}" fill-opacity=".14"/>`,
  ),
  walletConnectEntry: draw(
    56,
    56,
    circle(28, 28, 28, '#ffffff') +
      circle(28, 28, 24, '#3B82F6') +
      place('link', '#ffffff', { x: 16, y: 16, stroke: 1.9 }),
  ),
  connect: draw(
    60,
    12,
    [0.25, 0.5, 1, 0.5, 0.25].map((opacity, index) => circle(6 + index * 12, 6, 3, MAIN, opacity)).join(''),
  ),
};
