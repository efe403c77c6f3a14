/*
 * Provides the page that both directions of a resource trade share: the resources on top, two
 * tabs, the form of the chosen tab and a submit button. The forms keep their own input; the page
 * reaches the mounted one through a single ref, first asking whether it is valid and then for the
 * payload to preview. It also calls the caller's refresh once on mounting and again on each pull.
 */
import { type ReactNode, type Ref, useCallback, useEffect, useRef, useState } from 'react';
import { Text, View } from 'react-native';
import { BottomBar, FormPage } from '@/features/Common/FormPage';
import { RefreshControl } from '@/features/Common/RefreshControl';
import { type TextKey, t } from '@/i18n/translate';
import { Button } from '@/ui';
import { FormCheckbox } from '@/ui/form/FormCheckbox';
import { color, StyleSheet } from '@/ui/style';
import type { ResourceFormHandle } from './resourceForm';
import type { EosHolder } from './useEosAccount';
import { useEosTransaction } from './useEosTransaction';

export interface ResourceTab {
  /** Also the action that opens the page at the tab. */
  action: TextKey;
  previewType: string;
  /**
   * The form must attach the given ref, because submitting without a handle does nothing.
   */
  renderForm: (ref: Ref<ResourceFormHandle>) => ReactNode;
}

interface Props {
  account: EosHolder;
  /** The tab to begin with. */
  action?: string;
  tabs: [gain: ResourceTab, loss: ResourceTab];
  /** Reads prices and resources anew. */
  refresh: () => Promise<void>;
  /** The resources, above the tabs. */
  children: ReactNode;
}

/** Gets more of a resource on one tab, and gives it back on the other. */
export function ResourceTradePage({ account, action, tabs, refresh, children }: Props) {
  // Read once, on mounting. Anything but the second tab's action, including none at all, opens the
  // first tab.
  const [index, setIndex] = useState(() => (action === tabs[1].action ? 1 : 0));
  const tab = tabs[index as 0 | 1];
  // Shared by both tabs. The key around the rendered form remounts it on a change of tab, so typed
  // input is dropped and the ref moves to the new form.
  const form = useRef<ResourceFormHandle>(null);
  const { start, isLoading } = useEosTransaction(account);
  const [refreshing, setRefreshing] = useState(false);

  // Callers may pass a new refresh on each render. The ref keeps the newest one within reach while
  // onRefresh stays the same function; with refresh as a dependency, the effect below would run
  // after each such render and load without end.
  const latest = useRef(refresh);
  latest.current = refresh;
  const onRefresh = useCallback(async () => {
    // The indicator is cleared after the caught call, so it disappears whether the refresh
    // succeeds or fails.
    setRefreshing(true);
    // The page goes on showing what it knows.
    await latest.current().catch(() => {});
    setRefreshing(false);
  }, []);
  // void makes the effect return undefined; React would take a returned promise for an invalid
  // cleanup.
  useEffect(() => void onRefresh(), [onRefresh]);

  // The work is done inside the callback given to start, whose isLoading drives the button and
  // locks the tabs.
  const handleShowConfirm = () =>
    start(async () => {
      // The handle is read once, so the payload comes from the same form that passed the check,
      // even after the wait.
      const { current } = form;
      // The order counts: the payload is asked for only after isValid has resolved to true.
      // Returning undefined gives start nothing to preview.
      if (!current || !(await current.isValid())) return undefined;
      return { payload: current.getPreviewParams(), previewType: tab.previewType };
    });

  return (
    <FormPage
      refreshControl={<RefreshControl refreshing={refreshing} onRefresh={() => void onRefresh()} />}
      contentStyle={styles.content}
      footer={
        <BottomBar>
          <Button
            size="large"
            testID="resourceSubmit"
            title={t(tab.action)}
            color={index === 0 ? color.green : color.red}
            loading={isLoading}
            onPress={handleShowConfirm}
            containerStyle={styles.submit}
          />
        </BottomBar>
      }
    >
      <View style={styles.panel}>{children}</View>
      <View style={styles.panel}>
        <View style={styles.tabs}>
          {tabs.map((option, position) => (
            <FormCheckbox
              key={option.action}
              testID={`tab-${option.action}`}
              accessibilityLabel={t(option.action)}
              checked={position === index}
              // The other form would take the place of the one that is being checked.
              disabled={isLoading}
              onChange={() => setIndex(position)}
            >
              <Text style={styles.tab}>{t(option.action)}</Text>
            </FormCheckbox>
          ))}
        </View>
        <View key={tab.action}>{tab.renderForm(form)}</View>
      </View>
    </FormPage>
  );
}

const styles = StyleSheet.create({
  content: { paddingVertical: 12, gap: 12 },
  panel: { paddingHorizontal: 20, paddingVertical: 8, backgroundColor: color.white },
  tabs: { flexDirection: 'row', gap: 28, paddingVertical: 10 },
  tab: { marginLeft: 8, color: color.t2, fontSize: 15 },
  submit: { paddingHorizontal: 20, paddingVertical: 12 },
});
