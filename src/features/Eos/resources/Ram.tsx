/*
 * Trades RAM for EOS and back, with one price in bytes per EOS behind both directions. Content
 * fetches the price and passes it to the form of the open tab, which needs it for the estimate and
 * for the payload. Each form gives its check and build steps to useResourceForm, and
 * ResourceTradePage reaches them through the ref that it hands to renderForm. While the price is
 * still 0, a dash stands in for the current price and for the estimate of a typed amount.
 */
import { type Ref, useRef, useState } from 'react';
import { Text, View } from 'react-native';
import { formatAmount, formatAssetBalance } from '@/base/format/numbers';
import { getRamPrice } from '@/chains/eos/node';
import type { ReceiverInputHandle } from '@/features/Exchange/parts/ReceiverAddressInput';
import { t } from '@/i18n/translate';
import { Placeholder } from '@/ui';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { EOS_PRECISION, isValidAccountName, isValidAmount, readAmount } from './amounts';
import { EosAccountField } from './EosAccountField';
import { fieldStyles } from './fieldStyles';
import { getFreeRam, getResources } from './figures';
import { RamAmountInput } from './ResourceAmountInput';
import { ResourceBar } from './ResourceBar';
import { ResourceTradePage } from './ResourceTradePage';
import { checkSoldBytes, getBuyPayload, getSellPayload, type Purchase } from './ramTrade';
import { type ResourceFormHandle, useResourceForm } from './resourceForm';
import { formatRam } from './units';
import { type EosHolder, updateAccountInfo, useEosAccount } from './useEosAccount';

/**
 * getRamPrice is read as EOS for this many bytes, whereas the forms count in bytes per EOS;
 * dividing by either price gives the other.
 */
const KIB = 1024;

interface FormProps {
  ref?: Ref<ResourceFormHandle>;
  account: EosHolder;
  /** Bytes per EOS; 0 until it is known. */
  price: number;
}

/**
 * Spends EOS up to the token balance. The RAM may go to another account, which is why the receiver
 * is a field of its own here and fixed in the selling form.
 */
export function RamBuyForm({ ref, account, price }: FormProps) {
  const { wallet, token, network } = account;
  const [amount, setAmount] = useState('');
  const field = useRef<ReceiverInputHandle>(null);

  useResourceForm<Purchase>(ref, {
    async check() {
      // Its return value is dropped, so only a throw can stop the check at this point. Coming
      // first, it reports a bad amount before the receiver is looked at.
      isValidAmount(amount, token.balance, EOS_PRECISION);
      // The name is taken from the field at the moment of the check; this form keeps no copy of it
      // in its state.
      const receiver = (await field.current?.settle()) ?? '';
      await isValidAccountName(receiver);
      return { amount: readAmount(amount), receiver };
    },
    build: (purchase) => getBuyPayload(account, price, purchase),
  });

  return (
    <View>
      <RamAmountInput
        testID="ramAmount"
        isSell={false}
        price={price}
        label={t('buy_amount')}
        placeholder={t('input_$symbol_amount', { symbol: 'EOS' })}
        balance={`${t('balance')}: ${formatAssetBalance(token.balance, token.decimal, 4)} ${token.symbol}`}
        amount={amount}
        onChange={setAmount}
      />
      <EosAccountField ref={field} testID="eosReceiver" chainId={network.chainId} account={wallet.address} />
      <Text style={[fieldStyles.note, { marginTop: 8 }]}>{`• ${t('support_other_receiver')}`}</Text>
    </View>
  );
}

export function RamSellForm({ ref, account, price }: FormProps) {
  const { wallet, network, info } = account;
  // In bytes, and the upper limit for a sale. The balance line shows it twice, as an exact count
  // and in a rounded-up unit from formatRam.
  const free = getFreeRam(info);
  const [amount, setAmount] = useState('');

  // What checkSoldBytes returns goes to build unchanged, so the value that was checked is the
  // value that is sold.
  useResourceForm<string>(ref, {
    check: async () => checkSoldBytes(amount, free),
    build: (bytes) => getSellPayload(account, price, bytes),
  });

  return (
    <View>
      <RamAmountInput
        testID="ramAmount"
        isSell
        price={price}
        label={t('sell_amount')}
        placeholder={t('input_ram_amount')}
        balance={`${t('balance')}: ${free} bytes\n≈ ${formatRam(free)}`}
        amount={amount}
        onChange={setAmount}
      />
      <EosAccountField chainId={network.chainId} account={wallet.address} editable={false} />
    </View>
  );
}

interface Props {
  walletId?: string;
  action?: string;
}

function Content({ account, action }: Props & { account: EosHolder }) {
  const { wallet, token, info } = account;
  // 0 stands for a price that is not known yet, and the code that divides by it or shows it tests
  // for that first.
  const [price, setPrice] = useState(0);

  // The price is set before the account info is requested, so it stays even if that second request
  // fails. A rejection is passed on to ResourceTradePage, which catches it.
  const refresh = async () => {
    const ofKib = await getRamPrice();
    // A price of 0 would make the quotient infinite, so it is ignored and the former price stays.
    // With 0.05 EOS per KiB, the state becomes 1024 / 0.05 = 20480 bytes per EOS.
    if (ofKib > 0) setPrice(KIB / ofKib);
    await updateAccountInfo(wallet);
  };

  // Turns the state back into EOS per KiB: 1024 / 20480 = 0.05.
  const currentPrice = price > 0 ? formatAmount(KIB / price, 4) : '-';
  return (
    <ResourceTradePage
      account={account}
      action={action}
      refresh={refresh}
      tabs={[
        {
          action: 'buy',
          previewType: 'PreviewEOSRam',
          // The price goes in as a prop on each render, so a form that is already open picks it up
          // once it arrives.
          renderForm: (ref) => <RamBuyForm ref={ref} account={account} price={price} />,
        },
        {
          action: 'sell',
          previewType: 'PreviewEOSRam',
          renderForm: (ref) => <RamSellForm ref={ref} account={account} price={price} />,
        },
      ]}
    >
      <ResourceBar testID="ram" title={t('ram_available')} {...getResources(info).ram} />
      <View style={[fieldStyles.header, { paddingVertical: 8 }]}>
        <Text style={fieldStyles.label}>{t('current_price')}</Text>
        <Text testID="ramPrice" style={fieldStyles.aside}>{`${currentPrice} ${token.symbol} / KB`}</Text>
      </View>
    </ResourceTradePage>
  );
}

function RamScreen({ walletId, action }: Props) {
  const account = useEosAccount(walletId);
  if (!account) return <Placeholder type="NoData" />;
  // A change of wallet remounts the page, which drops typed amounts and the old price and runs the
  // first refresh again.
  return <Content key={account.wallet.id} account={account} action={action} />;
}

RamScreen.navigationOptions = () => ({ title: t('ram') });

/** Buys RAM with EOS, and sells the account's own. */
export const Ram = withScreenComponent<Props & { walletId: string }>(RamScreen);
