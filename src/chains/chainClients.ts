import type { WalletChainType } from '@/base/chainTypes';
import { bitcoinCashClient, litecoinClient } from '@/chains/bitcoin/family';
import { bitcoinClient } from '@/chains/bitcoin/walletServer';
import { cosmosClient } from '@/chains/cosmos/client';
import { eosService } from '@/chains/eos/accounts';
import { ethereumClient } from '@/chains/ethereum/client';
import * as filecoin from '@/chains/filecoin/client';
import * as nervos from '@/chains/nervos/client';
import { kusamaClient, polkadotClient } from '@/chains/substrate/client';
import * as tezos from '@/chains/tezos/client';
import { tronClient } from '@/chains/tron/client';

/** The client of each chain type. */
export const chainClients = {
  ETHEREUM: ethereumClient,
  BITCOIN: bitcoinClient,
  LITECOIN: litecoinClient,
  BITCOINCASH: bitcoinCashClient,
  EOS: eosService,
  COSMOS: cosmosClient,
  TRON: tronClient,
  NERVOS: nervos,
  KUSAMA: kusamaClient,
  POLKADOT: polkadotClient,
  FILECOIN: filecoin,
  TEZOS: tezos,
} satisfies Record<WalletChainType, object>;
