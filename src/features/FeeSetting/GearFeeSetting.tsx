/*
 * Runs a fee screen whose chain-specific conversions, texts and checks come from the caller, while
 * the chosen level, the open tab and the form are kept here. Pressing a level also writes its
 * values into the form, so the custom tab goes on from there. The fee on top follows the form on
 * the custom tab or after a typed fee, and the level otherwise.
 */
import { type ReactNode, useState } from 'react';
import { FeeDetail } from '@/features/Transfer/fee/FeeDetail';
import { FeeGear } from '@/features/Transfer/fee/FeeGear';
import { FeeTabs } from '@/features/Transfer/fee/FeeTabs';
import type { OnChangeFee } from '@/features/Transfer/fee/types';
import { TabKey } from '@/features/Transfer/fee/types';
import type { FeeGears, FeeGear as Gear } from '@/store/models/types';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { CustomFee, useFeeForm } from './CustomFee';
import { FeeSettingBase } from './FeeSettingBase';
import { type FeeField, type FeeValues, Speed } from './types';

interface FeeTexts {
  tokenFee: string;
  fiatFee: string;
  /** How the fee comes about. */
  formula: string;
}

interface Props {
  feeGears: Pick<FeeGears, 'gears' | 'defaultGear'>;
  /** What the opener holds now. */
  opening: FeeValues;
  customized: boolean;
  gearIndex: number;
  readGear: (gear: Gear) => FeeValues;
  describeGear: (gear: Gear) => string;
  describeFee: (values: FeeValues) => FeeTexts;
  getFields: (values: FeeValues) => FeeField[][];
  /** Below the levels. */
  gearsFooter?: ReactNode;
  onHelp: () => void;
  onChangeFee: OnChangeFee;
  track: (speed: string) => void;
  /** Leaves after a confirmed fee. */
  leave?: () => void;
}

/**
 * A screen with levels to choose from and fields to type a fee. A level is handed back as soon as it is pressed, a
 * typed fee when it is confirmed.
 */
export function GearFeeSetting({
  feeGears: { gears, defaultGear },
  opening,
  readGear,
  describeGear,
  describeFee,
  getFields,
  gearsFooter,
  onHelp,
  onChangeFee,
  track,
  leave = () => NavigationService.pop(),
  ...opener
}: Props) {
  // An index of -1 matches no level, so none is marked as selected while a typed fee is in force.
  const [choice, setChoice] = useState({
    customized: opener.customized,
    gearIndex: opener.customized ? -1 : opener.gearIndex,
  });
  const [tabKey, setTabKey] = useState<TabKey>(opener.customized ? TabKey.custom : TabKey.gears);
  const form = useFeeForm(opening, opener.customized);
  // Built anew from the current values on each render, so that one field's check can depend on
  // what another holds.
  const fields = getFields(form.values);

  const isCustom = choice.customized || tabKey === TabKey.custom;
  // An index without a level, such as -1, falls back to the default one; if that is missing too,
  // the form's own values are shown.
  const gear = gears[choice.gearIndex] ?? gears[defaultGear];
  const shownValues = isCustom || !gear ? form.values : { ...form.values, ...readGear(gear) };

  const onSelectGear = (gearIndex: number) => {
    const selected = gears[gearIndex];
    if (!selected) return;
    const values = readGear(selected);
    form.set({ ...form.values, ...values });
    setChoice({ customized: false, gearIndex });
    onChangeFee({ ...values, customized: false, gearIndex });
    track(selected.speed);
  };

  const onConfirm = () => {
    // The index of the last pressed level goes along: pressing level 1 and then typing gives
    // customized true with gearIndex 1.
    onChangeFee({ ...form.values, customized: true, gearIndex: choice.gearIndex });
    track(Speed.CUSTOM);
    // Saved ahead of leaving, because hasUnsaved below is worked out from the form.
    form.save();
    leave();
  };

  // A pressed level has already been handed back, so only edits on the open custom tab count as
  // unsaved.
  return (
    <FeeSettingBase hasUnsaved={tabKey === TabKey.custom && form.isChanged(fields.flat())}>
      <FeeDetail {...describeFee(shownValues)} onPress={onHelp} />
      <FeeTabs
        tabKey={tabKey}
        onChangeTab={setTabKey}
        renderGears={() => (
          <>
            {gears.map((listed, index) => (
              <FeeGear
                key={listed.speed}
                selected={index === choice.gearIndex}
                speed={listed.speed}
                wait={listed.wait}
                fee={describeGear(listed)}
                onPress={() => onSelectGear(index)}
              />
            ))}
            {gearsFooter}
          </>
        )}
        renderCustom={() => <CustomFee form={form} fields={fields} onConfirm={onConfirm} />}
      />
    </FeeSettingBase>
  );
}
