/*
 * Gives the gallery a section of live dialogs to try out. Some are drawn from a visible flag:
 * Openable holds that flag with a button that raises it, and lends its child function the flag and
 * a way to lower it. The others are opened by a call from a press handler and need no state here;
 * where they have callbacks, these show a toast.
 */
import { type ReactNode, useState } from 'react';
import { Text, View } from 'react-native';
import { Button } from '@/ui/buttons/Button';
import type { GallerySection } from '@/ui/Gallery';
import { icon } from '@/ui/style';
import { Toast } from '@/ui/toast/Toast';
import { AlertModal } from './AlertModal';
import { BottomDialog } from './BottomDialog';
import { PasswordInput } from './PasswordInput';
import { showBottomConfirm } from './showBottomConfirm';
import { passwordPrompt, showPrompt } from './showPrompt';

const row = { flexDirection: 'row', flexWrap: 'wrap', gap: 8 } as const;

/**
 * Each use has a flag of its own, so the dialogs open independently. The child function runs on
 * every render, also while the flag is false: the dialog learns of its closing through `visible`
 * instead of being taken out of the tree.
 */
function Openable({
  title,
  children,
}: {
  title: string;
  children: (visible: boolean, close: () => void) => ReactNode;
}) {
  const [visible, setVisible] = useState(false);
  return (
    <View>
      <Button size="small" title={title} onPress={() => setVisible(true)} />
      {children(visible, () => setVisible(false))}
    </View>
  );
}

export const dialogGallery: GallerySection = {
  title: 'Dialogs',
  items: {
    // The dialog at the bottom gets `close` as onClose as well as on its buttons, so that the flag
    // also falls when the dialog closes itself and the next press can raise it again.
    BottomDialog: () => (
      <View style={row}>
        <Openable title="At the bottom">
          {(visible, close) => (
            <BottomDialog
              visible={visible}
              position="bottom"
              headTitle="Backup"
              onClose={close}
              icon={icon.screenShotBan}
              title="No screenshots"
              description="Whoever sees the picture owns your assets. Write the words down on paper."
              leftButton={{ title: 'Cancel', onPress: close }}
              rightButton={{ title: 'Understood', onPress: close }}
            />
          )}
        </Openable>
        <Openable title="In the centre, one button">
          {(visible, close) => (
            <BottomDialog
              visible={visible}
              icon={icon.rateApp}
              title="Do you like Velmora?"
              description="Tell others in the store."
              rightButton={{ title: 'Rate', onPress: close }}
            />
          )}
        </Openable>
        <Button
          size="small"
          title="showBottomConfirm"
          onPress={() =>
            showBottomConfirm({
              title: 'Not enough CPU',
              message: 'The transaction will probably fail.',
              icon: icon.warningTip,
              onConfirm: () => Toast.info('Confirmed'),
              onCancel: () => Toast.info('Cancelled'),
            })
          }
        />
      </View>
    ),
    // Three shapes of one prompt: a field with a default, a masked field, and a statement with
    // neither field nor cancel button. The statement has no callbacks, so confirming it merely
    // closes it.
    Prompts: () => (
      <View style={row}>
        <Button
          size="small"
          title="Text"
          onPress={() =>
            showPrompt({
              title: 'Wallet name',
              message: 'Up to 12 letters',
              defaultValue: 'ETH',
              // A cleared field answers with an empty text, which would leave the toast blank.
              onConfirm: (name) => Toast.info(name || '(empty)'),
            })
          }
        />
        <Button
          size="small"
          title="Password"
          onPress={() =>
            passwordPrompt('Enter the password', '', (password) => Toast.info(`${password.length} letters`))
          }
        />
        <Button
          size="small"
          title="Statement"
          onPress={() =>
            showPrompt({
              title: 'Update ready',
              message: 'The app starts anew.',
              isConfirm: true,
              single: true,
            })
          }
        />
      </View>
    ),
    // Without props the field shows its translated default placeholder and keeps its text to
    // itself.
    PasswordInput: () => <PasswordInput />,
    // The messages mix a plain string with an element, and both buttons only lower the flag.
    AlertModal: () => (
      <Openable title="Alert">
        {(visible, close) => (
          <AlertModal
            visible={visible}
            title="Back up your identity"
            messages={[
              'Nobody can restore your wallets without the words of your mnemonic.',
              <Text key="own" style={{ textAlign: 'center', color: '#098DE6' }}>
                An element of its own
              </Text>,
            ]}
            cancelText="Later"
            confirmText="Back up"
            onCancel={close}
            onConfirm={close}
          />
        )}
      </Openable>
    ),
  },
};
