// What the kit's components style themselves with; it depends on no component.
export { icon } from './icon/icon';
export { StyleSheet } from './styleSheet';
export { color } from './theme/color';
export { font } from './theme/font';
export { layout } from './theme/layout';
export { size } from './theme/size';
