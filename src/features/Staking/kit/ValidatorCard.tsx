/*
 * Draws a validator as a card: its key and status on top, then its earnings, balance, end of
 * service and online rate. The whole card is one pressable that runs onPress, and the key inside
 * it is another that copies the key. Figures pass through small formatters that put a dash where
 * nothing can be shown. The status is turned into a text and a colour once, and the colour serves
 * both the label and the APY.
 */
import { Pressable, Text, View } from 'react-native';
import { chainTypes } from '@/base/chainTypes';
import { dateLib } from '@/base/date';
import { AddressText } from '@/features/Assets/home/header/AddressText';
import { copyText } from '@/features/Common/copyText';
import { t } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';
import { getValidatorStatusLabel, ValidatorStatus } from '../stakingTypes';
import { Card, CardItem, TextCardItem } from './cards';

interface StatusLabelProps {
  /**
   * The colour must be written as # and six hex digits, because the ring's filling appends 22 to
   * it as the alpha: 0x22 is 34 of 255, so about 13% opaque.
   */
  styleConfig: ReturnType<typeof getValidatorStatusLabel>;
}

/** A small ring in a colour, with a text in it. */
export const StatusLabel = ({ styleConfig: { text, color: tint } }: StatusLabelProps) => (
  <View style={styles.status}>
    <View style={[styles.mark, { borderColor: tint, backgroundColor: `${tint}22` }]} />
    <Text style={[styles.statusText, { color: tint }]}>{text}</Text>
  </View>
);

interface Props {
  /** Its public key. */
  hash: string;
  /**
   * Goes to getValidatorStatusLabel as it comes; that function settles both the wording and the
   * colour.
   */
  status: string;
  apy?: number | string;
  /**
   * Shown as given with ETH behind it, without rounding or a dash for an empty value.
   */
  remainSum: number | string;
  period: string;
  onlineRate?: number | string;
  /**
   * Adds a second label above the one for status and doesn't replace it, so a validator can show
   * both.
   */
  slashed?: boolean;
  onPress?: () => void;
}

/**
 * Zero is a real rate and must be let through by name, since it is falsy: 0 gives "0%" and 4.5
 * gives "4.5%", while undefined, null and an empty string give "-".
 */
const toPercent = (value?: number | string | null) => (value || value === 0 ? `${value}%` : '-');

/**
 * The check comes before the formatting because an unreadable date would otherwise be printed as
 * an error text.
 */
function formatPeriod(period: string): string {
  const date = dateLib(period);
  return date.isValid() ? date.format('YYYY-MM-DD HH:mm:ss') : '-';
}

export function ValidatorCard({
  hash,
  status,
  apy,
  remainSum,
  period,
  onlineRate,
  slashed = false,
  onPress,
}: Props) {
  const label = getValidatorStatusLabel(status);
  // The inner pressable takes the touch on the key, so copying doesn't also run the card's
  // onPress.
  return (
    <Pressable accessibilityRole="link" testID="validator" onPress={onPress}>
      <Card>
        <CardItem
          left={
            <>
              <Text style={styles.name}>{t('validator')}</Text>
              <Pressable
                accessibilityRole="button"
                hitSlop={8}
                onPress={() => void copyText(hash, t('copy_success'))}
              >
                <AddressText
                  isMinor
                  address={hash}
                  chainType={chainTypes.ETHEREUM}
                  icon={<Image source={icon.duplicateSmall} style={styles.copy} />}
                />
              </Pressable>
            </>
          }
          right={
            <View style={styles.labels}>
              {slashed && <StatusLabel styleConfig={getValidatorStatusLabel(ValidatorStatus.SLASH)} />}
              <StatusLabel styleConfig={label} />
            </View>
          }
        />
        <View style={styles.rows}>
          <TextCardItem text="APY" value={toPercent(apy)} style={{ color: label.color }} />
          <TextCardItem text={t('balance')} value={`${remainSum} ETH`} style={styles.value} />
        </View>
        <View style={styles.rows}>
          <TextCardItem text={t('service_expire_time')} value={formatPeriod(period)} style={styles.value} />
          <TextCardItem text={t('online_rate')} value={toPercent(onlineRate)} style={styles.value} />
        </View>
      </Card>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  status: { flexDirection: 'row', alignItems: 'center' },
  mark: { width: 10, height: 10, marginRight: 5, borderWidth: 1, borderRadius: 5 },
  statusText: { fontSize: 13, lineHeight: 18 },
  name: { marginBottom: 2, color: color.t2, fontSize: 15, lineHeight: 21, fontWeight: '500' },
  copy: { width: 14, height: 14, marginLeft: 4 },
  labels: { alignItems: 'flex-end', gap: 4 },
  rows: { gap: 10 },
  value: { color: color.t13 },
});
