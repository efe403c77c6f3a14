/** Texts of the chain's refusals with those that users are shown; the first that fits counts. */
export const sendFailures: readonly (readonly [text: string, key: string])[] = [
  ['send transactions are currently disabled', 'send_transactions_are_currently_disabled'],
  ['validator address is nil', 'validator_address_is_nil'],
  ['validator address is invalid', 'validator_address_is_invalid'],
  ['validator does not exist for that address', 'validator_does_not_exist'],
  ['delegator address is nil', 'delegator_address_is_nil'],
  ['amount must be > 0', 'amount_must_large_than_zero'],
  ['insufficient delegation shares', 'insufficient_delegation_shares'],
  ['cannot delegate to an empty validator', 'cannot_delegate_to_an_empty_validator'],
  ['not enough shares', 'not_enough_shares'],
  ['shares must be > 0', 'amount_must_large_than_zero'],
  ['no unbonding delegation found', 'no_unbonding_delegation_found'],
  ['too many unbonding delegation entries', 'too_many_unbonding_delegation_entries'],
  ['no redelegation found', 'no_redelegation_found'],
  ['cannot redelegate to the same validator', 'cannot_redelegate_to_the_same_validator'],
  ['too few tokens to redelegate', 'too_few_tokens_to_redelegate'],
  [
    'redelegation to this validator already in progress',
    'redelegation_to_this_validator_already_in_progress',
  ],
  ['too many redelegation entries', 'too_many_redelegation_entries'],
  ['cannot delegate to validators with invalid', 'cannot_delegate_to_validators_with_invalid_rate'],
  ['missing signature', 'missing_signature'],
  ['withdraw address is nil', 'withdraw_address_is_nil'],
  ['set withdraw address disabled', 'set_withdraw_address_disabled'],
  ['unknown proposal with id', 'unknown_proposal_with_id'],
  ['inactive proposal with id', 'inactive_proposal_with_id'],
  ['has been already active', 'proposal_has_been_already_active'],
  ['has already passed its voting period', 'proposal_has_already_passed_its_voting_period'],
  ['is not a valid voting option', 'proposal_is_not_a_valid_voting_option'],
  ['signatures validation failed', 'signatures_validation_failed'],
  ['couldn’t verify signature', 'could_not_verify_signature'],
];

/** What a user is told of a failed broadcast: a text key where the chain's text is known. */
export function matchSendMsg(error: unknown): { message: string } {
  const message = String((error as { message?: unknown } | null)?.message ?? error);
  const text = message.toLowerCase().replaceAll("'", '’');
  return { message: sendFailures.find(([known]) => text.includes(known))?.[1] ?? message };
}
