/*
 * Shows a plan of the provider as a card: its name with a radio mark, the price for each
 * validator, and how long it lasts. Whether it is selected, and how to choose it, come from
 * outside, so it can be drawn by a radio button's renderComponent. The price appears in ether with
 * its dollar text below, and a press on that text opens a popover with the rate and its source.
 */
import { Pressable, type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { t } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import { findIcon } from '@/ui/icon/icon';
import { color, icon, StyleSheet } from '@/ui/style';
import { Card, CardItem, TextCardItem } from '../kit/cards';
import type { RadioState } from '../kit/RadioGroup';
import { WithPopover } from '../kit/WithPopover';
import type { PurchasePlan as Plan } from '../stakingTypes';

interface SourceProps {
  /** In dollars. */
  ethPrice: number;
  sourceName: string;
}

/**
 * Written in lower case, as they are compared with the lowered name and also handed to findIcon.
 */
const LOGOS = ['coinmarketcap', 'coingecko'];

/** At which price of ether the dollars were counted, and who names it. */
export function PriceSource({ ethPrice, sourceName }: SourceProps) {
  // "CoinGecko" becomes "coingecko" and gets its logo. A source that isn't listed shows its name
  // without one, and findIcon isn't asked for it. The text below keeps the spelling that came in.
  const name = sourceName.toLowerCase();
  return (
    <View>
      <Text style={styles.rate}>{`1ETH=$${ethPrice}`}</Text>
      <View style={styles.source}>
        {LOGOS.includes(name) && <Image source={findIcon(name)} style={styles.logo} />}
        <Text style={styles.sourceText}>{`${sourceName} ${t('daily_closing_price')}`}</Text>
      </View>
    </View>
  );
}

/**
 * Taken from the plan's own type, so a change of these fields there shows up here when compiling.
 */
type PriceProps = Pick<Plan, 'priceDesc' | 'ethPrice' | 'source'>;

/**
 * Icon and text both lie inside the popover's pressable, so a press on either opens it.
 */
const DollarPrice = ({ priceDesc, ethPrice, source }: PriceProps) => (
  <WithPopover content={<PriceSource ethPrice={ethPrice} sourceName={source} />}>
    <Image source={icon.warningGray} style={styles.info} />
    <Text style={styles.desc}>{priceDesc}</Text>
  </WithPopover>
);

/**
 * A price of 0.5 reads "0.5 ETH/" followed by the translated unit; the number is not rounded.
 */
const toUnitPrice = (price: number) => `${price} ETH/${t('validator_unit')}`;

/** What the provider takes for each validator. */
export const ServiceCharge = ({ price, ...rest }: PriceProps & Pick<Plan, 'price'>) => (
  <View style={styles.charge}>
    <Text style={styles.price}>{toUnitPrice(price)}</Text>
    <DollarPrice {...rest} />
  </View>
);

/**
 * The radio state and the plan lie side by side in one flat set of props, so a caller can spread
 * both. They must not share a name, or the later spread would win. What isn't taken by name is
 * gathered as price and passed to ServiceCharge, which prints the ether and gives the rest to the
 * dollar text.
 */
type Props = RadioState & Plan & { style?: StyleProp<ViewStyle> };

/** A plan to choose, with its mark. */
export const PurchasePlan = ({ selected, focus, planName, expiryDate, style, ...price }: Props) => (
  <Card style={style}>
    <CardItem
      left={<Text style={styles.name}>{planName}</Text>}
      right={
        <Pressable
          accessibilityRole="radio"
          accessibilityLabel={planName}
          aria-checked={selected}
          hitSlop={16}
          onPress={focus}
        >
          <Image source={selected ? icon.checkedBlue : icon.uncheckLighter} style={styles.mark} />
        </Pressable>
      }
    />
    <CardItem
      left={<Text style={styles.label}>{t('unit_price')}</Text>}
      right={<ServiceCharge {...price} />}
    />
    <TextCardItem text={t('expiry_date')} value={`${expiryDate} ${t('days')}`} style={styles.price} />
  </Card>
);

/**
 * The price style is shared by the unit price and the expiry date, which keeps the two values
 * looking alike.
 */
const styles = StyleSheet.create({
  rate: { color: color.white, fontSize: 15, lineHeight: 21, fontWeight: '500' },
  source: { flexDirection: 'row', alignItems: 'center', marginTop: 6 },
  logo: { width: 18, height: 18, marginRight: 6 },
  sourceText: { flexShrink: 1, color: color.white, fontSize: 13, lineHeight: 19 },
  info: { width: 14, height: 14, marginRight: 4 },
  desc: { flexShrink: 1, color: color.t13, fontSize: 13, lineHeight: 19 },
  charge: { alignItems: 'flex-end' },
  price: { color: color.t2, fontSize: 15, lineHeight: 21, textAlign: 'right' },
  name: { color: color.t2, fontSize: 17, lineHeight: 24, fontWeight: '500' },
  mark: { width: 24, height: 24 },
  label: { color: color.label, fontSize: 15, lineHeight: 21 },
});
