import { Interface } from 'ethers/abi';
import { isAddress } from '@/base/chains';
import { t } from '@/i18n/translate';
import { selectExchangeAnswer, selectQuandrelStore } from '@/services/exchange/quandrelStore';
import type { QuandrelState } from '@/store/state';

const ZERO_EX_ORDER =
  '(address makerAddress, address takerAddress, address feeRecipientAddress, address senderAddress, uint256 makerAssetAmount, uint256 takerAssetAmount, uint256 makerFee, uint256 takerFee, uint256 expirationTimeSeconds, uint256 salt, bytes makerAssetData, bytes takerAssetData)';
const RFQ_ORDER =
  '(address takerAddr, address makerAddr, address takerAssetAddr, address makerAssetAddr, uint256 takerAssetAmount, uint256 makerAssetAmount, address receiverAddr, uint256 salt, uint256 deadline, uint256 feeFactor)';

export const contracts = {
  userProxy: new Interface([
    'function toAMM(bytes data) payable',
    'function toRFQ(bytes data) payable',
    'function toPMM(bytes data) payable',
  ]),
  ammWrapper: new Interface([
    'function trade(address,address,address,uint256,uint256,uint256,address,address,uint256,uint256,bytes) payable',
    'function trade((address,address,address,uint256,uint256,address,address,uint256,uint256),uint256,bytes,bytes,address[]) payable',
  ]),
  rfq: new Interface([
    `function fill(${RFQ_ORDER} order, bytes makerSignature, bytes userSignature) payable`,
  ]),
  pmm: new Interface(['function fill(uint256 userSalt, bytes data, bytes userSignature) payable']),
  exchangeV2: new Interface([
    `function fillOrKillOrder(${ZERO_EX_ORDER} order, uint256 takerAssetFillAmount, bytes signature)`,
  ]),
};

export type ContractName = 'AMMWrapper' | 'RFQ' | 'PMM' | 'Quandrel' | 'AllowanceTarget' | 'exchange';

/** Finds a contract's address, or throws. */
export type FindContract = (name: ContractName) => string;

const NAMES: ContractName[] = ['AMMWrapper', 'RFQ', 'PMM', 'Quandrel', 'AllowanceTarget', 'exchange'];

type Book = Record<string, string | undefined>;

const toBook = ({ addressBookV5, exchangeContractAddress }: QuandrelState): Book => ({
  ...addressBookV5,
  exchange: exchangeContractAddress,
});

/** Another text as soon as the exchange names other contracts. */
export function describeContracts(): string {
  const addresses = toBook(selectExchangeAnswer());
  return NAMES.map((name) => addresses[name]?.toLowerCase() ?? '').join();
}

/** The addresses of this moment: a refresh of the configuration must not mix two sets within one order. */
export function readContractAddresses(): FindContract {
  const addresses = toBook(selectQuandrelStore());
  return (name) => {
    const address = addresses[name];
    if (!address || !isAddress(address, 'ETHEREUM') || /^0x0+$/.test(address))
      throw new Error(t('invalid_address'));
    return address.toLowerCase();
  };
}
