/**
 * Holds four kinds of trader as plain strings.
 */
export const KINDS = ["food", "drink", "market", "sponsor"];
