import type { UnknownAction } from 'redux';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { captureException } from '@/base/errorReporter';
import { type OneOrMore, toList } from '@/base/lists';
import { genAllowancePendingId, genAssetTokenId, genNextTxId, genWalletId, hyphen } from '@/store/models/ids';
import { flatExt, updateTx } from '@/store/models/txRecords';
import type {
  AssetTokenRecord,
  ChainRecord,
  ContactRecord,
  TxRecord,
  WalletRecord,
} from '@/store/models/types';
import { orm } from '@/store/orm';
import { getTimestamp } from '@/store/serverTime';
import type { Session } from '@/store/session';
import type { DbState, ModelName } from '@/store/tables';
import { getKeptDecimals, getKeptNames } from '@/store/tokens/decimals';
import { getTokenPicture } from '@/store/tokens/picture';
import { selectTxsByWalletId } from '@/store/transactions/txSelectors';

export const CREATE_CHAIN = 'CREATE_CHAIN';
export const UPDATE_CHAIN = 'UPDATE_CHAIN';
export const DELETE_CHAIN = 'DELETE_CHAIN';
export const CREATE_CONTACT = 'CREATE_CONTACT';
export const UPDATE_CONTACT = 'UPDATE_CONTACT';
export const DELETE_CONTACT = 'DELETE_CONTACT';
export const CREATE_ALLOWANCE_PENDING = 'CREATE_AllOWANCE_PENDING';
export const DELETE_ALLOWANCE_PENDING = 'DELETE_AllOWANCE_PENDING';

type WithId<Record> = Partial<Record> & { id: string };

type NewContact = Omit<ContactRecord, 'id'> & { id?: string };

interface AllowanceChange {
  walletAddress: string;
  protocol: string;
  contractAddress: string;
  tx: string;
  operateType: string;
}

/** By action type; each gets the session and the action's payload. */
type Reducers = Record<string, (session: Session, payload: never) => void>;

const isNativeTokenAddress = (address: string) =>
  Object.values(DEFAULT_TOKEN_LIST).some((token) => token?.address === address);

const completeAssetToken = (
  { isDecimalConfirmed: _, isMisnamed: __, ...record }: AssetTokenRecord,
  { AssetToken }: Session,
) => {
  const { chainId, chainType, walletAddress, address } = record;
  const id = genAssetTokenId({ chainId, chainType, walletAddress, tokenAddress: address });
  const stored = AssetToken.withId(id)?.ref;
  return {
    ...record,
    id,
    ...getKeptDecimals(record, stored),
    ...getKeptNames(record, stored),
    walletId: genWalletId(chainType, walletAddress),
    isMain: isNativeTokenAddress(address),
    logo: record.logo || getTokenPicture(record),
  };
};

/** A wallet goes even when what belongs to it cannot be deleted. */
const attempt = (run: () => void) => {
  try {
    run();
  } catch (error) {
    captureException(error);
  }
};

const deleteWallets = (session: Session, payload: { id: OneOrMore<string>; isSwitch?: boolean }) => {
  const { Wallet, AssetToken, Tx } = session;
  for (const walletId of toList(payload.id).filter(Wallet.idExists)) {
    if (!payload.isSwitch) {
      attempt(() => {
        for (const { id } of selectTxsByWalletId(walletId)) if (id) Tx.withId(id)?.delete();
      });
    }
    attempt(() => AssetToken.where('walletId', walletId).delete());
    Wallet.withId(walletId)?.delete();
  }
};

const reducers: Record<ModelName, Reducers> = {
  Chain: {
    [CREATE_CHAIN]: ({ Chain }, row: ChainRecord) => Chain.upsert(row),
    [UPDATE_CHAIN]: ({ Chain }, fields: ChainRecord) => {
      const chain = Chain.withId(fields.id);
      chain?.update({ ...fields, block: { ...chain.ref.block, ...fields.block } });
    },
    [DELETE_CHAIN]: ({ Chain }, { id }: { id: string }) => Chain.withId(id)?.delete(),
  },

  Wallet: {
    CREATE_WALLET: ({ Wallet }, records: OneOrMore<WalletRecord>) => {
      for (const record of toList(records)) {
        Wallet.upsert({ ...record, id: genWalletId(record.chainType, record.address) });
      }
    },
    UPDATE_WALLET: ({ Wallet }, fields: WithId<WalletRecord>) => Wallet.withId(fields.id)?.update(fields),
    DELETE_WALLET: deleteWallets,
    MIGRATE_ACCOUNT: ({ Wallet }, { id, derivedMode }: { id: string; derivedMode: string }) =>
      Wallet.withId(id)?.update({ derivedMode }),
  },

  AssetToken: {
    CREATE_ASSETTOKEN: (session, records: OneOrMore<AssetTokenRecord>) => {
      for (const record of toList(records)) session.AssetToken.upsert(completeAssetToken(record, session));
    },
    UPDATE_ASSETTOKEN: ({ AssetToken }, records: OneOrMore<WithId<AssetTokenRecord>>) => {
      for (const record of toList(records)) AssetToken.withId(record.id)?.update(record);
    },
    FORGET_FIAT_VALUES: ({ AssetToken }) => {
      for (const { id } of AssetToken.all().toRefArray()) AssetToken.withId(id)?.update({ price: undefined });
    },
    DELETE_ASSETTOKEN: ({ AssetToken }, ids: OneOrMore<string>) => {
      for (const id of toList(ids)) AssetToken.withId(id)?.delete();
    },
  },

  Tx: {
    CREATE_TX: ({ Tx }, records: OneOrMore<TxRecord>) => {
      updateTx(
        toList(records),
        (record) => {
          const { caip2 = '', walletAddress = '', txHash, tokenAddress } = record;
          Tx.upsert({
            ...record,
            id: record.id || genNextTxId({ caip2, walletAddress, txHash, tokenAddress }),
          });
        },
        (id) => Tx.withId(id)?.delete(),
        Tx.idExists,
      );
    },
    UPDATE_TX: ({ Tx }, record: WithId<TxRecord>) => Tx.withId(record.id)?.update(flatExt(record)),
    DELETE_TX: ({ Tx }, { id }: { id: OneOrMore<string> }) => {
      for (const txId of toList(id)) Tx.withId(txId)?.delete();
    },
  },

  Contact: {
    [CREATE_CONTACT]: ({ Contact }, records: OneOrMore<NewContact>) => {
      for (const record of toList(records)) {
        Contact.upsert({
          ...record,
          id: record.id || hyphen(record.chainType, record.address),
          description: record.description || '',
          timestamp: record.timestamp || getTimestamp(),
        });
      }
    },
    [UPDATE_CONTACT]: ({ Contact }, fields: WithId<ContactRecord>) =>
      Contact.withId(fields.id)?.update({ ...fields, description: fields.description || '' }),
    [DELETE_CONTACT]: ({ Contact }, contacts: OneOrMore<{ id: string }>) => {
      for (const { id } of toList(contacts)) Contact.withId(id)?.delete();
    },
  },

  AllowancePending: {
    [CREATE_ALLOWANCE_PENDING]: ({ AllowancePending }, records: OneOrMore<AllowanceChange>) => {
      for (const { walletAddress, protocol, contractAddress, tx, operateType } of toList(records)) {
        AllowancePending.upsert({
          id: genAllowancePendingId(walletAddress, protocol, contractAddress),
          timestamp: getTimestamp(),
          tx: tx.toLowerCase(),
          operateType,
        });
      }
    },
    [DELETE_ALLOWANCE_PENDING]: ({ AllowancePending }, { id }: { id: string }) =>
      AllowancePending.withId(id)?.delete(),
  },
};

/** The reducer of the `db` slice. */
export function dbReducer(db: DbState | undefined, action: UnknownAction): DbState {
  const state = db ?? orm.getEmptyState();
  const handlers = Object.values(reducers).flatMap((ofModel) =>
    Object.hasOwn(ofModel, action.type) ? [ofModel[action.type]] : [],
  );
  if (handlers.length === 0) return state;
  const session = orm.session(state);
  for (const handle of handlers) handle?.(session, action.payload as never);
  return session.state;
}
