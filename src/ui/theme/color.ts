const theme = {
  ETHEREUM: '#0790C4',
  EOS: '#3a3457',
  BITCOIN: '#ff9e00',
  COSMOS: '#191B31',
  LITECOIN: '#345D9D',
  BITCOINCASH: '#29B550',
  TRON: '#DD2E3B',
  NERVOS: '#1C1C1C',
  KUSAMA: '#1E1E1E',
  POLKADOT: '#E2318F',
  FILECOIN: '#0090FF',
  TEZOS: '#2C7DF7',
  ZKSYNC: '#4F5395',
};

type Stops = readonly [string, string, ...string[]];

type GradientName =
  | keyof typeof theme
  | 'default'
  | 'txDetail'
  | 'ens'
  | 'normal'
  | 'block'
  | 'warning'
  | 'instantEx'
  | 'identityLanding'
  | 'identityHeader'
  | 'torviStatus';

const gradient: Record<GradientName, Stops> = {
  default: ['#0593c2', '#1285cf'],
  ETHEREUM: ['#0593c2', '#1285cf'],
  BITCOIN: ['#F7AD22', '#FF8E01'],
  LITECOIN: ['#345D9D', '#345D9D'],
  BITCOINCASH: ['#29B550', '#29B550'],
  EOS: ['#454545', '#2D2D2D'],
  COSMOS: ['#161931', '#161931'],
  TRON: ['#DD2E3B', '#DD2E3B'],
  NERVOS: ['#1C1C1C', '#1C1C1C'],
  KUSAMA: ['#1E1E1E', '#1E1E1E'],
  POLKADOT: ['#E2318F', '#E2318F'],
  FILECOIN: ['#0090FF', '#0090FF'],
  TEZOS: ['#2C7DF7', '#2C7DF7'],
  ZKSYNC: ['#4F5395', '#4F5395'],
  txDetail: ['#098DE6', '#fbfcfd'],
  ens: ['#01D099', '#11C797'],
  normal: ['#63727D', '#949EA6'],
  block: ['#D94224', '#FF5B3B'],
  warning: ['#D94224', '#FF5B3B'],
  instantEx: ['#078FDF', '#12ADE4', '#12ADE4'],
  identityLanding: ['#0693C2', '#1285CF'],
  identityHeader: ['#464E60', '#3B4354'],
  torviStatus: ['rgb(41, 82, 99)', 'rgb(31, 66, 81)'],
};

export const color = {
  main: '#098DE6',
  secondery1: '#25afe6',
  secondery2: '#01c6d0',
  secondery3: '#098DE6',
  t1: '#0b1c28',
  t2: '#191C1E',
  t3: '#191C1E',
  t4: '#63727d',
  t5: '#949ea6',
  t6: '#c2c8cc',
  t7: '#dadde0',
  t8: '#e6e8eb',
  t9: '#f2f4f5',
  t10: '#fbfcfd',
  t11: '#f9f8f9',
  t12: '#9598AB',
  t13: '#777A8C',
  b1: '#353c4c',
  b2: '#147e93',
  highlightColor: '#F4F5F6',
  border: '#d6dce1',
  line: '#EAECF6',
  /** Behind the white panels of a page. */
  ground: '#F7F8F9',
  label: '#43454F',
  placeholder: '#bdc6cf',
  alarm: '#FD5939',
  info: '#479FF4',
  red: '#e54c2e',
  green: '#00C58E',
  yellow: '#ffae01',
  /** Dark enough for white words. */
  coldWallet: '#9c6500',
  blueText: '#098DE6',
  coralPink: '#fe5962',
  coolGreen: '#30b151',
  receive: '#0bbed5',
  send: '#008ded',
  coolGrey: 'rgb(148, 158, 166)',
  paleGrey: 'rgb(250, 251, 252)',
  darkGrey: 'rgb(25, 28, 30)',
  underlayColor: '#E5E7ED',
  blockUnderlayColor: 'rgba(25, 28, 30, 0.8)',
  promptColor: '#fed601',
  shallowBlue: 'rgba(9, 141, 230, 0.1)',
  stakingETH2: '#16819A',
  warningToken: '#FCBA00',
  riskToken: '#EC5D5D',
  highRiskToken: '#B02B11',
  white: '#ffffff',
  black: '#000000',
  theme,
  gradient,
};
