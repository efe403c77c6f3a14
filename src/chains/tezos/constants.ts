export const TezosConstants = {
  /** What the first payment to an address costs beside the fee. */
  TEZOS_BURN_FEE: { XTZ: 0.06425, MUTEZ: 64250 },
  TEZOS_DEFAULT_TRANSFER: {
    /** In mutez. */
    FEE: 10000,
    AMOUNT: 0,
    MINIMAL_FEE: 100,
    GAS_LIMIT: 10600,
    GAS_LIMIT_REVEAL: 1300,
    EXTRA_GAS: 80,
    EXTRA_GAS_MAX_LEVEL: 300,
    STORAGE_LIMIT: 257,
    /** Stands in a simulation for a signature, which nodes don't check there. */
    SIMULTATION_PRIVATE:
      'edsigtXomBKi5CTRf5cjATJWSyaRvhfYNHqSUGrn4SdbYRcGwQrUGjzEfQDTuqHhuA8b2d8NarZjz8TRf65WkpQmo423BtomS8Q',
  },
  TEZOS_OPERATION_KIND: {
    ORIGINATION: 'origination',
    DELEGATION: 'delegation',
    REVEAL: 'reveal',
    TRANSACTION: 'transaction',
    ACTIVATION: 'activate_account',
    ENDORSEMENT: 'endorsement',
    SEED_NONCE_REVELATION: 'seed_nonce_revelation',
    DOUBLE_ENDORSEMENT_EVIDENCE: 'double_endorsement_evidence',
    DOUBLE_BAKING_EVIDENCE: 'double_baking_evidence',
    PROPOSALS: 'proposals',
    BALLOT: 'ballot',
  },
  TEZOS_API_STATUS: {
    APPLIED: 'applied',
    FAILED: 'failed',
    SKIPPED: 'skipped',
    BACKTRACKED: 'backtracked',
  },
  TEZOS_COUNTER: { SEPARATOR: '-', ERROR_MESSAGE: 'tezos_counter_not_updated' },
  TEZOS_VALIDATION_ERRORS: { FORGE_MISMATCH: 'TEZOS_FORGE_MISMATCH' },
} as const;
