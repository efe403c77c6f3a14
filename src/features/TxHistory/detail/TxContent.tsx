import { Pressable, Text, View } from 'react-native';
import { isOmniToken } from '@/base/addresses/addresses';
import { parseCaip2FromVelmora } from '@/base/caip2';
import { type ChainType, chainTypes, isBitcoinLike, isEthereum, isTron } from '@/base/chainTypes';
import { formatAssetBalance, fromDecimalToUnit } from '@/base/format/numbers';
import { type Numeric, toBN } from '@/base/math';
import { formatMsgType } from '@/chains/cosmos/format';
import { t } from '@/i18n/translate';
import { genWalletId } from '@/store/models/ids';
import { selectNetworksByCaip2 } from '@/store/networks/networkSelectors';
import { selectMainAssetTokenByWallet } from '@/store/tokens/tokenSelectors';
import type { Tx } from '@/store/transactions/transactions';
import { Image } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';
import { toBrowserView } from './explorer';
import { type FeeCoin, formatMinerFee } from './minerFee';
import { AddressDetail, Row, RowValue, Separator, TxBottom, TxTop } from './parts';

interface Props {
  tx: Tx;
  isShare?: boolean;
}

function getFeeCoin({ chainType = chainTypes.ETHEREUM, address = '', decimal, symbol }: Tx): FeeCoin {
  const coin = selectMainAssetTokenByWallet(genWalletId(chainType, address));
  return {
    decimal: coin?.decimal ?? Number(decimal ?? 0),
    symbol: coin?.symbol ?? String(symbol ?? ''),
  };
}

function formatTxAmount({ amount, decimal, symbol, direction, chainType, tokenType }: Tx) {
  if (String(tokenType).toLowerCase().includes('erc721')) {
    return { label: 'Token ID', value: `${symbol} #${amount}` };
  }
  const sign = toBN(amount).isZero() ? '' : direction === 'SEND' ? '-' : '+';
  const value = formatAssetBalance(amount, decimal as number, isBitcoinLike(chainType) ? 8 : 4);
  return { label: 'amount', value: `${sign}${value} ${symbol ?? ''}` };
}

function FeeRows({ tx, isShare }: Props) {
  const coin = getFeeCoin(tx);
  const fee = tx.fee ? formatMinerFee(tx, coin) : undefined;
  const label = isEthereum(tx.chainType) && !tx.gasUsed ? 'estimated_miner_fee' : 'miner_fee';
  const burned = tx.burned as Numeric;
  return (
    <>
      {fee && (
        <Row
          label={label}
          isShare={isShare}
          textComponent={
            <>
              <Text style={styles.text}>{fee.value}</Text>
              {fee.formula ? <Text style={styles.small}>{fee.formula}</Text> : null}
            </>
          }
        />
      )}
      {burned && String(burned) !== '0' ? (
        <Row
          label="tezos_burn_miner_fee"
          isShare={isShare}
          textComponent={
            <Text style={styles.text}>
              {`${fromDecimalToUnit(burned, tx.decimal as number).toFixed()} ${coin.symbol}`}
            </Text>
          }
        />
      ) : null}
    </>
  );
}

function NoteRows({ tx: { chainType, memo, actionName, msgType }, isShare }: Props) {
  if (isTron(chainType) || !(memo || actionName || msgType)) return null;
  return (
    <>
      <Separator />
      {memo ? (
        <Row label="memo" isShare={isShare} textComponent={<RowValue value={memo} isShare={isShare} />} />
      ) : null}
      {actionName ? (
        <Row label="action" textComponent={<Text style={styles.text}>{String(actionName)}</Text>} />
      ) : null}
      {msgType ? (
        <Row
          label="msg_type"
          textComponent={<Text style={styles.text}>{formatMsgType(String(msgType))}</Text>}
        />
      ) : null}
    </>
  );
}

const findNetwork = (chainId: Tx['chainId'], chainType: ChainType) => {
  const caip2 = parseCaip2FromVelmora({ chainId: chainId ?? '', chainType });
  return caip2 ? selectNetworksByCaip2(caip2) : undefined;
};

function TxDetailFooter({ tx, isShare }: Props) {
  const { txHash, chainId, chainType = chainTypes.ETHEREUM, contractAddress } = tx;
  const open = () =>
    toBrowserView({
      network: findNetwork(chainId, chainType),
      txHash,
      isOmni: isOmniToken(contractAddress),
    });
  return (
    <View style={styles.card}>
      <TxBottom txHash={txHash} isShare={isShare} />
      <Pressable
        testID="toBrowser"
        accessibilityRole={isShare ? undefined : 'link'}
        disabled={isShare}
        onPress={open}
        style={styles.browser}
      >
        <Text style={styles.link}>{t('find_detail_info')}</Text>
        <Image source={icon.viewMoreArrow} style={styles.arrow} />
      </Pressable>
    </View>
  );
}

/** All that is known of a transaction of any chain. */
export function TxContent({ tx, isShare = false }: Props) {
  const { label, value } = formatTxAmount(tx);
  const { address, counterparty, direction, chainType } = tx;
  const [from, to] = direction === 'SEND' ? [address, counterparty] : [counterparty, address];
  return (
    <View style={isShare && styles.shared}>
      <TxTop tx={tx} isShare={isShare} />
      <View style={styles.card}>
        <Row label={label} isShare={isShare} textComponent={<Text style={styles.amount}>{value}</Text>} />
      </View>
      <View style={styles.card}>
        <FeeRows tx={tx} isShare={isShare} />
        <AddressDetail from={from} to={to} chainType={chainType} isShare={isShare} />
        <NoteRows tx={tx} isShare={isShare} />
      </View>
      <TxDetailFooter tx={tx} isShare={isShare} />
    </View>
  );
}

const styles = StyleSheet.create({
  shared: {
    width: 335,
    alignSelf: 'center',
    marginVertical: 20,
    borderRadius: 12,
    backgroundColor: color.t9,
  },
  card: {
    marginHorizontal: 12,
    marginBottom: 10,
    paddingHorizontal: 14,
    paddingVertical: 4,
    borderRadius: 8,
    backgroundColor: color.white,
  },
  amount: { color: color.t2, fontSize: 16, lineHeight: 22, fontWeight: '600', textAlign: 'right' },
  text: { color: color.t2, fontSize: 14, lineHeight: 20, textAlign: 'right' },
  small: { marginTop: 2, color: color.t5, fontSize: 11, lineHeight: 16, textAlign: 'right' },
  browser: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end', paddingVertical: 8 },
  link: { color: color.blueText, fontSize: 13, lineHeight: 19 },
  arrow: { width: 14, height: 14, marginLeft: 2 },
});
