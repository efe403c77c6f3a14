/*
 * Shows the exchange settings in a bottom sheet that swaps between a main page and the slippage
 * page. The choices themselves belong to the owner: switches display props, and changes go out
 * through callbacks. Only the question of which page is open is kept here, inside the sheet's
 * content. Each switch closes the sheet before it reports its change, while opening the slippage
 * page keeps the sheet up.
 */
import { type ReactNode, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { type SendOrderMode, SendOrderModes } from '@/features/Exchange/rules/sendOrderModes';
import { SheetClose, SheetHeader, SheetTitle } from '@/features/sheets/shared/SheetHeader';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { Image, type ImageSource, Modal, Switch, Toast } from '@/ui';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { sendOrderModesIntroModal } from './SendOrderModesIntroModal';
import { SlippagePage } from './SlippagePage';

export interface ConfigModalProps {
  modalVisible: boolean;
  /** Marks the choice of who sends a trade as new. */
  showBadge: boolean;
  /** As stored; nothing stored means that the wallet sends its trades itself. */
  sendOrderMode?: SendOrderMode | null;
  /**
   * Only displayed; a change is reported through setPayeeVisible and shows once the owner passes
   * the new value back.
   */
  payeeEnable: boolean;
  /** Called whenever the sheet closes. */
  handleCancelPress: () => void;
  /**
   * Brings the sheet back after the user confirms the explanation of the sending modes.
   */
  handleOpen: () => void;
  setSendOrderMode: (mode: SendOrderMode) => void;
  setPayeeVisible: (isVisible: boolean) => void;
}

/**
 * The children follow the picture in one line. The child that should fill the free width needs the
 * flexible texts style, which pushes a switch or arrow to the far edge.
 */
const Row = ({ picture, children }: { picture: ImageSource; children: ReactNode }) => (
  <View style={styles.row}>
    <Image source={picture} style={styles.picture} />
    {children}
  </View>
);

/**
 * Has no state of its own, so a switch stays in its new position only if the owner stores the
 * change. A missing sending mode is not equal to the relayer mode and therefore shows as off.
 */
function MainPage(props: ConfigModalProps & { openSlippage: () => void }) {
  const { showBadge, sendOrderMode, payeeEnable, handleCancelPress: close, openSlippage } = props;

  // Closes this sheet before showing the other modal, so the two are not asked for at once.
  // Confirming there calls handleOpen, which returns the user to these settings.
  const explainModes = () => {
    close();
    sendOrderModesIntroModal.show({ handleConfirm: props.handleOpen });
    track('quandrel_iex_setting_selfhelp', { actionType: 'click' });
  };
  // On means the exchange relays the trades, off means the wallet sends them. The handler for
  // closing may be called again when the Modal reports that it hides, so the owner's version has
  // to bear repeated calls.
  const changeMode = (isRelayed: boolean) => {
    close();
    props.setSendOrderMode(isRelayed ? SendOrderModes.SendOrderByRelayer : SendOrderModes.SendOrderBySelf);
    Toast.info(t(isRelayed ? 'send_order_by_relayer_on' : 'send_order_by_relayer_off'));
    track(isRelayed ? 'quandrel_iex_setting_selfon' : 'quandrel_iex_setting_selfoff', {
      is_success: true,
      actionType: 'click',
    });
  };
  // Follows the same order as the mode switch, closing first and reporting second, but shows no
  // toast.
  const changePayee = (isOn: boolean) => {
    close();
    props.setPayeeVisible(isOn);
    track(isOn ? 'quandrel_iex_setting$on' : 'quandrel_iex_setting$off');
  };

  return (
    <>
      <SheetHeader left={<SheetClose onPress={close} />}>
        <SheetTitle text={t('quandrel_config_modal_title')} />
      </SheetHeader>
      <Row picture={icon.quandrelPayWithTokens}>
        <View style={styles.texts}>
          <Pressable
            accessibilityRole="button"
            testID="explainSendOrderModes"
            hitSlop={8}
            onPress={explainModes}
            style={styles.help}
          >
            <Text style={styles.label}>{t('send_order_setting')}</Text>
            <Image source={icon.questionMark} style={styles.helpIcon} />
            {showBadge && <View testID="sendOrderBadge" style={styles.dot} />}
          </Pressable>
          <Text style={styles.note}>{t('send_order_setting_note')}</Text>
        </View>
        <Switch
          testID="sendByRelayer"
          accessibilityLabel={t('send_order_setting')}
          value={sendOrderMode === SendOrderModes.SendOrderByRelayer}
          onValueChange={changeMode}
        />
      </Row>
      <Row picture={icon.quandrelAddPayee}>
        <Text style={[styles.texts, styles.label]}>{t('quandrel_config_add_payee')}</Text>
        <Switch
          testID="showPayee"
          accessibilityLabel={t('quandrel_config_add_payee')}
          value={payeeEnable}
          onValueChange={changePayee}
        />
      </Row>
      <Pressable accessibilityRole="button" testID="openSlippage" onPress={openSlippage}>
        <Row picture={icon.quandrelSlippage}>
          <Text style={[styles.texts, styles.label]}>{t('quandrel_config_set_slippage')}</Text>
          <Image source={icon.arrowRightGray} style={styles.arrow} />
        </Row>
      </Pressable>
    </>
  );
}

/** Starts anew at each opening. */
function Sheet(props: ConfigModalProps) {
  // Lives below the Modal, not in ConfigModal, whose state would outlast a closing. Going back
  // from the slippage page only clears this flag, whereas its close ends the whole visit.
  const [isSlippageOpen, setIsSlippageOpen] = useState(false);
  // Added to the margin below, so the last row stays clear of the system area at the screen's
  // edge: an inset of 34 and a margin of 20 give 54.
  const bottomInset = useBottomInset();
  // Switches the page within the open sheet, so the owner's handlers are not involved.
  const openSlippage = () => {
    setIsSlippageOpen(true);
    track('quandrel_iex_setting$slide');
  };
  return (
    <View style={[styles.sheet, { paddingBottom: bottomInset + MARGIN }]}>
      {isSlippageOpen ? (
        <SlippagePage back={() => setIsSlippageOpen(false)} close={props.handleCancelPress} />
      ) : (
        <MainPage {...props} openSlippage={openSlippage} />
      )}
    </View>
  );
}

/** How trades are sent, to whom, and how far their price may move. */
export const ConfigModal = (props: ConfigModalProps) => (
  <Modal
    isVisible={props.modalVisible}
    position="bottom"
    coverScreen
    onModalWillHide={props.handleCancelPress}
    accessibilityLabel={t('quandrel_config_modal_title')}
  >
    <Sheet {...props} />
  </Modal>
);

/**
 * Declared after the components that use it, which works because they read it only while
 * rendering, when the module has been fully evaluated.
 */
const MARGIN = StyleSheet.getScaledValue('height', 20);

/**
 * Hiding the overflow makes the page content follow the sheet's rounded top corners.
 */
const styles = StyleSheet.create({
  sheet: {
    width: size.fullScreenWidth,
    borderTopLeftRadius: 16,
    borderTopRightRadius: 16,
    overflow: 'hidden',
    backgroundColor: color.white,
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 20, paddingVertical: 12 },
  picture: { width: 36, height: 36 },
  texts: { flex: 1 },
  help: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start', gap: 4 },
  helpIcon: { width: 16, height: 16 },
  label: { flexShrink: 1, color: color.t2, fontSize: 15, lineHeight: 21 },
  note: { marginTop: 3, color: color.t4, fontSize: 12, lineHeight: 17 },
  dot: { width: 7, height: 7, marginLeft: 2, borderRadius: 4, backgroundColor: color.red },
  arrow: { width: 16, height: 16 },
});
