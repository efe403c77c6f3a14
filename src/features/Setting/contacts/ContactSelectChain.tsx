import { ScrollView, Text, View } from 'react-native';
import type { ChainType } from '@/base/chainTypes';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { t } from '@/i18n/translate';
import { findIcon, Image } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { type ScreenProps, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { icon } from '@/ui/style';
import { CONTACT_CHAINS } from './contactChains';
import { contactRow } from './contactRow';

interface Params {
  chainType?: ChainType;
  handleSelect?: (chainType: ChainType) => void;
}

function ContactSelectChainScreen({ chainType: current, handleSelect }: Params & ScreenProps) {
  const select = (chainType: ChainType) => {
    handleSelect?.(chainType);
    NavigationService.pop();
  };
  return (
    <ScrollView style={contactRow.page}>
      {CONTACT_CHAINS.map(({ chainType, name, desc, active }) => (
        <PlatformTouchable
          key={chainType}
          testID={`contactChain-${chainType}`}
          isChosen={chainType === current}
          onPress={() => select(chainType)}
          style={contactRow.row}
        >
          <Image source={findIcon(active)} style={contactRow.logo} />
          <View style={contactRow.texts}>
            <Text style={contactRow.name}>{name}</Text>
            <Text style={contactRow.line}>{desc}</Text>
          </View>
          {chainType === current ? <Image source={icon.checkBlue} /> : null}
        </PlatformTouchable>
      ))}
    </ScrollView>
  );
}

ContactSelectChainScreen.displayName = 'ContactSelectChain';
ContactSelectChainScreen.navigationOptions = () => ({ title: t('select_address_type') });

export const ContactSelectChain = withScreenComponent(ContactSelectChainScreen);
