/** The type URL of each message. */
export const CosmosMsgType = {
  MsgSend: '/cosmos.bank.v1beta1.MsgSend',
  MsgMultiSend: '/cosmos.bank.v1beta1.MsgMultiSend',
  MsgFundCommunityPool: '/cosmos.distribution.v1beta1.MsgFundCommunityPool',
  MsgSetWithdrawAddress: '/cosmos.distribution.v1beta1.MsgSetWithdrawAddress',
  MsgWithdrawDelegatorReward: '/cosmos.distribution.v1beta1.MsgWithdrawDelegatorReward',
  MsgWithdrawValidatorCommission: '/cosmos.distribution.v1beta1.MsgWithdrawValidatorCommission',
  MsgDeposit: '/cosmos.gov.v1beta1.MsgDeposit',
  MsgVote: '/cosmos.gov.v1beta1.MsgVote',
  MsgVoteWeighted: '/cosmos.gov.v1beta1.MsgVoteWeighted',
  MsgVoteV1: '/cosmos.gov.v1.MsgVote',
  MsgVoteWeightedV1: '/cosmos.gov.v1.MsgVoteWeighted',
  MsgSubmitProposal: '/cosmos.gov.v1beta1.MsgSubmitProposal',
  MsgBeginRedelegate: '/cosmos.staking.v1beta1.MsgBeginRedelegate',
  MsgCreateValidator: '/cosmos.staking.v1beta1.MsgCreateValidator',
  MsgDelegate: '/cosmos.staking.v1beta1.MsgDelegate',
  MsgEditValidator: '/cosmos.staking.v1beta1.MsgEditValidator',
  MsgUndelegate: '/cosmos.staking.v1beta1.MsgUndelegate',
  MsgCancelUnbondingDelegation: '/cosmos.staking.v1beta1.MsgCancelUnbondingDelegation',
  MsgTransfer: '/ibc.applications.transfer.v1.MsgTransfer',
} as const;

export type CosmosMsgName = keyof typeof CosmosMsgType;

/** The name of each message in the older encoding, which histories still use. */
export const AminoType: Record<CosmosMsgName, string> = {
  MsgSend: 'cosmos-sdk/MsgSend',
  MsgMultiSend: 'cosmos-sdk/MsgMultiSend',
  MsgFundCommunityPool: 'cosmos-sdk/MsgFundCommunityPool',
  MsgSetWithdrawAddress: 'cosmos-sdk/MsgModifyWithdrawAddress',
  MsgWithdrawDelegatorReward: 'cosmos-sdk/MsgWithdrawDelegatorReward',
  MsgWithdrawValidatorCommission: 'cosmos-sdk/MsgWithdrawValidatorCommission',
  MsgDeposit: 'cosmos-sdk/MsgDeposit',
  MsgVote: 'cosmos-sdk/MsgVote',
  MsgVoteWeighted: 'cosmos-sdk/MsgVoteWeighted',
  MsgVoteV1: 'cosmos-sdk/v1/MsgVote',
  MsgVoteWeightedV1: 'cosmos-sdk/v1/MsgVoteWeighted',
  MsgSubmitProposal: 'cosmos-sdk/MsgSubmitProposal',
  MsgBeginRedelegate: 'cosmos-sdk/MsgBeginRedelegate',
  MsgCreateValidator: 'cosmos-sdk/MsgCreateValidator',
  MsgDelegate: 'cosmos-sdk/MsgDelegate',
  MsgEditValidator: 'cosmos-sdk/MsgEditValidator',
  MsgUndelegate: 'cosmos-sdk/MsgUndelegate',
  MsgCancelUnbondingDelegation: 'cosmos-sdk/MsgCancelUnbondingDelegation',
  MsgTransfer: 'cosmos-sdk/MsgTransfer',
};
