/*
 * Adds up the bill of a validator purchase and lets the user pick the wallet that pays it. The
 * picked address, the network, the number of validators and the amount go to useFeeEstimate, whose
 * fee completes the total and enables the next button. Pressing that button checks the payer
 * against the bill and, if nothing is wrong, passes the figures on to RiskConfirm. Values that are
 * not known yet stay undefined and are drawn as a placeholder, not as zero.
 */
import { useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { chainTypes } from '@/base/chainTypes';
import { doNothing } from '@/base/errorReporter';
import { PLACEHOLDER_VALUE } from '@/base/format/numbers';
import { type Numeric, toBN } from '@/base/math';
import { WalletTypeMenuList } from '@/features/Wallet/list/WalletTypeMenuList';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { selectCurrencyWithUnit } from '@/store/deviceSelectors';
import type { WalletRecord } from '@/store/models/types';
import type { RootState } from '@/store/state';
import { useCurrentNetwork, useCurrentWallet } from '@/store/storeHooks';
import { selectMainAssetTokenByWallet } from '@/store/tokens/tokenSelectors';
import { selectWalletsByChain } from '@/store/wallets/walletSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import { Placeholder } from '@/ui/elements/Placeholder';
import { LiveText } from '@/ui/LiveText';
import { Modal } from '@/ui/modal/Modal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, StyleSheet, size } from '@/ui/style';
import { AddressSelector } from '../kit/AddressSelector';
import { Card, CardItem, TextCardItem } from '../kit/cards';
import { Header, NextStep } from '../kit/layout';
import { screenWithHelper } from '../kit/screens';
import { pageStyles } from '../pageStyles';
import { ServiceCharge } from './PurchasePlan';
import { findPayerProblem } from './payer';
import { isAllowStaking } from './payment';
import { PURCHASE_ARTICLE, type SpendingParams, VALIDATOR_PRINCIPAL } from './purchaseRoutes';
import { type Payer, useFeeEstimate } from './useFeeEstimate';

const { ETHEREUM } = chainTypes;

/**
 * Only undefined gives the placeholder. A real zero is written out, as "0.00000000 ETH" with eight
 * places.
 */
const toEther = (value: Numeric | undefined, places: number) =>
  value === undefined ? PLACEHOLDER_VALUE : `${toBN(value).toFixed(places)} ETH`;

interface PickerProps {
  isOpen: boolean;
  onPick: (wallet: WalletRecord) => void;
  onClose: () => void;
}

/** The Ethereum wallets whose phrase the phone holds. */
function WalletPicker({ isOpen, onPick, onClose }: PickerProps) {
  const wallets = useSelector((state: RootState) => selectWalletsByChain(state, ETHEREUM));
  // Wallets are filtered by their source before the list gets them, so an unsuitable one cannot be
  // picked. If none is left, a text about the required kind of wallet takes the place of the list.
  const allowed = wallets.filter(({ source }) => isAllowStaking(source));
  const currentWallet = useCurrentWallet();
  const [menu, setMenu] = useState('ETH');
  return (
    <Modal
      isVisible={isOpen}
      position="bottom"
      onDecline={onClose}
      accessibilityLabel={t('select_eth1_addr')}
    >
      <View style={styles.picker}>
        {allowed.length > 0 ? (
          <WalletTypeMenuList
            isModal
            active={menu}
            switchMenu={setMenu}
            wallets={allowed}
            currentWallet={currentWallet}
            chainTypes={[ETHEREUM]}
            selectWallet={onPick}
            goPairTorvi={doNothing}
            manageTorvi={doNothing}
          />
        ) : (
          <Placeholder titles={[t('mnemonic_source_required_wallet')]} containerStyle={styles.none} />
        )}
      </View>
    </Modal>
  );
}

/**
 * The count falls back to 1 and the principal to 0, but the service charge and the paying days
 * have no default: without them next does not go on.
 */
function SpendingPage({
  validatorCount = 1,
  principal = 0,
  serviceCharge,
  payingDays,
  plan,
}: SpendingParams) {
  // Starts without a payer even if a wallet is current; the user has to choose one.
  const [payer, setPayer] = useState<Payer>({ address: '' });
  const { address } = payer;
  const [isPicking, setIsPicking] = useState(false);
  const { chainId } = useCurrentNetwork();
  const currentWallet = useCurrentWallet();
  // Belongs to the current wallet, not to the picked payer, and serves only to give the price for
  // the fee in the user's currency.
  const token = useSelector((state: RootState) =>
    selectMainAssetTokenByWallet(state, currentWallet?.id ?? ''),
  );
  const { symbol } = useSelector(selectCurrencyWithUnit);

  // The charge is per validator while the principal is added once, so the principal must already
  // cover all of them: a charge of 0.05 for 2 validators with a principal of 64 gives "64.1".
  // Without arguments toFixed writes plain digits, not an exponent.
  const amount =
    serviceCharge === undefined
      ? undefined
      : toBN(serviceCharge).times(validatorCount).plus(principal).toFixed();
  const { fee, problem } = useFeeEstimate({ payer, chainId, validatorCount, amount });
  // Until the fee is known it counts as 0, so the total first shows the amount alone, such as
  // "64.1000 ETH", and grows when the estimate arrives.
  const total = amount === undefined ? undefined : toBN(amount).plus(fee ?? 0);
  // A missing or zero price and a missing fee are meant to end as a value that is not finite, for
  // which the row shows the placeholder. A fee of 0.002 at a price of 2000 shows as 4.00.
  const fiatFee = toBN(token?.price || undefined).times(fee ?? Number.NaN);

  const next = () => {
    // The button waits for the fee only. The amount and the paying days are checked here, and a
    // press without them does nothing.
    if (amount === undefined || fee === undefined || payingDays === undefined) return;
    // Checked at the press, with the figures then on screen; a message means that the payer cannot
    // pay this bill, and the user stays on the page.
    const message = findPayerProblem({ address, amount, fee }, chainId);
    // Both outcomes send the same event, and the message key is present only if there is a
    // problem.
    track('infstones_staking_fee$next', { is_success: !message, ...(message && { message }) });
    if (message) return showAlert(message);
    // Passes on the very amount and fee that were just checked, so the next page works with the
    // figures the user has seen.
    NavigationService.navigate({
      screen: 'RiskConfirm',
      passProps: { address, validatorCount, payingDays, amount, fee },
    });
  };

  // Keeps the address alone; RiskConfirm also gets no more than that and finds the payer from it.
  const pick = (wallet: WalletRecord) => {
    setPayer({ address: wallet.address });
    setIsPicking(false);
  };

  return (
    <>
      <ScrollView style={pageStyles.page} contentContainerStyle={pageStyles.content}>
        <Header
          title={t('spending_confirm')}
          progress={{ stage: 2, total: 3, color: color.stakingETH2 }}
          subTitle={t('select_eth1_addr')}
        />
        <AddressSelector address={address} onContactPress={() => setIsPicking(true)} />
        {problem ? <LiveText style={styles.problem}>{problem}</LiveText> : null}
        <Text style={[pageStyles.text, styles.description]}>{t('spending_confirm_desc')}</Text>
        <Card>
          <View style={styles.rows}>
            <TextCardItem
              text={t('validator_principal')}
              value={`${VALIDATOR_PRINCIPAL} ETH/${t('validator_unit')}`}
              style={styles.value}
            />
            <CardItem
              left={<Text style={styles.label}>{t('validator_price')}</Text>}
              right={
                plan ? <ServiceCharge {...plan} /> : <Text style={styles.value}>{PLACEHOLDER_VALUE}</Text>
              }
            />
            <TextCardItem text={t('buy_amount')} value={String(validatorCount)} style={styles.value} />
          </View>
          <View style={styles.rows}>
            <TextCardItem
              text={t('validator_charge')}
              value={amount === undefined ? PLACEHOLDER_VALUE : `${amount} ETH`}
              style={styles.value}
            />
            <CardItem
              left={<Text style={styles.label}>{t('fee')}</Text>}
              right={
                <>
                  <Text style={styles.value}>{toEther(fee, 8)}</Text>
                  {fee !== undefined && (
                    <Text style={pageStyles.text}>
                      {fiatFee.isFinite() ? `${fiatFee.toFixed(2)} ${symbol}` : PLACEHOLDER_VALUE}
                    </Text>
                  )}
                </>
              }
            />
          </View>
          <TextCardItem text={t('add_up')} value={toEther(total, 4)} />
        </Card>
      </ScrollView>
      <NextStep disabled={fee === undefined} onPress={next}>
        {t('next')}
      </NextStep>
      <WalletPicker isOpen={isPicking} onPick={pick} onClose={() => setIsPicking(false)} />
    </>
  );
}

/** The bill of a purchase, and who pays it. */
export const SpendingConfirm = screenWithHelper({ addr: PURCHASE_ARTICLE })(SpendingPage);

/**
 * The picker takes 40% of the window height whatever it holds: 320 in a window of 800.
 */
const styles = StyleSheet.create({
  problem: { marginTop: 8, color: color.red, fontSize: 13, lineHeight: 19 },
  description: { marginTop: 16, marginBottom: 8 },
  rows: { gap: 14 },
  label: { color: color.label, fontSize: 15, lineHeight: 21 },
  value: { color: color.t2, fontSize: 15, lineHeight: 21, textAlign: 'right' },
  picker: {
    height: size.windowHeight * 0.4,
    borderTopLeftRadius: 14,
    borderTopRightRadius: 14,
    overflow: 'hidden',
    backgroundColor: color.white,
  },
  none: { paddingBottom: 0, paddingHorizontal: 30 },
});
