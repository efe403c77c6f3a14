import { Interface } from 'ethers';
import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { ADDRESS_ETH } from '@/base/constants';
import { setting } from '@/platform/settings';

/** The contracts that take zkSync's deposits, by the chain id of their Ethereum network. */
export const depositContracts = {
  1: setting('ZKSYNC_CONTRACT', '0xaBEA9132b05A70803a4E85094fD0e1800777fBEF'),
  5: setting('ZKSYNC_GOERLI_CONTRACT', ''),
};

export const isDepositContract = (chainId: number | string, address: string): boolean =>
  Object.entries(depositContracts).some(
    ([chain, contract]) =>
      chain === String(chainId) && contract !== '' && isUpperCaseEqual(contract, address),
  );

export interface Deposit {
  token: string;
  /** In base units. */
  amount: string;
  /** Whose account on zkSync gets it. */
  to: string;
}

const makeAbi = () =>
  new Interface(['function depositETH(address)', 'function depositERC20(address,uint104,address)']);

/** The call of the contract, with the ether that goes along. */
export const encodeDeposit = ({ token, amount, to }: Deposit): { data: string; value: string } =>
  token === ADDRESS_ETH
    ? { data: makeAbi().encodeFunctionData('depositETH', [to]), value: amount }
    : { data: makeAbi().encodeFunctionData('depositERC20', [token, amount, to]), value: '0' };

function decodeCall(data: string) {
  const abi = makeAbi();
  try {
    const call = abi.parseTransaction({ data });
    if (!call) return undefined;
    const { name, args } = call;
    return abi.encodeFunctionData(name, args) === data.toLowerCase() ? { name, args } : undefined;
  } catch {
    return undefined;
  }
}

/** Nothing for another call, and for one that isn't written the way contracts write it. */
export function decodeDeposit(data: string, value: string): Deposit | undefined {
  const call = decodeCall(data);
  if (!call) return undefined;
  const [first = '', amount = '', to = ''] = call.args.map(String);
  if (call.name === 'depositETH') return { token: ADDRESS_ETH, amount: value, to: first };
  return value === '0' ? { token: first, amount, to } : undefined;
}
