import { useRef, useState } from 'react';
import { isKusamaAddress, isPolkadotAddress, isUpperCaseEqual } from '@/base/addresses/addresses';
import { fromDecimalToUnit, fromUnitToDecimal } from '@/base/format/numbers';
import { is } from '@/base/is';
import { toBN } from '@/base/math';
import { kusamaClient, polkadotClient } from '@/chains/substrate/client';
import type { TransferPayload } from '@/chains/substrate/payload';
import { useLoader } from '@/features/Common/useLoader';
import { FormNotice, NonTransferable } from '@/features/Transfer/FormNotice';
import { FeePreviewSubstrate } from '@/features/Transfer/fee/FeePreviewSubstrate';
import type { FeeChoice } from '@/features/Transfer/fee/types';
import { calcKusamaEstimateTotal } from '@/features/Transfer/sendAll';
import { TransferLayout } from '@/features/Transfer/TransferLayout';
import { validAmountDecimals } from '@/features/Transfer/transferRules';
import { useLatestState } from '@/features/Transfer/useLatestState';
import { type TransferFormProps, useFillTotal, useTransferForm } from '@/features/Transfer/useTransferForm';
import { t } from '@/i18n/translate';
import type { Amount } from '@/store/models/types';
import { formatMinDeposit } from '@/wallet/senders/substrate';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import { toSubstrateParams } from '@/wallet/signRequest/signParams';
import { askDoublePayment, type PaymentRequest, showSignFlow } from './chainForm';

const chains = {
  KUSAMA: {
    name: 'Kusama',
    isAddress: isKusamaAddress,
    client: kusamaClient,
    signTransaction: signFlowService.kusamaSignTransaction,
  },
  POLKADOT: {
    name: 'Polkadot',
    isAddress: isPolkadotAddress,
    client: polkadotClient,
    signTransaction: signFlowService.polkadotSignTransaction,
  },
};

type Chain = keyof typeof chains;

/** What an account has to hold, in whole coins, as last heard of the wallet server. */
const minDeposits: Record<Chain, string> = { KUSAMA: '0.01', POLKADOT: '0.01' };

const refreshMinDeposit = (chain: Chain, decimal: number): Promise<void> =>
  chains[chain].client.getExistentialDeposit().then(
    (deposit) => {
      minDeposits[chain] = formatMinDeposit(deposit, decimal);
    },
    // The last one known serves.
    () => {},
  );

/** In blocks. */
const LIFETIME = 256;

type ChainState = Pick<
  TransferPayload,
  'era' | 'nonce' | 'blockHash' | 'genesisHash' | 'specVersion' | 'transactionVersion'
>;

interface State {
  /** Of the last estimate, in base units. */
  fee?: Amount;
  tip: Amount;
  /** The receiver that was last asked about. */
  receiver?: { address: string; isActive: boolean };
}

/** Sends the coin of Kusama or Polkadot. */
export function SubstrateForm({ chain, payParams }: TransferFormProps & { chain: Chain }) {
  const { name, isAddress, client, signTransaction } = chains[chain];
  const form = useTransferForm(payParams);
  const { wallet, token, network, fields, now } = form;
  const { address: from } = wallet;
  const { decimal, symbol, address: contractAddress } = token;
  const { state, now: latest, change } = useLatestState<State>(() => ({ tip: '0' }));

  const { onFill, refill } = useFillTotal(form, () => {
    const { fee = 0, tip } = latest();
    return calcKusamaEstimateTotal(form.getToken(), fee, tip, toBaseUnits(minDeposits[chain]));
  });

  const toBaseUnits = (amount: string) => fromUnitToDecimal(amount, decimal).toFixed();

  const nonce = useRef<Promise<number>>(undefined);
  async function estimateFee(): Promise<Amount> {
    const { to, amount } = now();
    nonce.current ??= client.getNonce(from);
    const { partialFee } = await client.paymentInfo({
      to: isAddress(to) ? to : from,
      amount: toBaseUnits(is.numberLike(amount) ? amount : '0'),
      tip: latest().tip,
      nonce: await nonce.current.catch((error) => {
        nonce.current = undefined;
        throw error;
      }),
      chainType: chain,
    });
    if (!is.positiveIntegerLike(partialFee)) throw new Error('please_input_valid_fee');
    return partialFee;
  }

  const isKnown = isAddress(fields.to);
  const amountKey = is.numberLike(fields.amount) && !fields.fillTotalMode ? fields.amount : '';
  useLoader([isKnown ? fields.to : from, amountKey, state.tip].join(' '), {
    load: estimateFee,
    apply: (fee) => change({ fee }),
  });

  const [depositRefresh] = useState(() => refreshMinDeposit(chain, decimal));
  async function isActive(address: string): Promise<boolean> {
    await depositRefresh;
    const { freeBalance, reservedBalance } = await client.getBalance(address);
    const total = toBN(freeBalance).plus(toBN(reservedBalance));
    return !fromDecimalToUnit(total, decimal).lt(toBN(minDeposits[chain]));
  }
  const findReceiver = async (address: string) => ({ address, isActive: await isActive(address) });
  useLoader(isKnown ? fields.to : '', {
    load: () => findReceiver(fields.to),
    apply: (receiver) => change({ receiver }),
  });
  const isReceiverNew = () => latest().receiver?.address === now().to && !latest().receiver?.isActive;

  const findProblem = () => {
    const { to, amount } = now();
    const { fee, tip } = latest();
    if (!isAddress(to)) return t('invalid_address');
    if (isUpperCaseEqual(from, to)) return t('duplicate_address');
    if (!validAmountDecimals(amount, decimal)) {
      return t('amount_decimals_cannot_more_than_$max', { max: decimal });
    }
    if (!is.numberLike(amount) || toBN(amount).lte(0)) return t('invalid_amount');
    // One that has failed to load is asked for again, and checked, before the sheet opens.
    if (fee === undefined) return undefined;
    const cost = toBN(toBaseUnits(amount)).plus(toBN(fee)).plus(toBN(tip));
    if (cost.gt(toBN(form.getToken().balance ?? 0))) return t('$symbol_insufficient_balance', { symbol });
    const minimum = minDeposits[chain];
    if (isReceiverNew() && toBN(amount).lt(toBN(minimum))) {
      return t('$amount_less_than_minimum', { amount: minimum, symbol });
    }
    const { balance = 0, freeBalance = balance, reservedBalance = 0 } = form.getToken();
    const rest = fromDecimalToUnit(toBN(freeBalance).minus(cost), decimal);
    // The chain removes an account that holds less, with all it has; where a part is reserved, the payment fails.
    const mustStay = rest.gt(0) || toBN(reservedBalance).gt(0);
    return mustStay && rest.lt(toBN(minimum)) ? t('capacity_not_enough_for_change') : undefined;
  };

  function getSignFlowParams(state: ChainState): PaymentRequest {
    const { to, amount, memo } = now();
    const { fee, tip } = latest();
    const payment = { address: from, to, amount: toBaseUnits(amount), fee, tip };
    return {
      signParams: toSubstrateParams(chain, { chainId: network.chainId, ...state, ...payment }),
      previewParams: { from, contractAddress, decimal, symbol, memo, fee, tip },
    };
  }

  const request = useRef<PaymentRequest>(undefined);
  const prepare = async () => {
    if (now().fillTotalMode) await form.refreshBalances();
    const [receiver, genesisHash, runtime, nextNonce, { header }, fee] = await Promise.all([
      // Without an answer the receiver counts as one that the chain knows.
      findReceiver(now().to).catch(() => undefined),
      client.getBlockHash(0),
      client.getRuntimeVersion(),
      client.getNonce(from),
      client.getBlock(),
      estimateFee(),
    ]);
    // The signature covers the hash of the block at which its lifetime begins.
    const blockHash = await client.getBlockHash(header.number);
    const { specVersion, transactionVersion } = runtime;
    const era = { current: header.number, period: LIFETIME };
    const payload = { era, nonce: nextNonce, blockHash, genesisHash, specVersion, transactionVersion };
    change({ fee, receiver });
    refill();
    const problem = findProblem();
    if (problem) form.refuse(problem);
    else request.current = getSignFlowParams(payload);
    return !problem;
  };

  const onNext = () =>
    form.next({
      findProblem,
      ask: () => askDoublePayment(form),
      prepare,
      sign: () => showSignFlow(form, signTransaction, request.current),
    });

  const takeTip = ({ tip = '0' }: FeeChoice) => {
    // What Next is preparing was reckoned with the former tip.
    form.edit({});
    change({ tip });
    refill();
  };

  return (
    <TransferLayout
      form={form}
      hideMemo
      onFill={onFill}
      onNext={onNext}
      notice={
        isReceiverNew() ? (
          <FormNotice text={t('inactive_address_need_$num_$symbol', { num: minDeposits[chain], symbol })} />
        ) : null
      }
      fee={
        <FeePreviewSubstrate
          fee={state.fee}
          tip={state.tip}
          selectedAssetToken={token}
          onChangeFee={takeTip}
        />
      }
    >
      <NonTransferable visible={token.transferable === false} chain={name} />
    </TransferLayout>
  );
}
