import { useEffect, useState } from 'react';
import { doNothing } from '@/base/errorReporter';
import type { Numeric } from '@/base/math';
import { forgetOrders } from '@/features/Exchange/orders/signing/heldOrders';
import { calcFeeInTakerToken } from '@/features/Exchange/rules/orderMath';
import { StepLayout } from '@/features/SignFlow/steps/StepFrame';
import { quandrelApi } from '@/services/exchange/quandrelApi';
import type { OrderRecord } from '@/services/exchange/types';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { updateSourceDataTokenBalance } from '@/wallet/tokens/refresh';
import { Header } from './headers';
import { OrderStatus } from './OrderStatus';
import { formatBoughtAmount, formatFee, getOrderAmounts, type OrderOfPair } from './orderAmounts';
import { isInProgress, isSuccess } from './orderStatuses';
import { ExchangeFee, ExchangeRate, ExchangeToken } from './rows';

interface Props extends OrderOfPair {
  executeTxHash: string;
  rate: Numeric;
  /** Milliseconds between two questions. */
  requestInterval?: number;
  handleClose: () => void;
}

const BALANCE_DELAY = 500;

interface Progress {
  status: string;
  record?: OrderRecord;
}

/** Asks for the order's state until that is final or the view has gone. */
function useOrderProgress(executeTxHash: string, interval: number): Progress {
  const [progress, setProgress] = useState<Progress>({ status: 'unbroadcast' });

  useEffect(() => {
    let isGone = false;
    let timer: ReturnType<typeof setTimeout>;
    let held = 'unbroadcast';

    const ask = async () => {
      const { status, order: record } = await quandrelApi.getOrderState(executeTxHash).catch(() => NO_ANSWER);
      if (isGone) return;
      if (status && record) {
        held = status;
        setProgress({ status, record });
      }
      if (isInProgress(held)) timer = setTimeout(ask, interval);
      else if (isSuccess(held)) {
        void forgetOrders([executeTxHash]);
        setTimeout(refreshBalances, BALANCE_DELAY);
      }
    };
    if (executeTxHash) void ask();
    return () => {
      isGone = true;
      clearTimeout(timer);
    };
  }, [executeTxHash, interval]);

  return progress;
}

const NO_ANSWER: Awaited<ReturnType<typeof quandrelApi.getOrderState>> = {};

/** Also when the view has gone: the money has moved. */
const refreshBalances = () => void updateSourceDataTokenBalance(selectCurrentWallet()).catch(doNothing);

/** A placed order on its way to the chain. */
export function OrderStateModal(props: Props) {
  const { executeTxHash, order, makerToken, takerToken, handleClose } = props;
  const { status, record } = useOrderProgress(executeTxHash, props.requestInterval || 3000);
  const amounts = getOrderAmounts(props);
  const fee = formatFee(
    record?.feeTokenAmountUnit ?? calcFeeInTakerToken(order, takerToken.decimal),
    takerToken,
  );
  return (
    <StepLayout header={<Header onClose={handleClose} />}>
      <ExchangeToken
        makerTokenAmount={String(record?.fromTokenAmountUnit ?? amounts.sold)}
        makerTokenSymbol={makerToken.symbol}
        takerTokenAmount={
          record?.actualTokenUnit === undefined
            ? amounts.received
            : formatBoughtAmount(record.actualTokenUnit, props)
        }
        takerTokenSymbol={takerToken.symbol}
        minTakerTokenAmount={amounts.minimalReceived}
        orderProtocol={order.protocol}
        slippage={props.slippage}
      />
      <ExchangeRate
        makerTokenSymbol={makerToken.symbol}
        takerTokenSymbol={takerToken.symbol}
        rate={props.rate}
      />
      <ExchangeFee fee={`${fee} ${takerToken.symbol}`} />
      <OrderStatus status={status} finishedTimestamp={record?.finishedTimestamp} />
    </StepLayout>
  );
}
