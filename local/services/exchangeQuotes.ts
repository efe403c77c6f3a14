/*
 * Answers STOMP subscriptions on a WebSocket with price quotes and, for amounts within the
 * exchange's limits, orders that can be placed. The destination gives the kind, pair, side and
 * amount, and the headers the protocols and whether the relayer pays the gas. A loop per
 * subscription computes a quote, sends it and waits, until its id leaves the shared set of
 * subscriptions. Prices, limits and distortion are read anew in each round, so a change reaches
 * loops that already run. An error thrown by a command or its loop ends the connection with an
 * ERROR frame.
 */
import { FrameImpl, Parser, type StompHeaders } from '@stomp/stompjs';
import type { WebSocket, WebSocketServer } from 'ws';
import { type BigNumber, RoundingMode, toBN } from '@/base/math';
import type { OrderProtocol } from '@/services/exchange/types';
import { findTraded, getPairPrice, getPrice, type TradedToken } from './exchangePrices';
import { makeOrder, type OfferedOrder } from './exchangeRelayer';
import type { Context } from './service';

type World = Pick<Context, 'chains' | 'state'>;

/** What the exchange tells of a pair and an amount. */
export interface Quote {
  /**
   * Units bought for one unit sold, after the fee: at a market price of 2500 and a fee of 50/10000
   * it is 2487.500000000000.
   */
  rate: string;
  marketPrice: number;
  order: (OfferedOrder & { feeDetail: { gasFee: number; stdFee: number } }) | null;
  /**
   * True for a mere rate whatever the amount, so it doesn't imply that there is an order.
   */
  exchangeable: boolean;
  minAmount: string;
  maxAmount: string;
  reason?: string;
}

interface Request {
  kind: 'rate' | 'order' | 'lastOrder';
  /** The token whose amount is given. */
  base: TradedToken;
  quote: TradedToken;
  /** Whether the base is sold. */
  isSelling: boolean;
  amount: string;
  userAddress: string;
  protocols: OrderProtocol[];
  isRelayed: boolean;
}

/** Shares of what is bought, in 1/10000: for the exchange, and for the gas that the relayer pays. */
export const FEES = { standard: 30, gas: 20 };
const WHOLE = 10_000;
/** An order outlives the time to confirm it, so that it can come into a block. */
const SETTLING_SECONDS = 60;
const PUSH_MS = 400;
const HEARTBEAT_MS = 4000;

/**
 * Rounds away what is finer than a base unit in the direction that the caller picks; toFixed(0)
 * keeps large numbers free of exponents, which BigInt can't parse.
 */
const toBaseUnits = (amount: BigNumber, { decimals }: TradedToken, rounding: 'ROUND_UP' | 'ROUND_DOWN') =>
  BigInt(amount.shiftedBy(decimals).toFixed(0, RoundingMode[rounding]));

/**
 * Buying 100 of a token with 6 decimals at a fee of 50 asks for (100 − 0.0000005) × 10000 / 9950,
 * rounded up to 100.502513. Less the fee that is 100.000000435, which rounds to just 100; one base
 * unit less would give 99.999999.
 */
async function offer(world: World, request: Request, feeFactor: number): Promise<OfferedOrder> {
  const { base, quote, isSelling, amount, userAddress, protocols } = request;
  const { exchange } = world.state;
  const typed = toBN(amount);
  const worth = typed.times(getPairPrice(exchange, base.symbol, quote.symbol));
  // Who buys an amount gets just that after the fee.
  const beforeFee = (received: BigNumber) => received.times(WHOLE).div(WHOLE - feeFactor);
  const [sold, bought] = isSelling ? [base, quote] : [quote, base];
  // What is left after the fee is rounded half up.
  const halfUnit = toBN(0.5).shiftedBy(-bought.decimals);
  const protocol = exchange.protocol ?? protocols[0] ?? 'RFQV1';
  return makeOrder(world, {
    protocol,
    userAddress,
    sold: sold.address,
    soldAmount: toBaseUnits(isSelling ? typed : beforeFee(worth), sold, 'ROUND_UP'),
    bought: bought.address,
    boughtAmount: isSelling
      ? toBaseUnits(worth, bought, 'ROUND_DOWN')
      : toBaseUnits(beforeFee(typed.minus(halfUnit)), bought, 'ROUND_UP'),
    feeFactor,
    expirationTimeSeconds: Math.floor(Date.now() / 1000) + exchange.orderSeconds + SETTLING_SECONDS,
  });
}

async function makeQuote(world: World, request: Request): Promise<Quote> {
  const { kind, base, quote, isSelling, amount, isRelayed } = request;
  const { exchange } = world.state;
  const { min, max } = exchange.limits;
  const price = getPrice(exchange, base.symbol);
  // At a price of 2500 dollars and limits of 1 and 100000 dollars, these are 0.0004 and 40.
  // Rounding the least up and the most down keeps both ends inside the limits after they are cut
  // to the token's precision.
  const [minAmount, maxAmount] = [
    toBN(min).div(price).decimalPlaces(base.precision, RoundingMode.ROUND_UP),
    toBN(max).div(price).decimalPlaces(base.precision, RoundingMode.ROUND_DOWN),
  ];
  const [sold, bought] = isSelling ? [base, quote] : [quote, base];
  const marketPrice = getPairPrice(exchange, sold.symbol, bought.symbol);
  const feeDetail = { gasFee: isRelayed ? FEES.gas : 0, stdFee: FEES.standard };
  const feeFactor = feeDetail.gasFee + feeDetail.stdFee;
  const isOffered = kind === 'rate' || (minAmount.lte(amount) && maxAmount.gte(amount));
  const order = kind !== 'rate' && isOffered ? await offer(world, request, feeFactor) : null;
  const answer: Quote = {
    rate: marketPrice.times(1 - feeFactor / WHOLE).toFixed(12),
    marketPrice: marketPrice.toNumber(),
    order: order && { ...order, feeDetail },
    exchangeable: isOffered,
    minAmount: minAmount.toFixed(),
    maxAmount: maxAmount.toFixed(),
    ...(!isOffered && { reason: 'can_not_solve_current_exchange' }),
  };
  return exchange.distort(answer, kind === 'lastOrder');
}

/**
 * Reads for example /user/rate/ETH_USDT/SELL/1.5, which an address of 40 hex digits may follow.
 * The pair is split at its last underscore, and the amount can have neither a sign nor an
 * exponent.
 */
const DESTINATION =
  /^\/user\/(rate|order|lastOrder)\/([^/]+)_([^/_]+)\/(SELL|BUY)\/(\d+(?:\.\d+)?)(?:\/(0x[\da-f]{40}))?$/;

function readRequest({ destination = '', ...headers }: StompHeaders): Request {
  const [, kind, base = '', quote = '', side, amount = '', userAddress = ''] =
    DESTINATION.exec(destination) ?? [];
  if (!kind || (kind !== 'rate' && !userAddress)) throw new Error(`Nothing is at ${destination}`);
  const missing = ['X-QUANDREL-VERSION', 'X-DEVICE-TOKEN'].find((name) => !headers[name]);
  if (missing) throw new Error(`The header ${missing} is missing`);
  return {
    kind: kind as Request['kind'],
    base: findTraded(base),
    quote: findTraded(quote),
    isSelling: side === 'SELL',
    amount,
    userAddress,
    protocols: (headers['X-STRATEGY']?.split(',') ?? []) as OrderProtocol[],
    isRelayed: headers['X-SEND-BY-RELAYER'] === 'true',
  };
}

const wait = (delay: number) => new Promise((resolve) => setTimeout(resolve, delay));

function serve(world: World, socket: WebSocket, loginToken: string): void {
  const { exchange, requiresLogin, tokens } = world.state;
  const subscriptions = new Set<string>();
  let messages = 0;

  // STOMP leaves the headers of CONNECTED unescaped; in other frames a colon or line break in a
  // value has to be escaped.
  const send = (command: string, headers: StompHeaders, body = '') =>
    socket.send(FrameImpl.marshall({ command, headers, body, escapeHeaderValues: command !== 'CONNECTED' }));

  const refuse = (message: string) => {
    send('ERROR', { message });
    socket.close();
  };

  /** New quotes until the client has enough, but a last order only once. */
  async function push(id: string, destination: string, request: Request): Promise<void> {
    subscriptions.add(id);
    while (subscriptions.has(id)) {
      const quote = exchange.isSilent ? undefined : await makeQuote(world, request);
      // Making a quote takes time, in which the client may have unsubscribed or the socket closed,
      // so the id is looked up again before sending.
      if (quote && subscriptions.has(id)) {
        messages += 1;
        const headers = { destination, subscription: id, 'message-id': String(messages) };
        send('MESSAGE', { ...headers, 'content-type': 'application/json' }, JSON.stringify(quote));
        if (request.kind === 'lastOrder') return;
      }
      await wait(PUSH_MS);
    }
  }

  const commands: Record<string, (headers: StompHeaders) => unknown> = {
    CONNECT() {
      if (requiresLogin && !tokens.has(loginToken)) return refuse('Unauthorized');
      send('CONNECTED', { version: '1.2', 'heart-beat': `${HEARTBEAT_MS},${HEARTBEAT_MS}` });
    },
    // The promise lasts as long as the loop, so that a failure in a later round still reaches the
    // catch around the command.
    SUBSCRIBE: (headers) => push(headers.id ?? '', headers.destination ?? '', readRequest(headers)),
    UNSUBSCRIBE: ({ id = '' }) => subscriptions.delete(id),
    DISCONNECT({ receipt = '' }) {
      send('RECEIPT', { 'receipt-id': receipt });
      socket.close();
    },
  };

  const parser = new Parser(
    async (frame) => {
      try {
        const { command, headers } = FrameImpl.fromRawFrame(frame, true);
        await commands[command]?.(headers);
      } catch (error) {
        refuse((error as Error).message);
      }
    },
    () => undefined,
  );
  const heartbeat = setInterval(() => socket.send('\n'), HEARTBEAT_MS);
  // A Buffer can be a view of a larger shared memory pool; the copy makes its buffer hold just
  // this message.
  socket.on('message', (data: Buffer) => parser.parseChunk(new Uint8Array(data).buffer));
  socket.on('close', () => {
    clearInterval(heartbeat);
    subscriptions.clear();
  });
}

/** Pushes rates and orders over STOMP. */
export const attachQuotes =
  (world: World) =>
  (clients: WebSocketServer): void => {
    clients.on('connection', (socket, { url = '' }) => {
      const login = new URL(url, 'http://local').searchParams.get('Authorization') ?? '';
      serve(world, socket, login.replace('Token ', ''));
    });
  };
