/*
 * Lets an EOS account stake for CPU and bandwidth or take stakes back. The content component owns
 * the prices and the stake rows, passes them to the two forms and gives the trade page one refresh
 * function. Refreshing goes in order: prices, account info, then rows. The bars above the forms
 * are drawn from the account info.
 */
import { useRef, useState } from 'react';
import { getBandwidthPrice, getStakedInfo, type Stake } from '@/chains/eos/node';
import { RESOURCE_MANAGEMENT } from '@/chains/eos/resources';
import { t } from '@/i18n/translate';
import type { EosAccountInfo } from '@/store/models/types';
import { Placeholder } from '@/ui';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { getResources } from './figures';
import { ResourceBar } from './ResourceBar';
import { ResourceTradePage } from './ResourceTradePage';
import { StakeForm } from './StakeForm';
import { arrangeRows } from './staking';
import { UnstakeForm } from './UnstakeForm';
import { type EosHolder, updateAccountInfo, useEosAccount } from './useEosAccount';

interface Props {
  walletId?: string;
  action?: string;
}

/**
 * The request asks for the whole list again, longer by this number, and the answer replaces the
 * rows: with 0 shown it asks for 20, with 20 shown for 40.
 */
const MORE_ROWS = 20;

/** What an EOS gives of a resource; 0 where the price is none. */
const perEos = (unit: number, price: number) => (price > 0 ? unit / price : 0);

function Content({ account, action }: Props & { account: EosHolder }) {
  const { wallet, info } = account;
  const [prices, setPrices] = useState({ cpu: 0, net: 0 });
  const [rows, setRows] = useState<Stake[]>([]);
  // Number of the newest row request; an older answer that comes late is ignored, so it can't
  // shorten or reset the list.
  const run = useRef(0);
  // Arranged in each render, from the current account as well as the loaded rows.
  const stakedRows = arrangeRows(account, rows);

  const fetchStakedRows = async () => {
    run.current += 1;
    const own = run.current;
    try {
      const loaded = await getStakedInfo(wallet.address, stakedRows.length + MORE_ROWS);
      if (own === run.current) setRows(loaded);
    } catch {
      // The list stays as it was.
    }
  };
  const refresh = async () => {
    const price = await getBandwidthPrice();
    // At a price of 0.5 for both, one EOS gives 1000 / 0.5 = 2000 of CPU and 1024 / 0.5 = 2048 of
    // net.
    setPrices({ cpu: perEos(1000, price.cpu), net: perEos(1024, price.net) });
    await updateAccountInfo(wallet);
    await fetchStakedRows();
  };

  const { cpu, net } = getResources(info);
  // An account without total resources leaves both weights undefined.
  const { cpuWeight, netWeight }: Partial<EosAccountInfo['totalResources']> = info.totalResources ?? {};
  return (
    <ResourceTradePage
      account={account}
      action={action}
      refresh={refresh}
      tabs={[
        {
          action: 'stake',
          previewType: 'PreviewTransfer',
          renderForm: (ref) => (
            <StakeForm ref={ref} account={account} prices={prices} rate={RESOURCE_MANAGEMENT.rate} />
          ),
        },
        {
          action: 'refund',
          previewType: 'PreviewEOSRefund',
          renderForm: (ref) => (
            <UnstakeForm
              ref={ref}
              account={account}
              prices={prices}
              stakedRows={stakedRows}
              fetchStakedRows={() => void fetchStakedRows()}
            />
          ),
        },
      ]}
    >
      <ResourceBar testID="cpu" title={t('cpu_available')} {...cpu} staked={cpuWeight} />
      <ResourceBar testID="net" title={t('net_available')} {...net} staked={netWeight} />
    </ResourceTradePage>
  );
}

function BandwidthScreen({ walletId, action }: Props) {
  const account = useEosAccount(walletId);
  if (!account) return <Placeholder type="NoData" />;
  // The key discards prices, rows and the request number when the wallet changes, so one account's
  // stakes never appear under another.
  return <Content key={account.wallet.id} account={account} action={action} />;
}

BandwidthScreen.navigationOptions = () => ({ title: t('cpu_and_net') });

/** Stakes EOS for CPU and bandwidth, and takes stakes back. */
export const Bandwidth = withScreenComponent<Props & { walletId: string }>(BandwidthScreen);
