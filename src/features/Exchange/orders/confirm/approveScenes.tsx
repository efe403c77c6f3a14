import { Pressable, Text, View } from 'react-native';
import { toDisplayText } from '@/base/format/numbers';
import { RowLabel } from '@/features/Common/RowLabel';
import { formatAllowance } from '@/features/SignFlow/previews/describeDeed';
import { RowAction } from '@/features/SignFlow/steps/RowAction';
import { getLeaveControl, StepFrame, StepLayout } from '@/features/SignFlow/steps/StepFrame';
import { t } from '@/i18n/translate';
import { toHelpCenter, toPostView } from '@/services/support/pages';
import { getAddressUrl, getExplorer } from '@/store/networks/explorers';
import { Separator } from '@/ui/elements/Separator';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';
import { findRights } from '@/wallet/signer/facts/facts';
import { ConfirmArea } from './ConfirmArea';
import { SignHeader } from './headers';
import { getFee } from './minerFee';
import { type OrderSheet, OrderSignRouteKey } from './useOrderSheet';

interface Props {
  sheet: OrderSheet;
  onRightPress?: () => void;
}

const ALLOWANCE_ARTICLE = '900000420726';
const LABEL_WIDTH = 112;

const findRight = ({ offer }: OrderSheet) => offer?.approval && findRights(offer.approval)[0];

/** Asks for the allowance that the trade needs. */
export function ApprovePreview({ sheet, onRightPress }: Props) {
  const { makerToken, takerToken, approval } = sheet.offer ?? {};
  const symbol = findRight(sheet)?.asset.symbol ?? 'UNKNOWN';
  return (
    <StepLayout
      header={
        <SignHeader
          safetyMode={sheet.safetyMode}
          title={t('request_allowance')}
          leftIcon="back"
          leftAction={() => sheet.jumpTo(OrderSignRouteKey.orderPreview)}
          rightAction={onRightPress}
        />
      }
      deeds="approval"
      footer={<ConfirmArea sheet={sheet} />}
    >
      <Image
        source={makerToken?.logo ? { uri: makerToken.logo } : icon.defaultTokenLogo}
        style={styles.logo}
      />
      <Pressable
        accessibilityRole="link"
        onPress={() => toHelpCenter('', ALLOWANCE_ARTICLE)}
        style={styles.question}
      >
        <Text style={styles.questionText}>
          {`${t('$domain_request_$token_allowance', { domain: 'Quandrel', token: symbol })}  `}
        </Text>
        <Image source={icon.helpGrayMin} style={styles.help} />
      </Pressable>
      <RowAction
        label={t('permission')}
        width={LABEL_WIDTH}
        value={t('allowance_detail')}
        onPress={() => sheet.jumpTo(OrderSignRouteKey.approveDetail)}
      />
      <Separator />
      <RowLabel label={t('exchange_token')} width={LABEL_WIDTH}>
        <View style={styles.pair}>
          <Text style={styles.symbol}>{symbol}</Text>
          <Image source={icon.exchangeRight} style={styles.arrow} />
          <Text style={styles.symbol}>{takerToken?.symbol}</Text>
        </View>
      </RowLabel>
      <RowLabel
        label={t('miner_fee')}
        width={LABEL_WIDTH}
        value={`~${toDisplayText(getFee(approval), 8, false)} ETH`}
      />
    </StepLayout>
  );
}

/** Who may take how much. */
export function ApproveDetail({ sheet }: Pick<Props, 'sheet'>) {
  const right = findRight(sheet);
  const spender = right?.holder ?? '';
  const explorer = getExplorer(sheet.network.blockExplorers);
  const goBack = () => sheet.jumpTo(OrderSignRouteKey.approvePreview);
  return (
    <StepFrame header={{ title: t('allowance_detail'), left: getLeaveControl(undefined, goBack) }}>
      <RowLabel label={t('allowance_amount')} width={LABEL_WIDTH} value={right && formatAllowance(right)} />
      <RowAction
        label={t('allowance_address')}
        width={LABEL_WIDTH}
        value={spender}
        onPress={explorer && (() => toPostView(getAddressUrl(explorer, spender), ''))}
      />
    </StepFrame>
  );
}

const styles = StyleSheet.create({
  logo: { width: 48, height: 48, alignSelf: 'center', borderRadius: 24 },
  question: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', marginVertical: 16 },
  questionText: { flexShrink: 1, color: color.t2, fontSize: 15, lineHeight: 22, textAlign: 'center' },
  help: { width: 16, height: 16 },
  pair: { flexDirection: 'row', alignItems: 'center' },
  symbol: { color: color.t2, fontSize: 14, lineHeight: 20 },
  arrow: { width: 14, height: 14, marginHorizontal: 6 },
});
