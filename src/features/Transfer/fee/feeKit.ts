/** The pieces of which fee previews and fee-setting screens are built. */
