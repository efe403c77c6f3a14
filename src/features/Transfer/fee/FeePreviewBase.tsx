import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { ADDRESS_ATOM_TESTNET } from '@/base/constants';
import { doNothing } from '@/base/errorReporter';
import { type Numeric, toBN } from '@/base/math';
import { withTimeout } from '@/base/withTimeout';
import { fetchFeeGears } from '@/chains/fees/fetchFeeGears';
import { tt } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { isLoginRefused } from '@/services/login/login';
import type { AssetTokenRecord, FeeGear, FeeGears } from '@/store/models/types';
import type { RootState } from '@/store/state';
import { selectMainAssetTokenByWallet } from '@/store/tokens/tokenSelectors';
import { NavigationService } from '@/ui/navigation/NavigationService';
import type { NavTarget } from '@/ui/navigation/navTarget';
import { FeePreview } from './FeePreview';
import { FeeSingle } from './FeeSingle';
import type {
  FeeChoice,
  FeeOptions,
  FeePreviewHandle,
  FeeSnapshot,
  GearPreviewProps,
  GearSettingParams,
} from './types';
import { useFeeTexts } from './useFeeTexts';

/** So long the network's fee counts as that of now. */
const FRESH = 60_000;
/** How long a fee that is known already waits for a later one. */
const PATIENCE = 3000;

/** The choice that holds now, with the form's latest estimate unless the user has typed gas or size. */
export type CurrentFee = FeeChoice & FeeSnapshot;

/** What the chains with fee levels differ in. */
export interface FeeFamily<Options extends FeeOptions> {
  /** The field of the choice that follows the form's estimate. */
  estimateField: 'currentGas' | 'currentFeeSize';
  /** The price fields of a level; of nothing, before there are levels. */
  readPrice: (gear: FeeGear | undefined, feeGears: FeeGears | undefined) => FeeChoice;
  getOptions: (fee: CurrentFee) => Options;
  /** The factors of the fee in base units. */
  getFactors: (fee: CurrentFee) => { gas: Numeric; feePerGas: Numeric };
  /** The screen for another fee, with the parameters that all the families share and its own. */
  getSetting: (shared: GearSettingParams, fee: CurrentFee, estimate: Numeric) => NavTarget;
}

/** The coin that the token's wallet pays fees with. */
function useMainAssetToken(token: AssetTokenRecord) {
  const main = useSelector((state: RootState) => selectMainAssetTokenByWallet(state, token.walletId));
  // The test network of Cosmos takes its fee in the coin that is sent.
  return token.address === ADDRESS_ATOM_TESTNET ? token : main;
}

export function useFeeFormat(selectedAssetToken: AssetTokenRecord) {
  const mainAssetToken = useMainAssetToken(selectedAssetToken);
  return { format: useFeeTexts(mainAssetToken, selectedAssetToken.chainType), mainAssetToken };
}

interface Props<Options extends FeeOptions> extends GearPreviewProps {
  ref?: Ref<FeePreviewHandle<Options>>;
  family: FeeFamily<Options>;
  /** The gas or the size that the form reckons with. */
  estimate: Numeric;
}

/** The fee row of a chain with fee levels: it fetches them once and keeps what the user chooses. */
export function FeePreviewBase<Options extends FeeOptions>({
  ref,
  family,
  estimate,
  selectedAssetToken,
  chainId,
  feeGears,
  onChangeFee,
}: Props<Options>) {
  const { chainType, symbol } = selectedAssetToken;
  const { format, mainAssetToken } = useFeeFormat(selectedAssetToken);
  const [choice, setChoice] = useState<FeeChoice>(() => {
    const gearIndex = feeGears?.defaultGear ?? 0;
    return { customized: false, gearIndex, ...family.readPrice(feeGears?.gears[gearIndex], feeGears) };
  });

  // The form reads the fee right after it hears of a choice, before anything is drawn.
  const latest = useRef({ choice, followsEstimate: true, estimate, feeGears, onChangeFee });
  Object.assign(latest.current, { estimate, feeGears, onChangeFee });
  const isChosenByUser = useRef(false);
  const loadedAt = useRef(Number.NEGATIVE_INFINITY);

  const getFee = (): CurrentFee => {
    const { followsEstimate } = latest.current;
    const { customized = false, gearIndex = 0, ...fee } = latest.current.choice;
    const speed = latest.current.feeGears?.gears[gearIndex]?.speed ?? null;
    return {
      ...fee,
      ...(followsEstimate && { [family.estimateField]: latest.current.estimate }),
      customized,
      followsEstimate,
      gearIndex,
      speed: customized && latest.current.feeGears ? 'CUSTOM' : speed,
    };
  };

  const take = (record: FeeChoice) => {
    latest.current.choice = { ...latest.current.choice, ...record };
    setChoice(latest.current.choice);
    latest.current.onChangeFee?.(record);
  };

  const takeFetched = useRef((fetched: FeeGears) => {
    loadedAt.current = Date.now();
    const { customized, gearIndex: chosen = 0 } = latest.current.choice;
    // What was typed stays; a chosen level follows the network.
    if (customized) return;
    const gearIndex = isChosenByUser.current && fetched.gears[chosen] ? chosen : fetched.defaultGear;
    take({ ...family.readPrice(fetched.gears[gearIndex], fetched), feeGears: fetched, gearIndex });
  });
  const askAgain = () => fetchFeeGears(chainType, chainId).then(takeFetched.current);
  const refresh = () => withTimeout(askAgain, PATIENCE).catch(doNothing);
  useImperativeHandle(ref, () => ({
    feeOptions: () => family.getOptions(getFee()),
    refresh,
    async load() {
      if (Date.now() - loadedAt.current < FRESH) return;
      const isKnown = latest.current.feeGears?.gears.length;
      if (isKnown && isLoginRefused()) return;
      await (isKnown ? refresh() : askAgain());
    },
  }));

  useEffect(() => {
    let isGone = false;
    fetchFeeGears(chainType, chainId).then(
      (fetched) => {
        if (!isGone) takeFetched.current(fetched);
      },
      // The row keeps what it had; without levels it goes on to show that it waits.
      () => {},
    );
    return () => {
      isGone = true;
    };
  }, [chainType, chainId]);

  const fee = getFee();

  const toFeeSetting = () => {
    if (!feeGears) return;
    const shared: GearSettingParams = {
      feeGears,
      customized: fee.customized,
      gearIndex: fee.gearIndex,
      selectedAssetToken,
      mainAssetToken,
      onChangeFee: (record) => {
        isChosenByUser.current = true;
        // An estimate that comes back as it was handed over wasn't typed.
        latest.current.followsEstimate =
          !record.customized || toBN(record[family.estimateField] || 0).eq(toBN(estimate || 0));
        take(record);
      },
    };
    NavigationService.navigate(family.getSetting(shared, fee, estimate));
    track('transfer_send$gasfee', { symbol, chainType, is_result: false });
  };

  return (
    <FeePreview isLoading={!feeGears?.gears.length} onPress={toFeeSetting}>
      <FeeSingle {...format(family.getFactors(fee))} speed={fee.speed ? tt(fee.speed.toLowerCase()) : ''} />
    </FeePreview>
  );
}
