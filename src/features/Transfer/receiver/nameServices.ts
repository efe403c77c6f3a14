/** Names in place of addresses: which service serves a name, and what it resolves to. */
