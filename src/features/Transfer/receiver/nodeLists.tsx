import { cloneElement, isValidElement, type ReactNode } from 'react';
import { Text } from 'react-native';
import { ZWSP_GLOBAL_REGEX } from './domains';

/** A separator that is drawn several times takes its key from the node it stands before. */
const placeBefore = (node: ReactNode, separator: ReactNode) =>
  isValidElement(separator) && isValidElement(node) && node.key !== null
    ? cloneElement(separator, { key: `before ${node.key}` })
    : separator;

/** A new list with the separator between every two neighbours. */
export const insertNodeBetweenNodes = (nodes: readonly ReactNode[], separator: ReactNode): ReactNode[] =>
  nodes.flatMap((node, index) => (index === 0 ? [node] : [placeBefore(node, separator), node]));

/** The text with the mark in place of every character that can't be seen. */
export function formatZWSP(text: string, mark: ReactNode): ReactNode[] {
  let end = 0;
  const pieces = text.split(ZWSP_GLOBAL_REGEX).map((piece) => {
    end += piece.length + 1;
    return <Text key={end}>{piece}</Text>;
  });
  return insertNodeBetweenNodes(pieces, mark);
}
