/*
 * Shows the terms of service as a web page inside a sheet and records the user's agreement. The
 * text comes from the stored terms record, or from the built-in HTML when that record has no
 * content. The button runs agree, which tracks the event, stores the agreement, starts a device
 * sync and pops the sheet. Leaving the sheet in another way does none of this here.
 */
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { t } from '@/i18n/translate';
import { WebView } from '@/platform/webView';
import { track } from '@/services/analytics/analytics';
import { firebaseMessage } from '@/services/push/push';
import { updateTerms } from '@/store/localData/globalSetters';
import { globalTermsState, type TermsRecord } from '@/store/localData/globalStates';
import { getDefaultVelmoraTermsHTML } from '@/store/remoteConfig/fallbacks';
import type { RootState } from '@/store/state';
import { Button, Loading } from '@/ui';
import { GestureHeader } from '@/ui/modal/Layout';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { withModal } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, StyleSheet } from '@/ui/style';

/** The screen that asks. */
type Origin = 'create' | 'recover';

/**
 * All of it is optional, so the sheet can open without parameters; the analytics event then counts
 * as "create".
 */
interface Props {
  route?: { params?: { type?: Origin } };
}

/**
 * Exported for other screens too: a component that uses it renders again when the stored record
 * changes.
 */
export const useTerms = (): TermsRecord => useSelector((state: RootState) => globalTermsState.get(state));

function Content({ route }: Props) {
  const { content } = useTerms();
  const bottomInset = useBottomInset();

  // The agreement is stored before the sync starts, so the sync can already find it in the store.
  const agree = () => {
    track('identity_service$confirm', { type: route?.params?.type ?? 'create' });
    updateTerms({ agree: true });
    // Not awaited, so the sheet closes at once and a slow network does not hold the user up.
    void firebaseMessage.syncDevice();
    NavigationService.pop();
  };

  return (
    <View style={[styles.sheet, { paddingBottom: bottomInset }]}>
      <View role="heading" aria-label={t('velmora_terms_of_service')}>
        <GestureHeader />
      </View>
      <View style={styles.card}>
        <WebView
          source={{ html: content || getDefaultVelmoraTermsHTML() }}
          originWhitelist={['*']}
          dataDetectorTypes="none"
          startInLoadingState
          renderLoading={() => <Loading style={styles.loading} />}
          scalesPageToFit={false}
          androidLayerType="software"
          style={styles.page}
        />
      </View>
      <Button size="large" color={color.main} title={t('ok')} onPress={agree} style={styles.button} />
    </View>
  );
}

/** Shows the terms of service; its button agrees to them. */
export const TermsModal = withModal(Content);

/**
 * The loading view covers the whole card, which hides the page until it has loaded.
 */
const styles = StyleSheet.create({
  sheet: { flex: 1, backgroundColor: color.ground },
  card: { flex: 1, marginHorizontal: 15, borderRadius: 6, overflow: 'hidden', backgroundColor: color.white },
  page: { flex: 1, backgroundColor: color.white },
  loading: { position: 'absolute', top: 0, left: 0, right: 0, bottom: 0 },
  button: { marginHorizontal: 15, marginVertical: 15 },
});
