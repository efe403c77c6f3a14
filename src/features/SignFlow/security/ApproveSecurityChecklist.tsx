import { useState } from 'react';
import { Text, View } from 'react-native';
import { t } from '@/i18n/translate';
import { FormCheckbox } from '@/ui/form/FormCheckbox';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';
import { BulletLine } from './BulletLine';

interface Props {
  /** The addresses that belong to a person, not to a contract. */
  plainAccounts: string[];
  /** Tells whether every shown box is ticked. */
  onChange: (isComplete: boolean) => void;
}

const prefix = 'approve_security_default_';
const icons = { normal: icon.circleWhite, checked: icon.checkboxCheckedGreen };

/** What the user has to think of before an unknown address may take tokens. */
export function ApproveSecurityChecklist({ plainAccounts, onChange }: Props) {
  const [ticked, setTicked] = useState<string[]>([]);
  const boxes: { name: 'scam_list' | 'address' | 'approve'; details: string[] }[] = [
    {
      name: 'scam_list',
      details: ([1, 2, 3] as const).map((number) => t(`${prefix}scam_list_item_${number}`)),
    },
    ...(plainAccounts.length > 0 ? [{ name: 'address' as const, details: plainAccounts }] : []),
    { name: 'approve', details: [] },
  ];
  const toggle = (name: string) => {
    const next = ticked.includes(name) ? ticked.filter((other) => other !== name) : [...ticked, name];
    setTicked(next);
    onChange(next.length === boxes.length);
  };

  return (
    <>
      <View style={styles.banner}>
        <Image source={icon.securityUnknown} style={styles.icon} />
        <Text style={styles.warning}>{t(`${prefix}banner_title`)}</Text>
      </View>
      {boxes.map(({ name, details }) => (
        <View key={name} style={styles.box}>
          <FormCheckbox
            checked={ticked.includes(name)}
            icon={icons}
            styles={checkboxStyles}
            accessibilityLabel={t(`${prefix}${name}_checkbox`)}
            onChange={() => toggle(name)}
          >
            {t(`${prefix}${name}_checkbox`)}
          </FormCheckbox>
          {details.map((detail) => (
            <BulletLine key={detail} text={detail} style={styles.detail} textStyle={styles.detailText} />
          ))}
        </View>
      ))}
    </>
  );
}

const styles = StyleSheet.create({
  banner: {
    flexDirection: 'row',
    alignItems: 'center',
    marginBottom: 16,
    padding: 12,
    borderRadius: 8,
    backgroundColor: color.shallowBlue,
  },
  icon: { width: 36, height: 36, marginRight: 12 },
  warning: { flex: 1, color: color.t2, fontSize: 14, lineHeight: 20 },
  box: { marginBottom: 10, padding: 12, borderRadius: 8, backgroundColor: color.t9 },
  detail: { marginTop: 6, marginLeft: 30 },
  detailText: { color: color.t4, fontSize: 13, lineHeight: 19 },
});

const checkboxStyles = StyleSheet.create({
  wrapper: { flexDirection: 'row', alignItems: 'flex-start' },
  icon: { width: 20, height: 20 },
  iconRight: { flex: 1, marginLeft: 10, color: color.t2, fontSize: 14, lineHeight: 20 },
});
