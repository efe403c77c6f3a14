// The toolkit widens touch areas by itself, and phones have no space bar.
export {};
