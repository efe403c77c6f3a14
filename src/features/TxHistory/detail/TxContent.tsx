/*
 * Lays out a transaction of any chain from the fields of its record: amount, fee, the two
 * addresses, notes and a link to the explorer. Records differ much in what they carry, so helpers
 * first fill the gaps for symbol and decimals from the stored token, the network's coin or the
 * defaults. The row components then print what is there and leave out the rest. No request is made
 * and no state is kept here; everything is worked out anew at each render.
 */
import { Text } from 'react-native';
import { isOmniToken } from '@/base/addresses/addresses';
import { parseCaip2FromVelmora } from '@/base/caip2';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { chainTypes, findByChain, isBitcoinLike, isEos, isEthereum, isTron } from '@/base/chainTypes';
import { formatAssetBalance, fromDecimalToUnit } from '@/base/format/numbers';
import { formatMsgType } from '@/chains/cosmos/format';
import { readQuantity } from '@/chains/eos/node';
import { genAssetTokenId, genWalletId } from '@/store/models/ids';
import type { NetworkRecord } from '@/store/models/types';
import { selectNetworksByCaip2 } from '@/store/networks/networkSelectors';
import { selectAssetTokenById, selectMainAssetTokenByWallet } from '@/store/tokens/tokenSelectors';
import type { Tx } from '@/store/transactions/txRecord';
import { color, StyleSheet } from '@/ui/style';
import { AmountRow, DetailCard, DetailContent, TxLinkCard } from './cards';
import { getBlockBrowser, toBrowserView } from './explorer';
import { type FeeCoin, formatMinerFee } from './minerFee';
import { AddressDetail, Row, RowValue, Separator, type TxLabel, TxTop } from './parts';
import { getAmountSign } from './txTexts';

interface Props {
  tx: Tx;
  isShare?: boolean;
}

/** The network of the transaction, which need not be the wallet's current one. */
function findNetwork({ chainId, chainType = chainTypes.ETHEREUM }: Tx): NetworkRecord | undefined {
  // A record without a chain type is taken as Ethereum. Where no CAIP-2 id comes of the pair,
  // there is no network, and the callers below have to do without.
  const caip2 = parseCaip2FromVelmora({ chainId: chainId ?? '', chainType });
  return caip2 ? selectNetworksByCaip2(caip2) : undefined;
}

/** The coin of that network, in which its fees are paid too. */
function getCoin(tx: Tx): FeeCoin {
  const { chainType = chainTypes.ETHEREUM, address = '' } = tx;
  const coin = findNetwork(tx)?.nativeCurrency;
  // Networks call the field `decimals`, while tokens and the fee formatter use `decimal`, so it is
  // renamed here.
  if (coin) return { symbol: coin.symbol, decimal: coin.decimals };
  // For a network that is unknown or has no coin: the main token of the account, then the default
  // token of the chain type, and at last the one of Ethereum.
  return (
    selectMainAssetTokenByWallet(genWalletId(chainType, address)) ??
    findByChain(DEFAULT_TOKEN_LIST, chainType) ??
    DEFAULT_TOKEN_LIST.ETHEREUM
  );
}

/** Many records name their token by its address alone, or none where the chain's coin was moved. */
function getToken(tx: Tx) {
  const { chainId, chainType = chainTypes.ETHEREUM, address = '', contractAddress, unit } = tx;
  // With a contract the token is looked up under the account that owns the record; without one the
  // chain's coin was moved.
  const token = contractAddress
    ? selectAssetTokenById(
        genAssetTokenId({ chainId, chainType, walletAddress: address, tokenAddress: contractAddress }),
      )
    : getCoin(tx);
  // The record's own values win. `??` lets a decimal of 0 stand, while `||` also passes over an
  // empty symbol. A record with only the unit "abc" ends up with "ABC" and 0 decimals if no token
  // is found.
  return {
    decimal: Number(tx.decimal ?? token?.decimal ?? 0),
    symbol: String(tx.symbol || token?.symbol || String(unit ?? '').toUpperCase()),
  };
}

function formatTxAmount(tx: Tx): { label: TxLabel; value: string } {
  const { amount, chainType, tokenType } = tx;
  const { decimal, symbol } = getToken(tx);
  // The amount field of an NFT is printed as its token id, so neither decimals nor a sign apply:
  // symbol ABC and amount 42 give "ABC #42". The test looks for a part of the type's name in any
  // case of letters.
  if (String(tokenType).toLowerCase().includes('erc721')) {
    return { label: 'Token ID', value: `${symbol} #${amount}` };
  }
  // EOS tells of assets, such as "1.0000 EOS".
  const units = isEos(chainType) ? readQuantity(amount) : amount;
  // The sign is taken from the raw units and not from the formatted text; missing units count as
  // 0.
  const sign = getAmountSign(tx, units ?? 0);
  const value = formatAssetBalance(units, decimal, isBitcoinLike(chainType) ? 8 : 4);
  return { label: 'amount', value: `${sign}${value} ${symbol}` };
}

function FeeRows({ tx, isShare }: Props) {
  const coin = getCoin(tx);
  const fee = tx.fee ? formatMinerFee(tx, coin) : undefined;
  // On Ethereum chains the fee is an estimate until the record tells the gas used. Other chains
  // get the plain label in any case.
  const label = isEthereum(tx.chainType) && !tx.gasUsed ? 'estimated_miner_fee' : 'miner_fee';
  // May be a number or a text. The number 0 fails the first test below and the text "0" the
  // second, so neither gives a row.
  const { burned } = tx;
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
              {`${fromDecimalToUnit(burned, tx.decimal).toFixed()} ${coin.symbol}`}
            </Text>
          }
        />
      ) : null}
    </>
  );
}

function NoteRows({ tx: { chainType, memo, actionName, msgType }, isShare }: Props) {
  // The separator belongs to the notes, so with nothing to note, and for Tron in general, it must
  // vanish together with them.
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

function TxDetailFooter({ tx, isShare }: Props) {
  const { txHash, contractAddress } = tx;
  // The explorer is looked up with the transaction's own network, and Omni tokens are flagged
  // because the choice of the page takes that into account.
  const page = { network: findNetwork(tx), txHash, isOmni: isOmniToken(contractAddress) };
  // A network of the user's own can be without one.
  const hasExplorer = Boolean(getBlockBrowser(page.network, page.isOmni)?.url);
  // Undefined tells the card that there is no page to open.
  const open = hasExplorer ? () => toBrowserView(page) : undefined;
  return <TxLinkCard txHash={txHash} isShare={isShare} open={open} />;
}

/** All that is known of a transaction of any chain. */
export function TxContent({ tx, isShare = false }: Props) {
  const { label, value } = formatTxAmount(tx);
  const { address, counterparty, direction, chainType } = tx;
  // Only "SEND" puts the account first. Any other direction, and a missing one too, reads as
  // coming from the counterparty.
  const [from, to] = direction === 'SEND' ? [address, counterparty] : [counterparty, address];
  return (
    <DetailContent isShare={isShare}>
      <TxTop tx={tx} isShare={isShare} />
      <DetailCard>
        <AmountRow label={label} value={value} isShare={isShare} />
      </DetailCard>
      <DetailCard>
        <FeeRows tx={tx} isShare={isShare} />
        <AddressDetail from={from} to={to} chainType={chainType} isShare={isShare} />
        <NoteRows tx={tx} isShare={isShare} />
      </DetailCard>
      <TxDetailFooter tx={tx} isShare={isShare} />
    </DetailContent>
  );
}

const styles = StyleSheet.create({
  text: { color: color.t2, fontSize: 14, lineHeight: 20, textAlign: 'right' },
  small: { marginTop: 2, color: color.t4, fontSize: 11, lineHeight: 16, textAlign: 'right' },
});
