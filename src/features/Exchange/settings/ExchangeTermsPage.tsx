/*
 * Shows the exchange's terms in a web view and lets the user confirm them only after a chain of
 * steps. A finished load unlocks the checkbox, and a ticked checkbox unlocks the confirm button.
 * That progress is held above the Modal and passed down, while a load failure is kept in the page
 * itself. Backdrop, back button and swipes are switched off, so the user leaves through the close
 * button or by confirming.
 */
import { useRef, useState } from 'react';
import { Pressable, Text, useWindowDimensions, View } from 'react-native';
import { useSelector } from 'react-redux';
import { doNothing } from '@/base/errorReporter';
import { addParams } from '@/base/url';
import { SheetClose, SheetHeader, SheetTitle } from '@/features/sheets/shared/SheetHeader';
import { t } from '@/i18n/translate';
import { openUrl } from '@/platform/linking';
import { WebView } from '@/platform/webView';
import type { WebViewHandle } from '@/platform/webViewTypes';
import { selectLocale } from '@/store/deviceSelectors';
import { selectQuandrelTerms } from '@/store/localData/globalSelectors';
import type { RootState } from '@/store/state';
import { Button, Image, Loading, Modal, Placeholder } from '@/ui';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { color, icon, StyleSheet, size } from '@/ui/style';

export interface ExchangeTermsPageProps {
  /**
   * Controlled by the owner; neither closing nor confirming hides the page unless the owner
   * changes this.
   */
  visible: boolean;
  onClose: () => void;
  /**
   * Reached only while the checkbox is ticked.
   */
  onConfirm: () => void;
}

/** What the user has done with the terms, which outlasts the page. */
interface Reading {
  /**
   * Goes from false to true and is not reset here, so a later failed reload does not lock the
   * checkbox again.
   */
  hasLoaded: boolean;
  /**
   * Each press on the checkbox flips it, so consent can be withdrawn until the user confirms.
   */
  isAgreed: boolean;
}

/**
 * Visibility is left out because the Modal deals with it; the page receives the reading state from
 * above instead.
 */
interface PageProps extends Omit<ExchangeTermsPageProps, 'visible'> {
  reading: Reading;
  setReading: (reading: Reading) => void;
}

/**
 * Adds the user's language and the source to the link. A link that fails to open is ignored, since
 * the terms can still be read in the sheet.
 */
const openOutside = (link: string) =>
  openUrl(addParams({ url: link, params: { locale: selectLocale(), utm_source: 'velmora' } })).catch(
    doNothing,
  );

function Page({ reading, setReading, onClose, onConfirm }: PageProps) {
  const { hasLoaded, isAgreed } = reading;
  // Stored content is shown as HTML when there is any, and the link is loaded otherwise. The globe
  // button opens the link in both cases.
  const { content, link } = useSelector((state: RootState) => selectQuandrelTerms(state));
  // Empty until the web view is mounted, which is why reload calls it optionally.
  const webView = useRef<WebViewHandle>(null);
  // The failure notice is laid over the web view instead of replacing it, so the reference stays
  // valid for a reload.
  const [hasFailed, setHasFailed] = useState(false);
  // Read through a hook, so the sheet is resized when the window changes: a height of 800 gives
  // 736.
  const { height } = useWindowDimensions();
  const bottomInset = useBottomInset();

  // Takes the failure notice away first, which uncovers the loading view; another error brings it
  // back.
  const reload = () => {
    setHasFailed(false);
    webView.current?.reload();
  };

  // Both updates to the reading state spread the old value, so a load that finishes again after a
  // reload keeps the user's tick.
  return (
    <View style={[styles.sheet, { height: height * SHARE_OF_SCREEN, paddingBottom: bottomInset }]}>
      <SheetHeader
        left={<SheetClose onPress={onClose} />}
        right={
          <Pressable
            accessibilityRole="link"
            accessibilityLabel={t('quandrel_terms_name')}
            testID="openTermsOutside"
            hitSlop={20}
            onPress={() => openOutside(link)}
          >
            <Image source={icon.globe} style={size.icon} />
          </Pressable>
        }
      >
        <SheetTitle text={t('quandrel_terms_title')} />
      </SheetHeader>
      <View style={styles.page}>
        <WebView
          ref={webView}
          testID="exchangeTerms"
          source={content ? { html: content } : { uri: link }}
          originWhitelist={['*']}
          dataDetectorTypes="none"
          startInLoadingState
          renderLoading={() => <Loading style={size.absoluteFillObject} />}
          scalesPageToFit={false}
          androidLayerType="software"
          onLoad={() => setReading({ ...reading, hasLoaded: true })}
          onError={() => setHasFailed(true)}
          style={styles.page}
        />
        {hasFailed && (
          <View style={size.absoluteFillObject}>
            <Placeholder
              type="NoConnection"
              titles={[t('loading_failed')]}
              linkTitle={t('refresh')}
              onPress={reload}
            />
          </View>
        )}
      </View>
      <Pressable
        role="checkbox"
        aria-checked={isAgreed}
        aria-disabled={!hasLoaded}
        disabled={!hasLoaded}
        testID="agreeToTerms"
        onPress={() => setReading({ ...reading, isAgreed: !isAgreed })}
        style={styles.agreement}
      >
        <Image source={isAgreed ? icon.checkedBlue : icon.uncheckLighter} style={styles.check} />
        <Text style={styles.text}>{`${t('quandrel_read_and_agree_terms')}${t('quandrel_terms_name')}`}</Text>
      </Pressable>
      <Button
        size="large"
        color={color.main}
        title={t('confirm')}
        testID="confirmTerms"
        disabled={!isAgreed}
        onPress={onConfirm}
        style={styles.button}
      />
    </View>
  );
}

/** The exchange's terms of use, which the user must accept before the first trade. */
export function ExchangeTermsPage({ visible, ...handlers }: ExchangeTermsPageProps) {
  // Held outside the Modal's content so that closing and reopening keeps the progress. It is lost
  // once this component itself is unmounted.
  const [reading, setReading] = useState<Reading>({ hasLoaded: false, isAgreed: false });
  return (
    <Modal
      isVisible={visible}
      position="bottom"
      coverScreen
      backdropPressToClose={false}
      backButtonClose={false}
      swipeToClose={false}
      accessibilityLabel={t('quandrel_terms_title')}
    >
      <Page reading={reading} setReading={setReading} {...handlers} />
    </Modal>
  );
}

/**
 * Leaves a strip of the screen visible above the sheet. It is read while rendering, so its place
 * after the components does no harm.
 */
const SHARE_OF_SCREEN = 0.92;

/**
 * The page style serves both the web view and the box around it, and its flex gives the terms all
 * the height that the header, the agreement and the button leave over.
 */
const styles = StyleSheet.create({
  sheet: {
    width: size.fullScreenWidth,
    borderTopLeftRadius: 16,
    borderTopRightRadius: 16,
    overflow: 'hidden',
    backgroundColor: color.white,
  },
  page: { flex: 1, backgroundColor: color.white },
  agreement: { flexDirection: 'row', gap: 8, paddingHorizontal: 20, paddingTop: 14 },
  check: { width: 20, height: 20 },
  text: { flex: 1, color: color.t4, fontSize: 13, lineHeight: 20 },
  button: { marginHorizontal: 20, marginVertical: 14 },
});
