// A page made for this wallet alone, which reaches chains through `Velmora`.
const ask = (name, payload) => window.Velmora.callPromisifyAPI(name, payload);

/**
 * Pays 0.05 BTC, given in satoshis. The wallet chooses the coins for this amount and fee rate, and
 * `change` can alter each one before it is handed back as an output to spend. The fee size must
 * come from the same answer, as it belongs to that choice of coins.
 */
const payBitcoin = async (change) => {
  const [from] = await ask('bitcoin.getAccounts');
  const payment = { amount: '5000000', feePrice: '10' };
  const { unspents, feeSize, internalUsed } = await ask('bitcoin.getUnspent', { address: from, ...payment });
  const to = '2N3oefVeg6stiTb5Kh3ozCSkaqmx91FDbsm';
  return ask('bitcoin.sendTransaction', {
    ...{ from, to, ...payment, feeSize, internalUsed },
    outputs: unspents.map(change),
  });
};

async function payCosmos() {
  const [from] = await ask('cosmos.getAccounts');
  const node = await ask('cosmos.getProvider');
  const { account } = await (await fetch(`${node}/cosmos/auth/v1beta1/accounts/${from}`)).json();
  // Account number and sequence are part of what is signed, so they are read from the node for
  // each payment. The amount of 1500000 umuon is 1.5 MUON.
  return ask('cosmos.sendTransaction', {
    ...{ from, accountNumber: account.account_number, sequence: account.sequence },
    ...{ chainId: 'theta-testnet-001', memo: 'a cup' },
    fee: { amount: [{ denom: 'umuon', amount: '5000' }], gas: '200000' },
    msgs: [
      {
        typeUrl: '/cosmos.bank.v1beta1.MsgSend',
        value: {
          fromAddress: from,
          toAddress: 'cosmos1qypqxpq9qcrsszg2pvxq6rs0zqg3yyc5lzv7xu',
          amount: [{ denom: 'umuon', amount: '1500000' }],
        },
      },
    ],
  });
}

async function delegateTezos() {
  const [from] = await ask('tezos.getAccounts');
  const delegate = 'tz1WCd2jm4uSt4vntk4vSuUWoZQGhLcDuR9q';
  // The estimate returns the operations that `makeBytes` then encodes, so the signed bytes match
  // the fee shown. The fee is in millionths: 400 reads as 0.0004 XTZ.
  const { operations, fee } = await ask('tezos.getFee', { address: from, delegate });
  const { bytes, operations: input } = await ask('tezos.makeBytes', operations);
  return ask('tezos.sendTransaction', {
    ...{ from, input, operationBytes: bytes },
    messageHeader: { name: 'delegation', fee: `${fee / 1e6} XTZ` },
    messages: [{ type: 'delegationAddress', value: delegate }],
  });
}

async function askNervos(method, ...params) {
  const node = `http://127.0.0.1:${location.port}/nodes/ckb-10639e0895502b5688a6be8cf69460d7`;
  const answer = await fetch(node, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ jsonrpc: '2.0', id: 1, method, params }),
  });
  const { result, error } = await answer.json();
  // JSON-RPC reports failures in the body, so `fetch` alone wouldn't reject. The thrown object's
  // code and message are what the page shows.
  if (error) throw error;
  return result;
}

/** Spends the first cell that its user was given, and sends the signed transaction by itself. */
async function payNervos() {
  const lock = {
    code_hash: '0x9bd7e06f3ecf4be0f2fcd2188b23f1b9fcc88e5d4b65a8637b17723bbda3cce8',
    hash_type: 'type',
    args: `0x${'c8'.repeat(20)}`,
  };
  // Empty args searched as a prefix match any owner's args under this lock code, so the receiver's
  // own args don't narrow the search.
  const search = { script: { ...lock, args: '0x' }, script_type: 'lock', script_search_mode: 'prefix' };
  const { objects } = await askNervos('get_cells', search, 'asc', '0x1');
  const group = '0xf8de3bb47d055cdf460d93a2a6e1b05f7432f9777c8c474abf4eec1d4aee5d37';
  // The output holds 149.9999 CKB, and whatever the input has beyond that is the fee. Witnesses
  // start empty, and the wallet's answer is what gets sent.
  const signed = await ask('nervos.signTransaction', {
    ...{ version: '0x0', header_deps: [], outputs_data: ['0x'], witnesses: [] },
    cell_deps: [{ out_point: { tx_hash: group, index: '0x0' }, dep_type: 'dep_group' }],
    inputs: [{ previous_output: objects[0].out_point, since: '0x0' }],
    outputs: [{ capacity: `0x${(14_999_990_000).toString(16)}`, lock, type: null }],
  });
  return askNervos('send_transaction', signed);
}

window.serveButtons({
  cosmos: payCosmos,
  tezos: delegateTezos,
  nervos: payNervos,
  bitcoin: () => payBitcoin((coin) => coin),
  // What the coins hold beyond this would go to the miners.
  burn: () => payBitcoin((coin) => ({ ...coin, amount: 5_010_000 })),
});
