/*
 * Describes the protobuf messages exchanged with the hardware wallet in one table, and derives
 * from it both the static types and the functions that encode and decode them. An entry maps a
 * field's name to a scalar type, to the name of another message, or to a one-element array for a
 * repeated field. Field numbers aren't written out but follow from the order of the keys, so the
 * layout of the table is part of the wire format. The device module picks message names by method
 * and chain, and passes the two functions on to the native call.
 */
import { createCodec, type MessageInputOf, type MessageOf } from '@/native/keyStore/kpx/codec';
import { filecoinMessage, utxo } from '@/native/keyStore/kpx/sharedFields';

/** The messages of the hardware wallet. The names `unused...` hold the place of field numbers without a field. */
const schema = {
  'google.protobuf.Any': { type_url: 'string', value: 'bytes' },

  'api.TorviAction': { method: 'string', param: 'google.protobuf.Any' },
  'api.ErrorResponse': { isSuccess: 'bool', error: 'string' },
  'api.CommonResponse': { result: 'string' },
  'api.AddressParam': { chainType: 'string', path: 'string', network: 'string', isSegWit: 'bool' },
  'api.AddressResult': { path: 'string', chainType: 'string', address: 'string' },
  'api.PubKeyParam': { chainType: 'string', path: 'string', network: 'string', isSegWit: 'string' },
  'api.PubKeyResult': { path: 'string', chainType: 'string', pubKey: 'string', derivedMode: 'string' },
  'api.ExternalAddress': { address: 'string', derivedPath: 'string', type: 'string' },
  'api.BitcoinWallet': {
    path: 'string',
    chainType: 'string',
    address: 'string',
    encXPub: 'string',
    externalAddress: 'api.ExternalAddress',
  },
  'api.EosWallet': { chainType: 'string', address: 'string', publicKeys: ['api.EosWallet.PubKeyInfo'] },
  'api.EosWallet.PubKeyInfo': { path: 'string', derivedMode: 'string', publicKey: 'string' },
  'api.ExternalAddressParam': {
    path: 'string',
    chainType: 'string',
    network: 'string',
    segWit: 'string',
    externalIdx: 'int32',
  },

  'common.SignParam': {
    chainType: 'string',
    path: 'string',
    network: 'string',
    input: 'google.protobuf.Any',
    payment: 'string',
    receiver: 'string',
    sender: 'string',
    fee: 'string',
  },

  'btcapi.Utxo': utxo,
  'btcapi.BtcTxExtra': { opReturn: 'string', propertyId: 'int32', feeMode: 'string' },
  'btcapi.BtcTxInput': {
    to: 'string',
    amount: 'int64',
    fee: 'int64',
    changeAddressIndex: 'uint32',
    unspents: ['btcapi.Utxo'],
    segWit: 'string',
    protocol: 'string',
    extra: 'btcapi.BtcTxExtra',
  },
  'btcapi.BtcTxOutput': { signature: 'string', txHash: 'string', wtxHash: 'string' },

  'btcforkapi.Utxo': utxo,
  'btcforkapi.BtcForkTxInput': {
    to: 'string',
    amount: 'int64',
    unspents: ['btcforkapi.Utxo'],
    fee: 'int64',
    changeAddressIndex: 'uint32',
    changeAddress: 'string',
    segWit: 'string',
  },
  'btcforkapi.BtcForkTxOutput': { signature: 'string', txHash: 'string', wtxHash: 'string' },

  'nervosapi.OutPoint': { txHash: 'string', index: 'int32' },
  'nervosapi.Witness': { lock: 'string', inputType: 'string', outputType: 'string' },
  'nervosapi.Script': { args: 'string', codeHash: 'string', hashType: 'string' },
  'nervosapi.CellInput': { previousOutput: 'nervosapi.OutPoint', since: 'string' },
  'nervosapi.CachedCell': {
    capacity: 'int64',
    lock: 'nervosapi.Script',
    outPoint: 'nervosapi.OutPoint',
    derivedPath: 'string',
  },
  'nervosapi.CkbTxInput': {
    inputs: ['nervosapi.CellInput'],
    witnesses: ['nervosapi.Witness'],
    cachedCells: ['nervosapi.CachedCell'],
    txHash: 'string',
  },
  'nervosapi.CkbTxOutput': { txHash: 'string', witnesses: ['string'] },

  'cosmosapi.CosmosTxInput': { data: 'string' },
  'cosmosapi.CosmosTxOutput': { signature: 'string' },

  'deviceapi.AppDownloadReq': { appName: 'string' },
  'deviceapi.AppDownloadRes': { addressRegisterList: ['string'] },
  'deviceapi.AppUpdateReq': { appName: 'string' },
  'deviceapi.AppUpdateRes': { addressRegisterList: ['string'] },
  'deviceapi.CheckUpdateRes': {
    seId: 'string',
    sn: 'string',
    status: 'string',
    sdkMode: 'string',
    availableAppList: ['deviceapi.AvailableAppBean'],
  },
  'deviceapi.AvailableAppBean': {
    appName: 'string',
    appLogo: 'string',
    installedVersion: 'string',
    lastUpdated: 'string',
    latestVersion: 'string',
    installMode: 'string',
  },
  'deviceapi.BindCheckRes': { bindStatus: 'string' },
  'deviceapi.BindAcquireReq': { bindCode: 'string' },
  'deviceapi.BindAcquireRes': { bindResult: 'string' },
  'deviceapi.GetFirmwareVersionRes': { firmwareVersion: 'string' },
  'deviceapi.GetBatteryPowerRes': { batteryPower: 'string' },
  'deviceapi.GetLifeTimeRes': { lifeTime: 'string' },
  'deviceapi.GetBleNameRes': { bleName: 'string' },
  'deviceapi.SetBleNameReq': { bleName: 'string' },

  'eosapi.EosTxInput': { transactions: ['eosapi.EosSignData'] },
  'eosapi.EosSignData': {
    txHex: 'string',
    publicKeys: ['string'],
    chainId: 'string',
    receiver: 'string',
    payment: 'string',
    sender: 'string',
  },
  'eosapi.EosTxOutput': { transMultiSigns: ['eosapi.EosSignResult'] },
  'eosapi.EosSignResult': { hash: 'string', signs: ['string'] },
  'eosapi.EosMessageInput': { data: 'string', pubkey: 'string', isHex: 'bool' },
  'eosapi.EosMessageOutput': { signature: 'string' },

  'ethapi.EthTxInput': {
    nonce: 'string',
    gasPrice: 'string',
    gasLimit: 'string',
    to: 'string',
    value: 'string',
    data: 'string',
    chainId: 'string',
    type: 'string',
    maxFeePerGas: 'string',
    maxPriorityFeePerGas: 'string',
    accessList: ['ethapi.AccessList'],
  },
  'ethapi.AccessList': { address: 'string', storageKeys: ['string'] },
  'ethapi.EthTxOutput': { signature: 'string', txHash: 'string' },
  'ethapi.EthMessageInput': { message: 'string', isPersonalSign: 'bool' },
  'ethapi.EthMessageOutput': { signature: 'string' },

  'filecoinapi.FilecoinTxInput': filecoinMessage,
  'filecoinapi.FilecoinTxOutput': {
    cid: 'string',
    message: 'filecoinapi.FilecoinTxInput',
    signature: 'filecoinapi.Signature',
  },
  'filecoinapi.Signature': { type: 'uint32', data: 'string' },

  'substrateapi.SubstrateRawTxIn': { rawData: 'string' },
  'substrateapi.SubstrateTxOut': { signature: 'string' },

  'tezosapi.TezosTxInput': { rawData: 'string' },
  'tezosapi.TezosTxOutput': { signature: 'string', edsig: 'string', sbytes: 'string' },

  'tronapi.TronTxInput': { unused1: 'string', rawData: 'string' },
  'tronapi.TronTxOutput': { signature: 'string' },
  'tronapi.TronMessageInput': {
    unused1: 'string',
    message: 'string',
    unused3: 'string',
    isHex: 'bool',
    isTronHeader: 'bool',
  },
  'tronapi.TronMessageOutput': { signature: 'string' },
} as const;

/**
 * Taken from the value, so a field added to the table reaches the types below without a second
 * declaration. This relies on the table's `as const`: without it, 'string' and 'int64' would both
 * widen to string, and the types could no longer tell one kind of field from another.
 */
type Schema = typeof schema;
/**
 * The exact keys of the table, so a misspelt name in the device module's method tables, which are
 * checked against this type, fails to compile. A renamed message has to be renamed there too, and
 * in the fields that refer to it.
 */
export type MessageName = keyof Schema;
/**
 * The shape of a decoded answer. For `set_ble_name`, the device module looks up
 * 'api.CommonResponse' as the second name of the codec, so its caller gets an object with the
 * field `result`.
 */
export type Message<Name extends MessageName> = MessageOf<Schema, Name>;
/**
 * The shape of what callers hand over for encoding. For a TRON transaction the third name of the
 * codec is 'tronapi.TronTxInput', which gives the type of the request's `input`. In
 * 'common.SignParam' that field is a 'google.protobuf.Any', so the device module replaces its type
 * with the chain's own.
 */
export type MessageInput<Name extends MessageName> = MessageInputOf<Schema, Name>;

/**
 * Both directions share one table, so a change to a message affects encoding and decoding
 * together. A new field belongs at the end of its message: inserted earlier, it would shift the
 * numbers of those after it, and the device would read them as other fields. In
 * 'tronapi.TronMessageInput', `unused1` and `unused3` take numbers 1 and 3, which leaves `message`
 * with 2, `isHex` with 4 and `isTronHeader` with 5. Without `unused1`, `message` would go out as
 * field 1.
 */
export const { encodeMessage, decodeMessage } = createCodec(schema);
