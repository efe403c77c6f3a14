/*
 * Takes a tip that is typed on top of a given network fee, with no levels to choose from. The form
 * holds the tip in the chain's smallest unit, while the field shows and checks it in whole coins.
 * Confirming hands the held tip to the opener, tracks it and then leaves the screen.
 */
import { View } from 'react-native';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { fromDecimalToUnit, fromUnitToDecimal } from '@/base/format/numbers';
import { FeeDetail } from '@/features/Transfer/fee/FeeDetail';
import type { SubstrateSettingParams } from '@/features/Transfer/fee/types';
import { useFeeTexts } from '@/features/Transfer/fee/useFeeTexts';
import { t } from '@/i18n/translate';
import { toHelpCenter } from '@/services/support/pages';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { StyleSheet } from '@/ui/style';
import { CustomFee, useFeeForm } from './CustomFee';
import { FeeSettingBase, getFeeSettingHeader, trackFee } from './FeeSettingBase';
import { validateTip } from './feeRules';
import { type FeeField, HelpLink } from './types';

function FeeSettingSubstrateScreen({
  fee,
  tip,
  selectedAssetToken,
  mainAssetToken,
  onChangeFee,
}: SubstrateSettingParams) {
  // Without a main token the chain's default one supplies symbol and decimals.
  const { symbol, decimal } = mainAssetToken ?? DEFAULT_TOKEN_LIST[selectedAssetToken.chainType as 'KUSAMA'];
  const format = useFeeTexts(mainAssetToken, selectedAssetToken.chainType);
  // An absent or empty tip starts as "0", so that the field has a number to convert.
  const form = useFeeForm({ tip: String(tip || 0) });
  const field: FeeField = {
    name: 'tip',
    label: t('tip_amount'),
    unit: symbol,
    toText: (value) => fromDecimalToUnit(value, decimal).toFixed(),
    toValue: (typed) => fromUnitToDecimal(typed, decimal).toFixed(),
    // With 10 decimals, 0.5 is held as 5000000000, while 0.00000000001 has one decimal too many
    // and is refused.
    validate: (text) => validateTip({ tip: text, decimal }),
  };

  const onConfirm = () => {
    onChangeFee({ tip: form.values.tip });
    trackFee('', mainAssetToken, selectedAssetToken);
    NavigationService.pop();
  };

  // The network's fee goes in as the price of one unit of gas, so it shows unmultiplied and
  // without the tip.
  return (
    <FeeSettingBase hasUnsaved={form.isChanged([field])}>
      <FeeDetail
        {...format({ gas: '1', feePerGas: fee })}
        onPress={() => toHelpCenter('', HelpLink.SUBSTRATE)}
      />
      <View style={styles.form}>
        <CustomFee form={form} fields={[[field]]} onConfirm={onConfirm} />
      </View>
    </FeeSettingBase>
  );
}

FeeSettingSubstrateScreen.navigationOptions = getFeeSettingHeader;

/** The tip on top of the network's fee on Kusama and Polkadot. */
export const FeeSettingSubstrate = withScreenComponent(FeeSettingSubstrateScreen);

const styles = StyleSheet.create({ form: { marginTop: 16 } });
