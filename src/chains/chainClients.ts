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

/** The client of each chain type. Getters, since clients and records import each other in circles. */
export const chainClients = {
  get ETHEREUM() {
    return ethereumClient;
  },
  get BITCOIN() {
    return bitcoinClient;
  },
  get LITECOIN() {
    return litecoinClient;
  },
  get BITCOINCASH() {
    return bitcoinCashClient;
  },
  get EOS() {
    return eosService;
  },
  get COSMOS() {
    return cosmosClient;
  },
  get TRON() {
    return tronClient;
  },
  NERVOS: nervos,
  get KUSAMA() {
    return kusamaClient;
  },
  get POLKADOT() {
    return polkadotClient;
  },
  FILECOIN: filecoin,
  TEZOS: tezos,
};
