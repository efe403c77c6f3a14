/*
 * Shows one staking order: its payment state, amount, transaction, deposit progress and id. It
 * makes no request itself but works on the order and validators passed in by whoever navigates
 * here. The progress is counted from the validators' statuses, while the total falls back on the
 * order when no validators were passed. Links lead to the transaction, to the provider's site and
 * to a help article.
 */
import type { ReactNode } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { INFSTONES_URL } from '@/base/buildConfig';
import { CopyText } from '@/features/TxHistory/detail/CopyText';
import { TxStatusDate, TxStatusIcon, TxStatusText } from '@/features/TxHistory/detail/parts';
import { t } from '@/i18n/translate';
import { toHelpCenter, toPostView } from '@/services/support/pages';
import { getExplorer, getTxUrl } from '@/store/networks/explorers';
import { useCurrentNetwork } from '@/store/storeHooks';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';
import { Card, CardItem, TextCardItem } from '../kit/cards';
import { screen } from '../kit/screens';
import { pageStyles } from '../pageStyles';
import {
  INFSTONES_WEBSITE_TITLE,
  type StakingOrder,
  type StakingValidator,
  ValidatorStatus,
} from '../stakingTypes';

const DEPOSIT_ARTICLE = '900005242166';

/**
 * Wider than the list of the same name on the validators screen: a pending validator is shown
 * there but doesn't count as confirmed here.
 */
const WAITING: string[] = [ValidatorStatus.RESERVED, ValidatorStatus.DEPOSITED, ValidatorStatus.PENDING];

/**
 * Without onPress the row stays as plain text: it is disabled and loses its arrow. The transaction
 * row relies on this when there is no URL to open.
 */
const LinkRow = ({ text, onPress }: { text: string; onPress?: () => void }) => (
  <Pressable accessibilityRole="link" disabled={!onPress} onPress={onPress} style={styles.link}>
    <Text style={styles.linkText}>{text}</Text>
    {onPress && <Image source={icon.arrowRightGray} style={styles.arrow} />}
  </Pressable>
);

/**
 * Aligned to the top because a long hash or id wraps within the narrow value column, and the label
 * should stay beside its first line.
 */
const CopyRow = ({ label, value }: { label: string; value: string }): ReactNode => (
  <CardItem
    style={styles.top}
    left={<Text style={styles.label}>{label}</Text>}
    right={
      <CopyText value={value} hasIcon={false} containerStyle={styles.copied}>
        {value}
      </CopyText>
    }
  />
);

/**
 * Of each validator just the status is needed, so a caller that has no full records can pass bare
 * statuses.
 */
interface Props {
  order?: StakingOrder;
  validators: Pick<StakingValidator, 'status'>[];
  /** The network has refused the deposit. */
  isUnpaid?: boolean;
}

function DetailPage({ order, validators = [], isUnpaid = false }: Props) {
  const { blockExplorers } = useCurrentNetwork() ?? {};
  // Comes after the hook, so that the order of hooks is the same with and without an order.
  if (!order) return null;
  // createAt is in milliseconds, whereas TxStatusDate is given seconds, hence the division below:
  // 1767225600000 becomes 1767225600.
  const { id, hash, amount, createAt, validatorCount } = order;
  const txUrl = getTxUrl(getExplorer(blockExplorers), hash);
  // The provider may not have told of them yet.
  const count = validators.length || validatorCount;
  // Whatever isn't waiting counts as confirmed, also a status unknown to this app. With one
  // reserved, one pending and one in a later state this gives 1 of 3; with no validators and a
  // validatorCount of 2 it gives 0 of 2.
  const confirmed = validators.filter(({ status }) => !WAITING.includes(status)).length;
  return (
    <ScrollView style={pageStyles.page} contentContainerStyle={pageStyles.content}>
      <View style={styles.status}>
        <TxStatusIcon source={isUnpaid ? 'txFailedNew' : 'txDone'} />
        <TxStatusText
          text={t(isUnpaid ? 'order_not_paid' : 'order_already_created')}
          textStyle={isUnpaid ? styles.unpaid : styles.created}
        />
        <TxStatusDate timestamp={createAt / 1000} />
      </View>
      <Card>
        <TextCardItem text={t('amount')} value={`${amount} ETH`} style={styles.value} />
      </Card>
      <Card>
        <CopyRow label={t('tx_id')} value={hash} />
        <LinkRow
          text={t('looking_for_create_tx_$count_recently', { count })}
          onPress={txUrl ? () => toPostView(txUrl, '') : undefined}
        />
      </Card>
      <Card>
        <CardItem
          left={<Text style={styles.label}>{t('eth2_deposit_status')}</Text>}
          right={
            <>
              <Text style={styles.value}>{t('already_confirm_deposit_$count', { count: confirmed })}</Text>
              <Text style={pageStyles.text}>{t('total_deposit_$count', { count })}</Text>
            </>
          }
        />
      </Card>
      <View style={styles.notice}>
        <Text style={styles.noticeText}>{t('eth2_deposit_status_desc')}</Text>
        <Text style={[styles.noticeText, styles.withdrawal]}>{t('risk_term_4')}</Text>
        <Pressable
          accessibilityRole="link"
          hitSlop={8}
          onPress={() => toHelpCenter(undefined, DEPOSIT_ARTICLE)}
          style={styles.more}
        >
          <Text style={styles.noticeText}>{t('learn_more')}</Text>
          <Image source={icon.arrowRightGray} tintColor={AMBER} style={styles.arrow} />
        </Pressable>
      </View>
      <Card>
        <CopyRow label={t('order_id')} value={id} />
        <LinkRow
          text={t('provide_by_$provider', { provider: 'infStones' })}
          onPress={() => toPostView(INFSTONES_URL, INFSTONES_WEBSITE_TITLE)}
        />
      </Card>
    </ScrollView>
  );
}

/** One purchase of validators. */
export const OrderDetail = screen(DetailPage);

/**
 * Must stand above styles, which reads it while the module loads. It has to keep six hex digits,
 * as alpha digits are appended there: 33 makes the border 20% opaque and 1A the background about
 * 10%.
 */
const AMBER = '#FEB61D';

const styles = StyleSheet.create({
  status: { alignItems: 'center', paddingTop: 4, paddingBottom: 20 },
  created: { marginTop: 8, color: '#72DCA2' },
  unpaid: { marginTop: 8, color: color.red },
  value: { color: color.t2, fontSize: 15, lineHeight: 21, textAlign: 'right' },
  label: { color: color.label, fontSize: 15, lineHeight: 21 },
  top: { alignItems: 'flex-start' },
  copied: { maxWidth: 193 },
  link: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  linkText: { flex: 1, color: color.t13, fontSize: 13, lineHeight: 19 },
  arrow: { width: 16, height: 16, marginLeft: 4 },
  notice: {
    marginBottom: 15,
    padding: 16,
    borderWidth: 1,
    borderRadius: 8,
    borderColor: `${AMBER}33`,
    backgroundColor: `${AMBER}1A`,
  },
  noticeText: { color: '#A8740A', fontSize: 13, lineHeight: 19 },
  withdrawal: { marginTop: 8 },
  more: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start', marginTop: 8 },
});
