/*
 * Describes the tables of the local database and gathers them in `databaseOptions`, with which
 * `realm.ts` opens it. The schemas are built from a few shared property constants. A property
 * refers to another table by using that table's name as its type, and the gathered list holds a
 * schema for each name used so. Schemas without a primary key describe objects that are nested in
 * other rows.
 */
import type { DatabaseOptions, ObjectSchema, PropertySchema } from '@/platform/databaseTypes';
import type { DappRow, NotificationRow } from '@/store/state';

/**
 * These values name the stored tables, and nested types refer to them too. With a changed value
 * the app would look for existing rows under another name.
 */
export const LOCAL_DATA_TABLE = 'LocalData';
export const RECENT_DAPP_TABLE = 'RecentDapps';
export const STAR_DAPP_TABLE = 'StarDapps';
export const NOTIFICATIONS_TABLE_NAME = 'Notifications';
export const META_INFO_TABLE_NAME = 'MetaInfo';
export const NETWORK_TABLE = 'Network';
export const NETWORK_NATIVE_CURRENCY_TABLE = 'networkNativeCurrency';
export const NETWORK_RPC_URL_OBJECT_TABLE = 'networkRpcUrlObject';
export const NETWORK_BLOCK_EXPLORER_TEMPLATE_TABLE = 'networkBlockExplorerTemplate';
export const NETWORK_BLOCK_EXPLORER_TABLE = 'networkBlockExplorer';
export const NETWORK_OMNI_TABLE = 'networkOmni';

const text: PropertySchema = { type: 'string' };
const optionalText: PropertySchema = { type: 'string', isOptional: true };
const optionalInt: PropertySchema = { type: 'int', isOptional: true };
const optionalBool: PropertySchema = { type: 'bool', isOptional: true };
/**
 * A row created without the flag gets false, though the property still admits null.
 */
const falseByDefault: PropertySchema = { ...optionalBool, default: false };
/**
 * Takes a basic type or a table name: `list('string')` gives `{ type: 'string', isList: true }`,
 * while a table name makes a list of nested objects.
 */
const list = (type: string): PropertySchema => ({ type, isList: true });

/**
 * One row per key. `data` is text, so a value of another type has to be serialised before it is
 * written.
 */
const localDataSchema: ObjectSchema = {
  name: LOCAL_DATA_TABLE,
  primaryKey: 'key',
  properties: { key: text, data: text },
};

/**
 * Recent and favourite DApps share this shape. Only `id` is required, so a catalogue entry can be
 * kept as little more than `{ id: '12', time: 5 }`. The id is text, which is why the table
 * functions turn numeric ids into strings before they write or look up a row.
 */
const dappSchema = (name: string): ObjectSchema => ({
  name,
  primaryKey: 'id',
  properties: {
    id: text,
    logo: optionalText,
    host: optionalText,
    name: optionalText,
    url: optionalText,
    time: { type: 'double', isOptional: true },
    chainType: optionalText,
  },
});

export const dappSchemas = [dappSchema(RECENT_DAPP_TABLE), dappSchema(STAR_DAPP_TABLE)];

/**
 * Leaves out `chainType`, the one field without a blank here. It is a single shared object, so
 * copy it before changing anything.
 */
export const defaultRecentDapp: DappRow = { id: '', logo: '', host: '', name: '', url: '', time: 0 };

/**
 * Repeats the properties of `MetaInfoModel` by hand, so a new field belongs in both. Each may be
 * null or absent because the schema marks them all as optional.
 */
export interface MetaInfo {
  mode?: string | null;
  txid?: string | null;
  sender?: string | null;
  receiver?: string | null;
  symbol?: string | null;
  amount?: string | null;
  chainType?: string | null;
  eventIndex?: number | null;
  globalActionSeq?: number | null;
  protocol?: string | null;
  contractAddress?: string | null;
  tokenType?: string | null;
  account?: string | null;
  caip2?: string | null;
  behavior?: string | null;
  link?: string | null;
  alert?: boolean | null;
}

/** The transaction details that a notification embeds. */
export const MetaInfoModel = {
  schema: {
    name: META_INFO_TABLE_NAME,
    properties: {
      mode: optionalText,
      txid: optionalText,
      sender: optionalText,
      receiver: optionalText,
      symbol: optionalText,
      amount: optionalText,
      chainType: optionalText,
      eventIndex: optionalInt,
      globalActionSeq: optionalInt,
      protocol: optionalText,
      contractAddress: optionalText,
      tokenType: optionalText,
      account: optionalText,
      caip2: optionalText,
      behavior: optionalText,
      link: optionalText,
      alert: optionalBool,
    },
  } satisfies ObjectSchema,
  // Returns the very object it was given; its use is the type check at compile time. A later
  // change to the result also changes the argument.
  generate: (record: MetaInfo) => record,
};

/**
 * A notification needs its `id`, `category` and `timestamp`. `metaInfo` names another table as its
 * type, so the two schemas have to be registered together, as `notificationSchemas` does.
 */
export const NotificationsModel = {
  schema: {
    name: NOTIFICATIONS_TABLE_NAME,
    primaryKey: 'id',
    properties: {
      category: text,
      id: text,
      type: optionalText,
      title: optionalText,
      content: optionalText,
      url: optionalText,
      image: optionalText,
      timestamp: { type: 'double' },
      isRead: falseByDefault,
      isOpen: falseByDefault,
      timeRange: list('double'),
      metaInfo: { type: META_INFO_TABLE_NAME, isOptional: true },
      displayGroup: optionalText,
    },
  } satisfies ObjectSchema,
  generate: (record: NotificationRow) => record,
};

export const notificationSchemas: ObjectSchema[] = [NotificationsModel.schema, MetaInfoModel.schema];

/**
 * The first schema is the network itself and the others are its parts. The deepest path runs from
 * `omni` through `blockExplorers` to `template`. `rpcUrls` holds bare addresses, while the two
 * lists of objects can add a `state` to each address.
 */
export const networkSchemas: ObjectSchema[] = [
  {
    name: NETWORK_TABLE,
    primaryKey: 'id',
    properties: {
      id: text,
      isSystem: { type: 'bool' },
      isVisible: optionalBool,
      selectedRpc: text,
      chainId: text,
      chainName: text,
      network: text,
      rpcUrls: list('string'),
      rpcUrlObjs: list(NETWORK_RPC_URL_OBJECT_TABLE),
      customRpcUrlObjs: list(NETWORK_RPC_URL_OBJECT_TABLE),
      blockExplorers: list(NETWORK_BLOCK_EXPLORER_TABLE),
      nativeCurrency: { type: NETWORK_NATIVE_CURRENCY_TABLE },
      iconUrls: list('string'),
      caip2: text,
      category: text,
      chainType: text,
      order: optionalInt,
      omni: { type: NETWORK_OMNI_TABLE },
    },
  },
  {
    name: NETWORK_NATIVE_CURRENCY_TABLE,
    properties: { symbol: text, decimals: { type: 'int' }, logo: optionalText },
  },
  { name: NETWORK_RPC_URL_OBJECT_TABLE, properties: { url: text, state: optionalText } },
  { name: NETWORK_BLOCK_EXPLORER_TEMPLATE_TABLE, properties: { block: text, tx: text, address: text } },
  {
    name: NETWORK_BLOCK_EXPLORER_TABLE,
    properties: {
      name: text,
      url: text,
      standard: text,
      template: { type: NETWORK_BLOCK_EXPLORER_TEMPLATE_TABLE, isOptional: true },
    },
  },
  {
    name: NETWORK_OMNI_TABLE,
    properties: { rpcUrls: list('string'), blockExplorers: list(NETWORK_BLOCK_EXPLORER_TABLE) },
  },
];

/**
 * A table can be used only if its schema is in this list. In Realm, a change to the shape of
 * stored tables also calls for a higher `schemaVersion`.
 */
export const databaseOptions: DatabaseOptions = {
  schema: [localDataSchema, ...dappSchemas, ...notificationSchemas, ...networkSchemas],
  schemaVersion: 2,
};
