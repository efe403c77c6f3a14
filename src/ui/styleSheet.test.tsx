import { Platform } from 'react-native';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { StyleSheet } from './styleSheet';

vi.mock('./startWindow', () => ({ startWindow: { width: 414, height: 896 } }));

const os = Platform.OS;
const runOn = (name: string) => {
  (Platform as { OS: string }).OS = name;
};
afterEach(() => runOn(os));

describe('StyleSheet', () => {
  it('scales layout values beyond one point and leaves all else', () => {
    const { box } = StyleSheet.create({
      box: {
        padding: 15,
        fontSize: 13,
        margin: -2,
        borderWidth: 1,
        width: '100%',
        flex: 3,
        opacity: 2,
        shadowOffset: { width: 5, height: 5 },
      },
    });
    expect(box).toEqual({
      padding: expect.closeTo(16.56),
      fontSize: expect.closeTo(14.352),
      margin: expect.closeTo(-2.208),
      borderWidth: 1,
      width: '100%',
      flex: 3,
      opacity: 2,
      shadowOffset: { width: 5, height: 5 },
    });
  });

  it('names the font on Android where a weight is set', () => {
    const styles = { bold: { fontWeight: '500' }, own: { fontWeight: '500', fontFamily: 'Mono' } } as const;
    expect(StyleSheet.create(styles).bold).not.toHaveProperty('fontFamily');
    runOn('android');
    expect(StyleSheet.create(styles)).toMatchObject({
      bold: { fontFamily: 'Roboto' },
      own: { fontFamily: 'Mono' },
    });
  });

  it('lets styles extend each other over any number of steps, scaled once', () => {
    const styles = StyleSheet.dynamicCreate(({ extendsStyle }) => ({
      address: { ...extendsStyle('secondary'), flex: 6 },
      secondary: { ...extendsStyle('text'), color: 'grey' },
      text: { fontSize: 10, color: 'black' },
    }));
    expect(styles.address).toEqual({ fontSize: expect.closeTo(11.04), color: 'grey', flex: 6 });
    expect(() => StyleSheet.dynamicCreate(({ extendsStyle }) => ({ a: { ...extendsStyle('b') } }))).toThrow(
      '"b"',
    );
  });
});
