import { useState } from 'react';
import { t } from '@/i18n/translate';
import { ChoiceRow } from './ChoiceRow';

interface Props {
  options: readonly string[];
  defaultIndex: number;
  onChange: (index: number) => void;
}

export function AddressTypeSelector({ options, defaultIndex, onChange }: Props) {
  const [chosen, setChosen] = useState(defaultIndex);
  return (
    <ChoiceRow
      testID="addressType"
      label={t('address_type')}
      value={options[chosen]}
      choices={options.map((name, index) => ({ name, isChosen: index === chosen }))}
      onChoose={(index) => {
        setChosen(index);
        onChange(index);
      }}
    />
  );
}
