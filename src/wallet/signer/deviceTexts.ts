import { toChecksumAddress } from '@/base/addresses/addresses';
import { cashPrefix } from '@/base/addresses/cashAddress';
import { isBitcoinCash } from '@/base/chainTypes';
import { formatFeeValue } from '@/base/format/fees';
import type { Numeric } from '@/base/math';
import { formatFeeRange, isEIP1559Tx } from '@/chains/fees/eip1559';
import { isOptimistic } from '@/chains/fees/optimism';
import { nameText } from '@/i18n/fixedTexts';
import { selectFeeGearsByChain } from '@/store/localData/globalSelectors';
import {
  type Deed,
  type Facts,
  findReceivers,
  formatAmount,
  formatFeeLimit,
  formatPayment,
  isUnlimited,
  type Message,
  type Right,
} from './facts/facts';
import { readFacts } from './facts/readFacts';
import type { SealedOf } from './sealed';

/** What the hardware wallet shows on its own screen for the user to confirm. */
export interface HWDisplayTexts {
  payment: string;
  receiver: string;
  sender: string;
  fee: string;
}

function describeRight(right: Right): string {
  const { asset, amount, change, isEnd } = right;
  if (isEnd) return `approve 0 ${asset.symbol}`;
  if (amount === undefined) return `approve all ${asset.symbol}`;
  const text = isUnlimited(right) ? 'unlimited' : formatAmount(asset, amount);
  return `${change ? `${change} approval by` : 'approve'} ${text} ${asset.symbol}`;
}

const RECEIVER = / to: (0x[\da-f]{40})/i;

/** Of all messages but those for zkSync the device says in its own words what they are. */
function describeMessage({ text, warning }: Message): string {
  if (!warning || warning === 'sign_account_key_warning') return '';
  const lines = text.trim().split('\n');
  if (warning === 'sign_zksync_payment_warning') {
    const orders = lines.filter((line) => RECEIVER.test(line));
    return orders.map((line) => line.replace(/ to: .*/, '').trim()).join(' + ');
  }
  const [line = ''] = lines;
  return /zkSync/i.test(line) ? line : 'new zkSync key';
}

/** An order for zkSync is a text that names its receivers and fees. */
function readZksyncOrder(deeds: Deed[]): { receivers: string[]; fee?: string } {
  const order = deeds.find(
    (deed) => deed.kind === 'message' && deed.warning === 'sign_zksync_payment_warning',
  ) as Message | undefined;
  const lines = order?.text.split('\n') ?? [];
  const find = (wanted: RegExp) => lines.flatMap((line) => wanted.exec(line)?.[1] ?? []);
  return { receivers: find(RECEIVER), fee: find(/^Fee: (.+)$/i).join(' + ') || undefined };
}

function describeDeed(deed: Deed): string {
  switch (deed.kind) {
    case 'payment':
      return formatPayment(deed);
    case 'right':
      return describeRight(deed);
    case 'trade':
      return [deed.sold, deed.bought]
        .flatMap((goods) => goods.map(formatPayment).join(' + ') || [])
        .join(' for ');
    case 'action':
      return nameText(deed.name);
    case 'message':
      return describeMessage(deed);
    default:
      return '';
  }
}

function describeFee(sealed: SealedOf, { fee }: Facts, shownFee?: Numeric): string {
  if (!fee) return '';
  const { symbol, decimal } = fee.asset;
  // What contracts may burn at most is hardly ever burnt.
  if (sealed.chainType === 'TRON') return `0 ~ ${formatFeeLimit(fee)}`;
  // The signature doesn't fix what publishing the transaction costs.
  if (shownFee && 'chainId' in sealed.input && isOptimistic(sealed.chainType, sealed.input.chainId)) {
    return formatFeeValue({ value: shownFee, decimal: decimal ?? 0, symbol });
  }
  if (sealed.kind === 'transaction' && sealed.chainType === 'ETHEREUM' && isEIP1559Tx(sealed.input)) {
    const { chainId, gasLimit: gas, maxFeePerGas, maxPriorityFeePerGas } = sealed.input;
    const baseFeePerGas = selectFeeGearsByChain('ETHEREUM', chainId)?.baseFeePerGas ?? '0';
    const range = { gas, baseFeePerGas, maxFeePerGas, maxPriorityFeePerGas };
    return formatFeeRange({ ...range, symbol, decimal: decimal ?? 0, fiatSymbol: '', price: 0 }).tokenFee;
  }
  return formatFeeValue({ value: fee.amount, decimal: decimal ?? 0, symbol });
}

/** The same facts as on the phone's screen, each on the one line that the device has for it. */
export async function formatHWSignPreviewParams(
  sealed: SealedOf,
  shownFee?: Numeric,
): Promise<HWDisplayTexts> {
  const { chainType, request } = sealed;
  const facts = await readFacts(sealed);
  const contracts = facts.deeds.flatMap((deed) => (deed.kind === 'call' ? (deed.contract ?? []) : []));
  const order = readZksyncOrder(facts.deeds);
  const ordered = order.receivers.map((receiver) => toChecksumAddress(receiver, chainType));
  const found = ordered.length > 0 ? ordered : findReceivers(facts);
  // As the phone's sheet writes them.
  const receivers = isBitcoinCash(chainType) ? found.map(cashPrefix) : found;
  return {
    payment: facts.deeds.map(describeDeed).filter(Boolean).join(' + '),
    receiver: (receivers.length > 0 ? receivers : contracts).join(', '),
    sender: toChecksumAddress(request.address, chainType),
    fee: order.fee ?? describeFee(sealed, facts, shownFee),
  };
}
