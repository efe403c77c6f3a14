declare module 'react-native-web/dist/exports/StyleSheet/compiler/createReactDOMStyle' {
  const createReactDOMStyle: (style: object) => object;
  export default createReactDOMStyle;
}
declare module 'react-native-web/dist/exports/StyleSheet/preprocess' {
  export const createTransformValue: (transform: object[]) => string;
  export const createTextShadowValue: (style: object) => string | undefined;
}
