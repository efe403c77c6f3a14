import { type ReactNode, useRef } from 'react';
import { Text, View } from 'react-native';
import { PLACEHOLDER_VALUE } from '@/base/format/numbers';
import { BottomBar, FormPage } from '@/features/Common/FormPage';
import { FillTotalTip } from '@/features/Transfer/fee/FillTotalTip';
import { NewFormAmountPartial } from '@/features/Transfer/inputs/NewFormAmount';
import { type MemoFieldHandle, NewFormMemo } from '@/features/Transfer/inputs/NewFormMemo';
import { NewFormReceiverNext } from '@/features/Transfer/receiver/NewFormReceiver';
import { transferFormStyles } from '@/features/Transfer/transferFormStyles';
import { t } from '@/i18n/translate';
import { getFragmentsHost } from '@/services/http/hosts';
import { isWatchingWallet } from '@/store/wallets/sources';
import { Button, Image } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';
import { getNftName, getNftTitle } from '../nftTexts';
import { RemoteFragmentsWithPlaceholder } from '../RemoteFragmentsWithPlaceholder';
import type { NftFormProps, NftTransfer } from './useNftTransfer';

interface Props extends Pick<NftFormProps, 'nft' | 'contract'> {
  transfer: NftTransfer;
  fee: ReactNode;
  onNext: () => void;
  children?: ReactNode;
}

/** What is sent: its picture and its name. */
function NftCard({ nft, contract }: Pick<Props, 'nft' | 'contract'>) {
  const data = useRef({ nft }).current;
  return (
    <View style={styles.card}>
      <RemoteFragmentsWithPlaceholder
        uri={`${getFragmentsHost()}/nft-transfer-thumbnail/`}
        data={data}
        placeholder={<Image source={icon.nftPlaceholderSmall} style={styles.picture} />}
        containerStyle={styles.picture}
      />
      <View style={styles.names}>
        <Text numberOfLines={1} style={styles.name}>
          {getNftTitle(nft, contract)}
        </Text>
        <Text numberOfLines={1} ellipsizeMode="middle" style={styles.id}>{`#${nft.tokenId}`}</Text>
      </View>
    </View>
  );
}

/** The page of the forms that send an NFT. */
export function NftTransferPage({ nft, contract, transfer, fee, onNext, children }: Props) {
  const { form, isCounted, balance, isComplete } = transfer;
  const memo = useRef<MemoFieldHandle>(null);
  const isWatching = isWatchingWallet(form.wallet.source);
  const { selectedAssetToken: _, ...amountProps } = form.amountProps;
  return (
    <FormPage
      contentStyle={transferFormStyles.content}
      footer={
        <>
          <FillTotalTip
            focused={form.fields.amountInputFocused}
            disableFillTotal
            onFill={() => {}}
            onDismiss={form.dismissKeyboard}
          />
          <BottomBar>
            <Button
              size="large"
              testID="next"
              title={t(isWatching ? 'offline_sign' : 'next')}
              color={isWatching ? color.coldWallet : undefined}
              disabled={!isComplete}
              loading={form.isPreparing}
              onPressIn={onNext}
              containerStyle={transferFormStyles.next}
            />
          </BottomBar>
        </>
      }
    >
      <View style={transferFormStyles.section}>
        <NewFormReceiverNext {...form.receiverProps} testID="receiver" />
      </View>
      <View style={transferFormStyles.section}>
        <View style={styles.header}>
          <Text style={styles.label}>{t('collectables')}</Text>
          {isCounted ? (
            <Text testID="nftBalance" numberOfLines={1} style={styles.balance}>
              {`${balance ?? PLACEHOLDER_VALUE} x ${getNftName(nft, contract)}`}
            </Text>
          ) : null}
        </View>
        <NftCard nft={nft} contract={contract} />
        {isCounted ? (
          <NewFormAmountPartial
            {...amountProps}
            testID="amount"
            inputWrap={styles.amount}
            returnKeyType="next"
            submitBehavior="submit"
            onSubmitEditing={() => memo.current?.focus()}
          />
        ) : null}
        <NewFormMemo {...form.memoProps} ref={memo} testID="memo" returnKeyType="done" />
      </View>
      <View style={transferFormStyles.section}>{fee}</View>
      {children}
    </FormPage>
  );
}

const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    marginBottom: 10,
    paddingHorizontal: 10,
  },
  label: { color: color.label, fontSize: 13, fontWeight: '500' },
  balance: { flexShrink: 1, marginLeft: 16, color: color.t13, fontSize: 13 },
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    padding: 20,
    borderTopLeftRadius: 8,
    borderTopRightRadius: 8,
    backgroundColor: color.white,
  },
  amount: { borderTopLeftRadius: 0, borderTopRightRadius: 0 },
  picture: { width: 60, height: 60, borderRadius: 8, overflow: 'hidden' },
  names: { flex: 1, marginLeft: 12 },
  name: { color: color.t2, fontSize: 15, fontWeight: '500' },
  id: { marginTop: 4, color: color.t4, fontSize: 13 },
});
