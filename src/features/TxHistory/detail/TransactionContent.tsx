/*
 * Draws one transaction as a column of sections: status, amounts with the fee, the parties, then
 * hash and memo. The same tree serves the screen and the picture that the user shares; `isShare`
 * turns copying off and swaps the explorer link for a QR code. Each section gets all the props and
 * works out its own rows from the record, leaving out those without data. Nothing here holds
 * state: whether the long list of movements is open belongs to the caller, which is told through
 * `expand`.
 */
import type { ReactNode } from 'react';
import { Pressable, Text, View } from 'react-native';
import { isUpperCaseEqual, toChecksumAddress } from '@/base/addresses/addresses';
import { CacheImage } from '@/features/Common/CacheImage';
import { drawQRCode, QRCode } from '@/features/Common/QRCode';
import { type TextKey, t } from '@/i18n/translate';
import type { NetworkRecord } from '@/store/models/types';
import { getTxUrl } from '@/store/networks/explorers';
import type { AddressInfo } from '@/store/transactions/historyTx';
import { type HistoryTx, TxType } from '@/store/transactions/historyTx';
import { isNotConfirmed, txStatus } from '@/store/transactions/statuses';
import { Image } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';
import { renderApprovalDescView } from './approvals';
import { CopyText } from './CopyText';
import { getBlockBrowser, toBrowserView } from './explorer';
import { Separator, TxStatusDate, TxStatusIcon, TxStatusText } from './parts';
import {
  assembleFlow,
  getCounterAddressWhenReceive,
  isNft,
  lookupAddressInfo,
  type TokenFlowItem,
} from './tokenFlows';
import { formatPaidFee, getTxStatus, translateErrorMsg, translateTxType } from './txTexts';

interface Props {
  tx: HistoryTx;
  network?: NetworkRecord;
  /** Whether all movements show, also where there are many. */
  isExpanded: boolean;
  /**
   * Asks the caller to set `isExpanded`; the section changes nothing itself.
   */
  expand: () => void;
  /** For the picture that the user shares: nothing can be copied. */
  isShare?: boolean;
}

/**
 * How many movements show before the rest waits behind a link. Of 8 movements the first 5 are
 * drawn with the link below; with exactly 5 there is no link.
 */
const SHOWN_FLOWS = 5;

const Section = ({ children }: { children: ReactNode }) => <View style={styles.section}>{children}</View>;

/**
 * The label keeps its width, at most 110, and the value takes what is left, so long values wrap in
 * their own column.
 */
const Line = ({ label, children }: { label: TextKey; children: ReactNode }) => (
  <View style={styles.line}>
    <Text style={styles.label}>{t(label)}</Text>
    <View style={styles.value}>{children}</View>
  </View>
);

function StatusSection({ tx }: Props) {
  const { text, textStyle, source } = getTxStatus(tx);
  return (
    <View style={styles.status}>
      <TxStatusIcon source={source} />
      <TxStatusText text={text} textStyle={[styles.statusText, textStyle]} />
      <TxStatusDate timestamp={tx.timestamp} format="LLL" />
    </View>
  );
}

/**
 * Recognises an SVG by the ending of its address or by the head of an inline base64 picture. Case
 * matters in both tests.
 */
const isSvg = (uri: string) => uri.endsWith('.svg') || uri.startsWith('data:image/svg+xml;base64');

/**
 * Goes down in steps: the token's own picture unless that is an SVG, then the logo, then the
 * bundled default. An SVG without a logo to replace it thus ends at the default.
 */
function getFlowPicture({ imageUri, logoUrl }: TokenFlowItem) {
  const uri = imageUri && !isSvg(imageUri) ? imageUri : logoUrl;
  return uri ? { uri } : icon.defaultTokenLogo;
}

function Flow({ item, hasPicture }: { item: TokenFlowItem; hasPicture: boolean }) {
  return (
    <View style={styles.flow}>
      <Text style={styles.flowText}>
        {item.flowSymbol}
        {item.flow}
      </Text>
      {hasPicture && (
        <CacheImage
          source={getFlowPicture(item)}
          defaultSource={icon.defaultTokenLogo}
          style={[styles.picture, isNft(item.tokenType) ? styles.square : styles.circle]}
        />
      )}
    </View>
  );
}

function AmountsSection({ tx, network, isExpanded, expand }: Props) {
  const { txType, status, isLocal } = tx;
  // A local record lists movements only when it is a send; other local types get an empty list,
  // and with it no link to more.
  const flows = isLocal && txType !== TxType.SEND ? [] : assembleFlow(tx);
  const shown = isExpanded ? flows : flows.slice(0, SHOWN_FLOWS);
  // Needs both a failed status and a message. An empty message counts as none, which is why the
  // row below tests for truth and not for undefined.
  const failure = status === txStatus.failed && tx.return?.msg;
  // False for other types, and undefined where the approval cannot be told in one sentence. Both
  // leave the row out.
  const approval =
    txType === TxType.APPROVAL && renderApprovalDescView(tx.txEvents, tx.tokenInfo, tx.addressInfo);
  // The sender pays the fee, so an account that only received sees no fee line.
  const isSender = isUpperCaseEqual(tx.txFrom, tx.walletAddress);
  // The fee counts as an estimate until the transaction is confirmed. A local record keeps that
  // label whatever its status is.
  const feeLabel = isNotConfirmed(status) || isLocal ? 'estimated_miner_fee' : 'miner_fee';
  return (
    <Section>
      <Line label="tx_detail_type">
        <Text style={styles.text}>{translateTxType(txType)}</Text>
        {failure ? (
          <View style={styles.flow}>
            <Image source={icon.failMsg} style={styles.failIcon} />
            <Text style={styles.failure}>{translateErrorMsg(failure)}</Text>
          </View>
        ) : null}
        {shown.map((item, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the order never changes, and the same may move twice
          <Flow key={index} item={item} hasPicture={!isLocal} />
        ))}
        {shown.length < flows.length && (
          <Pressable accessibilityRole="button" hitSlop={8} onPress={expand} style={styles.flow}>
            <Text style={styles.link}>{t('tx_detail_view_more')}</Text>
            <Image source={icon.shevronDown} style={styles.arrow} />
          </Pressable>
        )}
        {approval ? <Text style={[styles.text, styles.approval]}>{approval}</Text> : null}
        {network?.chainName ? <Text style={styles.small}>{network.chainName}</Text> : null}
      </Line>
      {isSender && (
        <>
          <Separator />
          <Line label={feeLabel}>
            <Text style={styles.text}>{formatPaidFee(tx.fee?.total, network?.nativeCurrency?.symbol)}</Text>
          </Line>
        </>
      )}
    </Section>
  );
}

interface AddressProps extends Pick<Props, 'network' | 'isShare'> {
  label: TextKey;
  info: AddressInfo;
}

/**
 * Copies the address as the record has it, while the reader sees its checksum form for the chain
 * type of the network.
 */
const AddressInfoView = ({ label, info: { address, name }, network, isShare }: AddressProps) => (
  <Line label={label}>
    <CopyText value={address} hasIcon={false} disabledCopy={isShare}>
      {toChecksumAddress(address, network?.chainType)}
    </CopyText>
    {name ? <Text style={styles.small}>{name}</Text> : null}
  </Line>
);

function AddressSection({ tx, network, isShare }: Props) {
  // A missing list and an empty one both leave `firstFlow` undefined.
  const [firstFlow] = tx.tokenFlow ?? [];
  // The counter address found through the first movement goes before the record's own target,
  // which is used only where the helper finds none.
  const target = getCounterAddressWhenReceive(tx.walletAddress, tx.txType, firstFlow) ?? tx.target;
  // The order here is the order on the page. A target that is the recipient again is blanked, so
  // that one address does not show twice.
  const parties: { label: TextKey; address?: string }[] = [
    { label: 'tx_detail_from', address: tx.txFrom },
    { label: 'tx_detail_to', address: tx.txTo },
    { label: 'tx_detail_target', address: isUpperCaseEqual(target, tx.txTo) ? undefined : target },
  ];
  // Filtering comes before the rows are numbered, because the separator depends on the index. If
  // the sender is missing, the recipient becomes row 0 and gets no line above it.
  const rows = parties.filter(({ address }) => address);
  return (
    <Section>
      {rows.map(({ label, address }, index) => (
        <View key={label}>
          {index > 0 && <Separator />}
          <AddressInfoView
            label={label}
            info={lookupAddressInfo(address, tx)}
            network={network}
            isShare={isShare}
          />
        </View>
      ))}
    </Section>
  );
}

/**
 * A picture cannot be touched, so the shared form carries the explorer page as a QR code, with the
 * visit text beside it. On the screen the same page opens by a press.
 */
function TxInfoSection({ tx: { txHash, memo }, network, isShare }: Props) {
  // Without a page for this hash the link or the QR code is left out, and the hash stands alone.
  const url = getTxUrl(getBlockBrowser(network), txHash);
  const visit = t('tx_detail_visit_explorer');
  return (
    <Section>
      {isShare ? (
        <View style={styles.shared}>
          <View style={styles.sharedTexts}>
            <Text style={styles.label}>{t('tx_id')}</Text>
            <Text style={styles.hash}>{txHash}</Text>
            {url ? <Text style={[styles.small, styles.atLeft]}>{visit}</Text> : null}
          </View>
          {url ? <QRCode drawing={drawQRCode(url)} size={80} /> : null}
        </View>
      ) : (
        <Line label="tx_id">
          <CopyText value={txHash} hasIcon={false}>
            {txHash}
          </CopyText>
          {url ? (
            <Pressable
              testID="toBrowser"
              accessibilityRole="link"
              hitSlop={8}
              onPress={() => toBrowserView({ network, txHash })}
              style={styles.flow}
            >
              <Text style={styles.link}>{visit}</Text>
              <Image source={icon.viewMoreArrow} style={styles.arrow} />
            </Pressable>
          ) : null}
        </Line>
      )}
      {memo ? (
        <>
          <Separator />
          <Line label="memo">
            <Text style={styles.text}>{memo}</Text>
          </Line>
        </>
      ) : null}
    </Section>
  );
}

/** All that the service tells about a transaction. */
export const TransactionContent = (props: Props) => (
  <View style={props.isShare && styles.card}>
    <StatusSection {...props} />
    <AmountsSection {...props} />
    <AddressSection {...props} />
    <TxInfoSection {...props} />
  </View>
);

/**
 * `card`, `shared`, `sharedTexts`, `atLeft` and `hash` serve the shared picture only. `atLeft`
 * must come after `small` in a style list, since the later entry wins and `small` aligns to the
 * right. The radius of `circle` is half the side of `picture`, 10 of 20, so a change of one needs
 * the other.
 */
const styles = StyleSheet.create({
  card: { margin: 15, paddingBottom: 4, borderRadius: 12, backgroundColor: color.t9, overflow: 'hidden' },
  status: { alignItems: 'center', paddingTop: 24, paddingBottom: 20 },
  statusText: { marginTop: 8 },
  section: {
    marginHorizontal: 12,
    marginBottom: 10,
    paddingHorizontal: 14,
    paddingVertical: 6,
    borderRadius: 8,
    backgroundColor: color.white,
  },
  line: { flexDirection: 'row', justifyContent: 'space-between', paddingVertical: 8 },
  label: { flexShrink: 0, maxWidth: 110, marginRight: 16, color: color.t4, fontSize: 14, lineHeight: 20 },
  value: { flex: 1, alignItems: 'flex-end' },
  text: { color: color.t2, fontSize: 14, lineHeight: 20, textAlign: 'right' },
  small: { marginTop: 2, color: color.t4, fontSize: 12, lineHeight: 18, textAlign: 'right' },
  flow: { flexDirection: 'row', alignItems: 'center', marginTop: 6 },
  flowText: {
    flexShrink: 1,
    color: color.t2,
    fontSize: 15,
    lineHeight: 21,
    fontWeight: '500',
    textAlign: 'right',
  },
  picture: { width: 20, height: 20 },
  square: { marginLeft: 6, borderRadius: 4 },
  circle: { marginLeft: 6, borderRadius: 10 },
  failIcon: { width: 16, height: 16, marginRight: 4 },
  failure: { flexShrink: 1, color: color.riskToken, fontSize: 13, lineHeight: 19, textAlign: 'right' },
  approval: { marginTop: 6 },
  link: { color: color.blueText, fontSize: 13, lineHeight: 19 },
  arrow: { width: 14, height: 14, marginLeft: 2 },
  shared: { flexDirection: 'row', alignItems: 'center', paddingVertical: 8 },
  sharedTexts: { flex: 1, marginRight: 16 },
  atLeft: { textAlign: 'left' },
  hash: { marginTop: 4, color: color.t2, fontSize: 12, lineHeight: 18 },
});
