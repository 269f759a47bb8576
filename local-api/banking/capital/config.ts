/**
 * Holds the earliest time a catch-up may start from, in UTC, and the capital feature switches.
 */
export const HISTORY_START = Date.UTC(2024, 0, 1);

export const CAPITAL_CONFIG = {
  capital_catch_up_enabled: true,
  capital_vault_deposit_funding_enabled: true,
  capital_all_events_enabled: true,
  capital_provider_beneficiary_templates_enabled: true,
  capital_catch_up_history_start: new Date(HISTORY_START).toISOString(),
};
