import type { StackNavigationOptions } from '@react-navigation/stack';
import { useLayoutEffect } from 'react';
import { Text } from 'react-native';
import { Layout } from '@/ui/modal/Layout';
import { withModal } from '@/ui/modal/withModal';

interface Props {
  navigation: { setOptions: (options: StackNavigationOptions) => void };
}

function Content({ navigation }: Props) {
  useLayoutEffect(() => {
    navigation.setOptions({
      headerShown: true,
      headerTransparent: true,
      // The sheet keeps the keyboard's focus inside, where a button of the header isn't.
      headerLeft: () => null,
      headerStyle: { backgroundColor: 'transparent' },
      title: 'lite modal',
    });
  }, [navigation]);
  return (
    <Layout isTransparentHeader>
      <Text>Lite Modal</Text>
    </Layout>
  );
}

/** A sheet whose header lies over the body. */
export const LiteModal = withModal(Content, { height: 400 });
