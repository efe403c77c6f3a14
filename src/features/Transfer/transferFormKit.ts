/** What the transfer forms are built from. */
