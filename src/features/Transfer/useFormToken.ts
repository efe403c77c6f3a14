import { useEffect, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { isTron } from '@/base/chainTypes';
import type { AssetTokenRecord, NetworkRecord, WalletRecord } from '@/store/models/types';
import type { RootState } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { useNativeToken } from '@/store/storeHooks';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { confirmDecimal, isDecimalListed } from '@/wallet/tokens/contractDecimals';
import { updateBatchAssetTokenBalanceChunk } from '@/wallet/tokens/tokenActions';
import { updateTronAccount } from '@/wallet/tokens/tronAccount';

/**
 * What is typed, shown and signed are amounts in the same unit, whatever the store learns meanwhile. Only the form's
 * own question to the token's contract changes it, before anything can be signed.
 */
function useUnit(given: AssetTokenRecord, network: NetworkRecord) {
  const [asked] = useState(() => selectAssetTokenById(given.id) ?? given);
  const [unit, setUnit] = useState({
    decimal: asked.decimal,
    isUnitOpen: isDecimalListed(asked),
    isUnitDisputed: false,
  });
  useEffect(() => {
    if (!isDecimalListed(asked)) return;
    confirmDecimal(asked, network).then(
      (decimal) => setUnit({ decimal, isUnitOpen: false, isUnitDisputed: false }),
      () => setUnit({ decimal: asked.decimal, isUnitOpen: false, isUnitDisputed: true }),
    );
  }, [asked, network]);
  return unit;
}

/** The token that a form sends, as the store holds it, with balances that are read anew when the form opens. */
export function useFormToken(given: AssetTokenRecord, wallet: WalletRecord, network: NetworkRecord) {
  const { decimal, ...unit } = useUnit(given, network);
  const withDecimal = (found: AssetTokenRecord | null): AssetTokenRecord => {
    const current = found ?? given;
    return current.decimal === decimal ? current : { ...current, decimal };
  };
  const token = withDecimal(useSelector((state: RootState) => selectAssetTokenById(state, given.id)));
  const mainToken = useNativeToken(wallet, network) ?? undefined;

  const refreshBalances = async () => {
    const tokens = mainToken && mainToken.id !== token.id ? [token, mainToken] : [token];
    await Promise.all([
      dispatch(updateBatchAssetTokenBalanceChunk(tokens)),
      isTron(wallet.chainType) && updateTronAccount(wallet.address),
    ]);
  };
  const refreshFirst = useRef(refreshBalances);
  useEffect(() => void refreshFirst.current().catch(() => {}), []);

  return {
    /** As the store held it when the form was drawn. */
    token,
    /** As the store holds it now. */
    getToken: () => withDecimal(selectAssetTokenById(given.id)),
    /** The coin that fees are paid in. */
    mainToken,
    /** The same as the store holds it now. */
    getMainToken: () => (mainToken && selectAssetTokenById(mainToken.id)) ?? mainToken,
    /** Reads what the account can spend. */
    refreshBalances,
    /** `isUnitOpen`: the token's contract has yet to say what the amounts mean. */
    ...unit,
  };
}
