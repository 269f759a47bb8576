/** Keys of the account page's queries. None of them is kept offline. */
export const accountKeys = {
  apiKey: (kind: string) => ["account", "api-key", kind],
  tokens: ["account", "tokens"],
  twoFactor: ["account", "two-factor"],
  agents: ["account", "agents"],
};

/** The fragment that leads to the deletion section, and the name of the page that follows a deletion. */
export const DELETE_ACCOUNT = "delete-account";
export const ACCOUNT_DELETED = "account-deleted";
