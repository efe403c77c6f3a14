/*
 * Builds the app's table of named icons as SVG sources and looks them up by name. Small builders
 * fix the measures of a family of icons, such as coins, switches and outcome signs, and hand their
 * markup to draw, which makes a source of it. The table is put together once, when the module
 * loads, with the theme's colours of that moment; a colour changed later does not reach it. Its
 * keys become the type IconName, and its entries are copied into icon, which findIcon reads for
 * names that the compiler cannot check.
 */
import { color } from '@/ui/theme/color';
import { box, circle, disc, draw, type IconSource, line, picture, place, soft, solid } from './draw';
import type { Glyph } from './glyphs';
import { pictures } from './pictures';

/**
 * These constants must stand above the table, whose entries use them while the module is still
 * loading: a const that is read before its own line has run throws. They also stay within reach of
 * the builders below that have a parameter named color, which hides the theme's object of that
 * name.
 */
const ink = color.t2;
const grey = color.t5;
const pale = color.t6;
const main = color.main;
const white = color.white;
const red = color.red;
const green = color.coolGreen;
const amber = '#F5A623';
/**
 * Colours the staking entries and progressRing.
 */
const teal = '#72C8DC';
const violet = '#7C6BD6';

/**
 * The ground of a switch that is off and of closeRound; in a pending switch that is off, it also
 * draws the clock hands.
 */
const DIM = '#B4BCC4';

/**
 * Both states cover the same square, so a box does not jump when it is ticked. The filled one
 * reaches from 2.5 to 21.5. The empty one is a line of 1.5 centred on its edge: 3.25 - 0.75 = 2.5
 * and 20.75 + 0.75 = 21.5. The radius decides between round and square, and a circle needs half
 * the side that is drawn: 9.5 for the filled 19, but 8.75 for the empty 17.5. Callers therefore
 * pass a slightly smaller radius for the empty state, as 4.5 and 4 do for the square boxes.
 */
const checkbox = (radius: number, checked: boolean, color = main) =>
  draw(
    24,
    24,
    checked
      ? box(2.5, 2.5, 19, 19, radius, color) + place('checkSmall', white, { stroke: 1.9 })
      : `<rect x="3.25" y="3.25" width="17.5" height="17.5" rx="${radius}" fill="none" stroke="${color}" stroke-width="1.5"/>`,
  );

/**
 * Chains and services are told apart by a white glyph and the colour of the disc alone, so two
 * coins with the same letter need different colours, as btcLogo and bchLogo take theirs from
 * separate theme entries.
 */
const coin = (letter: Glyph, color: string) => disc(letter, color, white, 1.9);

/**
 * The unchosen counterpart of coin: an outline instead of a full disc. The letter is centred in
 * the ring, since 4.2 + 15.6 / 2 = 12. Its scale is 15.6 / 24 = 0.65, and place divides the stroke
 * by that, so the letter's line comes out 1.5 wide like the ring's own.
 */
const menuCoin = (letter: Glyph) =>
  draw(24, 24, place('circle', grey) + place(letter, grey, { x: 4.2, y: 4.2, size: 15.6, stroke: 1.5 }));

/**
 * Has the measures of soft, with the glyph centred at 9 + 22 / 2 = 20, but takes an opaque ground
 * of its own colour. Whatever lies behind the icon therefore does not show through the disc.
 */
const blankToken = (ground: string, mark: string) =>
  draw(40, 40, circle(20, 20, 20, ground) + place('coins', mark, { x: 9, y: 9, size: 22, stroke: 1.6 }));

/**
 * The glyph keeps its default size of 24, so an offset of 10 centres it: 10 + 12 = 22, half of 44.
 * The radius rounds only the ground.
 */
const blankApp = (radius: number) =>
  draw(44, 44, box(0, 0, 44, 44, radius, '#EEF2F6') + place('app', '#9AA7B3', { x: 10, y: 10 }));

/** A switch; one that waits for the chain is pale and has a clock in its knob. */
const toggle = (isOn: boolean, isPending: boolean) => {
  // Also colours the clock hands of a pending switch, which stay at full strength while the track
  // behind the knob fades to 0.4.
  const tint = isOn ? main : DIM;
  // The middle of the knob, whose radius is 11. At 31 it ends at 42 and at 13 it begins at 2, so
  // it keeps a gap of 2 from either end of the track of 44. The height of 26 leaves the same gap
  // above and below.
  const knob = isOn ? 31 : 13;
  // Later markup is painted over earlier markup, so the order must stay track, knob, clock. The
  // clock is placed by its corner: knob - 9 with a size of 18 puts its middle on the knob's, and 4
  // + 9 = 13 does so vertically. For a switch that is on, it begins at 22 and ends at 40.
  return draw(
    44,
    26,
    box(0, 0, 44, 26, 13, tint, isPending ? 0.4 : 1) +
      circle(knob, 13, 11, white) +
      (isPending ? place('clockHands', tint, { x: knob - 9, y: 4, size: 18, stroke: 1.6 }) : ''),
  );
};

/**
 * A large sign for an outcome: a solid disc of radius 20 inside a faint one of the same colour
 * that fills the picture, with a white glyph on top. The glyph has the default size of 24, so 16 +
 * 12 = 28 centres it. The faint ring is 8 wide, and as it is translucent, its look depends on what
 * lies behind.
 */
const status = (glyph: Glyph, color: string) =>
  draw(
    56,
    56,
    circle(28, 28, 28, color, 0.14) +
      circle(28, 28, 20, color) +
      place(glyph, white, { x: 16, y: 16, stroke: 2.4 }),
  );

/**
 * Has no type annotation on purpose of IconName: declared as a record of strings, it would lose
 * its exact keys, and a misspelt icon name would compile. The spread comes first, so an entry
 * written below wins over a packaged picture of the same name. Many names draw the same picture,
 * yet each call makes a separate source, so changing one entry leaves its lookalikes as they are.
 * The entries call spinner and solidShield, which stand further down; this works because function
 * declarations are hoisted, and arrow functions in a const there would fail on load.
 */
const table = {
  ...pictures,

  // Arrows
  back: line('chevronLeft', ink, 1.75),
  backWhite: line('chevronLeft', white, 1.75),
  forward: line('chevronRight', pale),
  shevron: line('chevronRight', grey),
  shevronSmall5: line('chevronRight', pale),
  shevronUp: line('chevronUp', grey),
  shevronDown: line('chevronDown', grey),
  arrowRightGray: line('chevronRight', pale),
  rightArrow: line('chevronRight', grey),
  viewMoreArrow: line('chevronRight', main),
  arrowDown: line('chevronDown', ink),
  arrowTopGray: line('chevronUp', grey),
  arrowDownGray: line('chevronDown', grey),
  arrowCollapse: line('chevronUp', grey),
  down: line('chevronDown', ink),
  dappShadowArrow: line('chevronRight', grey),
  quandrelBottomArrow: line('chevronRight', main),
  redRightArrowButton: disc('chevronRight', red),
  jumpCircle: disc('arrowUpRight', main),
  approveArrowRight: line('arrowRight', pale),
  quickChangeTo: line('arrowRight', grey),
  exchangeRight: line('arrowRight', grey),
  arrowRightWhite: line('arrowRight', white),
  scrollLoadMoreUpArrow: line('arrowUp', grey),
  sortUp: line('arrowUp', main),
  sortDown: line('arrowDown', main),
  sortNeutral: line('sort', pale),
  trending: line('trending', main),

  // Closing and choosing
  close: line('close', ink),
  closeDisable: line('close', pale),
  closeGray: line('close', grey),
  closeRed: disc('closeSmall', red),
  closeRound: disc('closeSmall', DIM),
  closePopupBlue: line('close', main),
  modalClose: line('close', ink),
  listClose: line('close', white),
  searchClose: disc('closeSmall', pale),
  clearText: disc('closeSmall', pale),
  walletConnectDown: line('chevronDown', ink, 1.75),
  checkBlue: line('check', main, 1.9),
  selectBlue: line('check', main, 1.9),
  correct: line('check', green, 1.9),
  checkedBlue: disc('checkSmall', main, white, 1.9),
  checkedBlueGhost: draw(
    24,
    24,
    place('circle', main) + place('checkSmall', main, { x: 2.4, y: 2.4, size: 19.2 }),
  ),
  checkGray: line('check', grey, 1.9),
  checkGreen: line('check', green, 1.9),
  checkboxCheckedGreen: disc('checkSmall', green, white, 1.9),
  uncheck: line('circle', pale),
  uncheckLighter: line('circle', color.border),
  circleWhite: draw(24, 24, circle(12, 12, 8.5, white) + place('circle', color.border)),
  checkboxChecked: checkbox(9.5, true),
  checkboxUnchecked: checkbox(8.75, false, pale),
  checkboxDisable: checkbox(9.5, true, pale),
  checkboxSquareChecked: checkbox(4.5, true),
  checkboxSquareUnchecked: checkbox(4, false, pale),
  badgeSelected: disc('checkSmall', green, white, 2),

  // Tools
  search: line('search', grey),
  searchBlack: line('search', ink),
  searchDApp: line('search', grey),
  keywordSearch: line('search', grey),
  helpCenterSearchIcon: line('search', grey),
  showAssets: line('eye', grey),
  hideAssets: line('eyeClosed', grey),
  scan: line('scan', ink),
  scanWhite: line('scan', white),
  watchScan: picture('scan', main),
  qRcode: line('code', main),
  light: line('flash', white),
  lightClose: line('flashOff', white),
  duplicate: line('copy', grey),
  duplicateSmall: line('copy', grey),
  copyGray: line('copy', grey),
  copyWhite: line('copy', white),
  dappShare: line('share', ink),
  dappCopy: line('copy', ink),
  refresh: line('refresh', ink),
  switchAddress: line('swap', ink),
  dappStar: line('star', ink),
  dappStarred: line('star', amber),
  webviewMenu: line('dots', ink),
  share: line('share', ink),
  shareWhite: line('share', white),
  editable: line('edit', main),
  deleteSearchHistory: line('trash', grey),
  deleteImage: disc('closeSmall', color.t4),
  addImage: draw(
    72,
    72,
    '<rect x=".75" y=".75" width="70.5" height="70.5" rx="8" fill="#FAFBFC" stroke="#D6DCE1" stroke-width="1.5" stroke-dasharray="4 4"/>' +
      place('plus', grey, { x: 24, y: 24 }),
  ),
  settingBlack: line('nut', ink),
  configBtn: line('sliders', ink),
  recordFilter: line('filter', ink),
  sort: line('sort', grey),
  dragBars: line('bars', pale),
  detail: line('dots', white, 2.5),
  detailDark: line('dots', ink, 2.5),
  moreActionBlack: line('dots', ink, 2.5),
  moreVertical: line('dotsVertical', ink, 2.5),
  plusBlue: line('plus', main),
  addBlack: line('plus', ink),
  addNode: draw(24, 24, place('circle', main) + place('plusSmall', main, { x: 2.4, y: 2.4, size: 19.2 })),
  tokenAdd: draw(24, 24, place('circle', main) + place('plusSmall', main, { x: 2.4, y: 2.4, size: 19.2 })),
  tokenAdded: disc('checkSmall', main, white, 1.9),
  remove: disc('minusSmall', red),
  circlePlus: disc('plusSmall', ink),
  circleMinus: disc('minusSmall', ink),
  circlePlusGray: disc('plusSmall', pale),
  circleMinusGray: disc('minusSmall', pale),
  addressBook: line('addressBook', main),
  quandrelAddressBook: line('addressBook', main),
  walletSelector: line('wallet', main),
  mnemonic: line('list', main),
  keystore: line('contract', main),
  watch: line('eye', main),
  globe: line('globe', grey),
  external: line('external', main),
  connectLink: line('link', main),

  // Loading
  loading: draw(24, 24, spinner(main)),
  loadingWhite: draw(24, 24, spinner(white)),
  rpcLoading: draw(24, 24, spinner(grey)),
  loadingRing: draw(56, 56, `<g transform="scale(2.3333)">${spinner(main)}</g>`),
  loadingMark: line('letterV', main, 2),
  progressRing: draw(48, 48, `<g transform="scale(2)">${spinner(teal)}</g>`),
  progressRingPlain: draw(48, 48, place('circle', '#DCEFF4', { size: 48, stroke: 3 })),

  // Notices
  infoBlack: line('info', ink),
  infoGray: line('info', grey),
  infoBlue2: line('info', main),
  inputAlert: line('info', grey),
  tips: line('info', main),
  questionMark: line('help', grey),
  helpBlack: line('help', ink),
  helpWhite: line('help', white),
  helpBlackMin: line('help', ink),
  helpGray: line('help', grey),
  helpGrayMin: line('help', grey),
  helpSolidBlack: disc('question', ink),
  warningTriangle: line('triangle', amber),
  backupWarnning: line('triangle', amber),
  warning: line('alert', amber),
  warningGray: line('alert', grey),
  warningBlue: line('alert', main),
  redWarn: line('alert', red),
  failMsg: line('alert', red),
  bigWarning: disc('exclaim', red, white, 2),
  warn: picture('triangle', red, 80),
  warningTip: picture('triangle', amber, 80),
  defaultToken: disc('question', grey),
  verifyToken: disc('checkSmall', green),
  warningToken: disc('exclaim', color.warningToken, white, 2),
  riskToken: disc('exclaim', color.alarm, white, 2),
  highRiskToken: disc('exclaim', '#B02B11', white, 2),
  greenShied: solidShield(green),
  securityNormal: picture('shieldCheck', green, 96),
  securityWarning: picture('shieldAlert', amber, 96),
  securityBlock: picture('shieldAlert', red, 96),
  securityUnknown: picture('shieldHelp', main, 96),
  contractRiskBigger: picture('shieldAlert', amber, 96),
  riskWarningModalIcon: picture('triangle', amber, 60),
  siteBlocked: picture('ban', red, 60),
  horn: line('horn', amber),
  bell: line('bell', ink),
  countdown: line('clock', amber),
  cpuRent: soft('flash', main),

  // Locks
  password: line('password', main),
  passwordHint: line('key', main),
  passwordKey: line('key', main),
  fingerPrint: line('fingerprint', main),
  fingerPrintBlue: line('fingerprint', main),
  fingerPrintGray: line('fingerprint', grey),
  fingerPrintRound: soft('fingerprint', main),
  faceid: line('face', main),
  faceIDRound: soft('face', main),
  lock: line('lock', ink),

  // Feelings and help
  smile: line('smile', grey),
  smileActivated: line('smile', main),
  frown: line('frown', grey),
  frownActivated: line('frown', main),
  feedback: disc('chat', main),
  headphone: line('headphone', ink),
  questions: line('chat', main),
  starred: line('star', amber),
  dappYellowStar: solid('star', '#FFC531'),
  starLight: solid('star', '#FFC531'),
  addToCustomMarket: line('star', grey),
  addToCustomMarketAdded: solid('star', '#FFC531'),

  // Tabs and functions
  tabAssetThin: line('wallet', ink),
  tabMarket: line('chart', ink),
  tabDiscover: line('compass', ink),
  tabMe: line('user', ink),
  functionSend: line('plane', main),
  functionExchange: line('swap', main),
  functionOtc: line('card', main),
  functionBarPlaceholder: line('grid', color.border),
  offlineSign: line('code', grey),
  send: line('plane', main),
  receive: line('download', main),
  transfer: line('swap', main),
  transferNft: line('plane', main),
  withdraw: line('upload', main),
  deposit: line('download', main),
  ethDeposit: coin('threeBars', color.theme.ETHEREUM),
  order: line('contract', main),
  validator: line('node', main),
  creditCard: line('card', main),

  // Transactions: one sign a kind of movement, one colour an outcome
  txSend: soft('arrowUpRight', main),
  txReceive: soft('arrowDownLeft', green),
  txContract: soft('contract', violet),
  contractFee: soft('contract', violet),
  txApprove: soft('shieldCheck', main),
  txDeposit: soft('download', green),
  txWithdraw: soft('upload', main),
  txAddLiquidity: soft('dropPlus', '#0BBED5'),
  txRemoveLiquidity: soft('dropMinus', '#0BBED5'),
  txTrade: soft('swap', main),
  txClaim: soft('gift', amber),
  txStake: soft('stack', green),
  txUnStake: soft('unstack', main),
  txMint: soft('spark', violet),
  txFee: soft('gas', grey),
  txFeeFail: soft('gas', red),
  txFail: soft('closeSmall', red),
  txPending: soft('clock', amber),
  txUnsubmit: soft('alert', grey),
  txUnsubmitNew: status('exclaim', color.t5),
  txPendingNew: status('clockHands', color.info),
  txFailedNew: status('closeSmall', color.riskToken),
  txCanceled: status('minusSmall', color.t12),
  txSuccessNew: status('checkSmall', '#53C884'),
  txDone: status('checkSmall', '#72DCA2'),
  txPendingBig: picture('clock', main),
  succeed: status('checkSmall', '#6BC7A1'),
  failed: status('closeSmall', color.riskToken),
  complete: picture('checkSmall', green, 96),
  speed: picture('speed', main, 80),
  cancel: picture('ban', red, 80),
  recordExchange: disc('checkSmall', '#6BC7A1', white, 1.9),
  recordFailed: disc('closeSmall', red, white, 1.9),
  recordLoading: disc('clockHands', color.info, white, 1.9),
  recordUnBoardCase: disc('arrowUp', color.info, white, 1.9),
  recordInvalid: disc('exclaim', red, white, 1.9),
  changeWaiting: disc('clockHands', color.info, white, 1.9),
  recordTimeout: disc('clockHands', color.t12, white, 1.9),
  recordInCancel: disc('minusSmall', color.t12, white, 1.9),

  // Exchange
  changeTokenRound: disc('swapVertical', main),
  tokenExchange: line('swap', grey),
  exchangeEllipse: line('swap', grey),
  quandrelPayWithTokens: soft('coins', main),
  quandrelAddPayee: soft('user', main),
  quandrelSlippage: soft('sliders', main),
  switchOpen: toggle(true, false),
  switchOpenPending: toggle(true, true),
  switchClose: toggle(false, false),
  switchClosePending: toggle(false, true),
  quandrelWallet: line('wallet', grey),
  quandrelBottomEntry: coin('letterQ', main),
  quandrelMark: coin('letterQ', '#2A5BD7'),
  coinmarketcap: coin('letterM', '#3861FB'),
  coingecko: coin('letterG', '#7AB83F'),

  // Coins and networks
  ethLogo: coin('threeBars', color.theme.ETHEREUM),
  btcLogo: coin('letterB', color.theme.BITCOIN),
  ltcLogo: coin('letterL', color.theme.LITECOIN),
  bchLogo: coin('letterB', color.theme.BITCOINCASH),
  tronLogo: coin('letterT', color.theme.TRON),
  eosLogo: coin('letterE', color.theme.EOS),
  cosmosLogo: coin('letterA', color.theme.COSMOS),
  ckbLogo: coin('letterC', color.theme.NERVOS),
  kusamaLogo: coin('letterK', color.theme.KUSAMA),
  polkadotLogo: coin('letterD', color.theme.POLKADOT),
  filecoinLogo: coin('letterF', color.theme.FILECOIN),
  tezosLogo: coin('letterZ', color.theme.TEZOS),
  arbitrumNetworkLogo: coin('letterA', '#2D5B8E'),
  optimismNetworkLogo: coin('letterO', '#F0372B'),
  zksyncNetworkLogo: coin('letterZ', color.theme.ZKSYNC),
  zksyncNetworkGrayLogo: coin('letterZ', pale),
  zksyncLogo: coin('letterZ', color.theme.ZKSYNC),
  customNodeLogo: disc('globe', '#9AA7B3'),
  walletConnectLogo: draw(
    64,
    64,
    box(0, 0, 64, 64, 16, '#3B82F6') + place('link', white, { x: 14, y: 14, size: 36, stroke: 3.2 }),
  ),
  defaultTokenIcon: blankToken('#E8EDF2', '#9AA7B3'),
  tokenPlaceholder: blankToken('#E8EDF2', '#9AA7B3'),
  defaultTokenLogo: blankToken('#E8EDF2', '#9AA7B3'),
  ethDefaultTokenLogo: blankToken('#DDEFF7', '#4BA6CC'),
  contactPlaceholder: draw(
    40,
    40,
    circle(20, 20, 20, '#EEF2F6') + place('globe', '#9AA7B3', { x: 9, y: 9, size: 22 }),
  ),

  // The menu of wallet kinds: grey while another is chosen
  walletIdentity: line('idCard', grey),
  walletIdentityNormal: disc('idCard', main),
  walletTorviNormal: disc('device', '#295263'),
  walletEthereum: menuCoin('threeBars'),
  walletEthereumNormal: coin('threeBars', color.theme.ETHEREUM),
  walletBitcoin: menuCoin('letterB'),
  walletBitcoinNormal: coin('letterB', color.theme.BITCOIN),
  walletCosmos: menuCoin('letterA'),
  walletCosmosNormal: coin('letterA', color.theme.COSMOS),
  walletEOS: menuCoin('letterE'),
  walletEOSNormal: coin('letterE', color.theme.EOS),
  walletTron: menuCoin('letterT'),
  walletTronNormal: coin('letterT', color.theme.TRON),
  walletNervos: menuCoin('letterC'),
  walletNervosNormal: coin('letterC', color.theme.NERVOS),
  walletBch: menuCoin('letterB'),
  walletBchNormal: coin('letterB', color.theme.BITCOINCASH),
  walletLtc: menuCoin('letterL'),
  walletLtcNormal: coin('letterL', color.theme.LITECOIN),
  walletKusama: menuCoin('letterK'),
  walletKusamaNormal: coin('letterK', color.theme.KUSAMA),
  walletPolkadot: menuCoin('letterD'),
  walletPolkadotNormal: coin('letterD', color.theme.POLKADOT),
  walletFilecoin: menuCoin('letterF'),
  walletFilecoinNormal: coin('letterF', color.theme.FILECOIN),
  walletTezos: menuCoin('letterZ'),
  walletTezosNormal: coin('letterZ', color.theme.TEZOS),

  // DApps and NFTs
  dappIcon: blankApp(10),
  dappUsage: line('help', main),
  dappSubmit: line('upload', main),
  defaultDappIcon: blankApp(10),
  defaultDappiOSIcon: blankApp(10),
  addNetwork: soft('layers', main),
  switchNetwork: soft('swap', main),
  nftPlaceholder: draw(
    300,
    300,
    box(0, 0, 300, 300, 12, color.t9) + place('image', pale, { x: 114, y: 114, size: 72, stroke: 3 }),
  ),
  nftPlaceholderSmall: draw(60, 60, box(0, 0, 60, 60, 8, color.t9) + place('image', pale, { x: 18, y: 18 })),
  nftTradeModalUnavailable: picture('image', grey, 49),

  // Hardware wallet
  torviHome: picture('device', main, 96),
  torviUpdate: picture('download', main, 60),
  torviSearch: picture('device', main),
  torviRing: draw(200, 200, `<g transform="scale(8.3333)">${spinner(main, 0.6)}</g>`),
  torviApplets: picture('app', main),
  torviImport: picture('wallet', main),
  bluetooth: line('bluetooth', main),
  location: line('pin', main),
  torvi: line('device', main),

  // Empty pages
  placeholderDefault: picture('inbox', grey),
  placeholderNoData: picture('inbox', grey),
  placeholderNoResult: picture('search', grey),
  placeholderNoConnection: picture('noSignal', grey),
  placeholderInvalidPlatform: picture('device', grey),
  placeholderSafety: picture('shieldCheck', main),
  noDapps: picture('app', grey, 72),
  addPair: picture('plus', main),

  // Guides
  backup: picture('contract', main),
  backupMnemonic: picture('list', main),
  screenShotBan: picture('screenshot', red, 80),
  anonymous: picture('eyeClosed', grey),
  identityNotBackuped: picture('shieldAlert', amber, 80),
  quitIdentity: picture('logout', red, 80),
  watchWallet: picture('eye', amber, 80),
  swapApprove: picture('shieldCheck', main, 80),
  swapOnly: picture('swap', main, 80),
  coneitti: picture('party', amber),
  rateApp: picture('star', amber, 96),

  // Staking
  stageETH2Logo: line('threeBars', teal, 2),
  node: line('node', teal),
  stageSend: line('plane', teal),
  stageSuccess: line('check', teal, 2),
  stakingLogo: coin('threeBars', teal),
  learnMore: line('book', teal),
  guideEarn: picture('coins', teal),
  guideRun: picture('node', teal),
  guideWithdraw: picture('key', teal),
};

/**
 * Returns markup, not a source, so callers wrap it in draw. It is laid out on a grid of 24, and a
 * larger picture scales it in a group. Unlike place, it does not correct the stroke for that
 * scale, so width is in grid units: loadingRing draws 2 * 2.3333, about 4.7 points, and torviRing
 * asks for 0.6 to get 0.6 * 8.3333, about 5.
 */
function spinner(color: string, width = 2): string {
  // Despite its name, from holds the whole path data and not just a starting point.
  const arc = (from: string, opacity: number) =>
    `<path d="${from}" fill="none" stroke="${color}" stroke-opacity="${opacity}" stroke-width="${width}" stroke-linecap="round"/>`;
  // A faint full ring lies below an opaque quarter. The ring needs two half arcs, from the top at
  // 3.5 down to 20.5 and back, because SVG draws nothing for an arc that ends where it starts. The
  // quarter begins at the same top point and runs clockwise to 20.5, 12. Both have the middle 12,
  // 12, so the picture can turn about its centre without wobbling.
  return arc('M12 3.5a8.5 8.5 0 1 1 0 17 8.5 8.5 0 0 1 0-17', 0.22) + arc('M12 3.5a8.5 8.5 0 0 1 8.5 8.5', 1);
}

/**
 * Needed beside solid because that takes a single glyph and leaves no room for a mark on top. The
 * shield is filled with the colour of its line, and the white check must follow it in the markup
 * or it would be covered.
 */
function solidShield(color: string): IconSource {
  // The check is centred across, 2.4 + 9.6 = 12, but sits a little above the middle, at 2 + 9.6 =
  // 11.6.
  return draw(
    24,
    24,
    place('shield', color, { fill: color }) + place('checkSmall', white, { x: 2.4, y: 2, size: 19.2 }),
  );
}

/**
 * Follows the table by itself, packaged pictures included: a new entry is a valid name at once,
 * and removing one makes its typed uses fail to compile. It is taken from table and not from icon,
 * since the type of icon is itself written with IconName and would refer to itself.
 */
export type IconName = keyof typeof table;

/**
 * The app's own pictures: SVG in data addresses, so that an entry serves wherever an image source is
 * wanted, in the app and in the browser. `Image` draws them and tints them with `tintColor`.
 * The table inherits nothing: names come from servers too.
 */
export const icon: Readonly<Record<IconName, IconSource>> = Object.assign(Object.create(null), table);

/** The icon of a name that is only known at run time. */
export const findIcon = (name: string): IconSource | undefined => (icon as Record<string, IconSource>)[name];
