import { Fragment, isValidElement, type ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { color, StyleSheet } from '@/ui/style';
import { ListItem } from './ListItem';
import { SettingItem, SettingItemBorder } from './SettingItem';

const isThere = (child: ReactNode) => child !== undefined && child !== null && child !== false;

/** The rows that are there, with a line after each setting row but the last of its list. */
function arrange(children: ReactNode): ReactNode[] {
  const list: ReactNode[] = Array.isArray(children) ? children : [children];
  const last = list.findLastIndex(isThere);
  return list.flatMap((child, position) => {
    if (!isThere(child)) return [];
    if (Array.isArray(child)) {
      const rows = arrange(child);
      // biome-ignore lint/suspicious/noArrayIndexKey: rows without keys are told apart by their place
      return rows.length > 0 ? [<Fragment key={`list-${position}`}>{rows}</Fragment>] : [];
    }
    const row = isValidElement<{ testID?: string }>(child) ? child : undefined;
    const key = row?.key ?? row?.props.testID ?? position;
    return [
      <Fragment key={row?.key ?? `row-${position}`}>
        {child}
        {row?.type === SettingItem && position !== last ? <SettingItemBorder key={`${key}-border`} /> : null}
      </Fragment>,
    ];
  });
}

interface Props {
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** A white group of rows. */
export function List({ style, children }: Props) {
  const rows = arrange(children);
  return rows.length > 0 ? <View style={[styles.group, style]}>{rows}</View> : null;
}

List.Item = ListItem;

const styles = StyleSheet.create({ group: { marginTop: 20, backgroundColor: color.white } });
