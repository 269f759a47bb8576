/*
 * Checks the capital rules that need no screen: how soon catch-ups are polled again, which stored
 * requests may be recovered, and how a draft changes with its source and scope. Each table varies
 * one input against a fixed time or a valid base request, so a failing row points at a single
 * rule.
 */
import { expect, test } from "vitest";
import { capitalCatchUpInterval, LONG_POLL_MS, SHORT_POLL_MS } from "./agreement-service";
import { newDraft, withScope, withSource } from "./agreements/agreement-draft";
import { isAgreementRequestValues } from "./capital-recovery";

const NOW = Date.UTC(2027, 0, 1);
/**
 * A negative number gives a time that has already passed.
 */
const retryIn = (ms: number) => ({ state: "attention_required", retryAt: new Date(NOW + ms).toISOString() });

// The soonest need wins: a catch-up under way outweighs a retry in ten minutes. A retry alone is
// polled one second after it is due, 600,000 + 1,000 ms, but tomorrow's is capped at the long
// interval. False stops the polling.
test.each([
  ["none", [null, { state: "completed", retryAt: "" }], false],
  ["one under way", [retryIn(600_000), { state: "processing", retryAt: "" }], SHORT_POLL_MS],
  ["a retry in ten minutes", [retryIn(600_000)], 601_000],
  ["a retry tomorrow", [retryIn(86_400_000)], LONG_POLL_MS],
  ["a retry that is due", [retryIn(-1)], SHORT_POLL_MS],
  ["an unreadable time", [{ state: "attention_required", retryAt: "soon" }], false],
])("catch-ups are polled for: %s", (_, catchUps, interval) => {
  expect(capitalCatchUpInterval([{ rows: catchUps.map((catchUp) => ({ catchUp })) }], NOW)).toBe(interval);
});

/**
 * It has no `event_scope`, so the event id alone makes it valid.
 */
const request = {
  request_id: "capital_agreement_1",
  capital_provider_id: 1,
  event_id: 101,
  contract_reference: "FB-1",
  split_type: "percentage",
  split_value: "10",
  maximum_repayment: "1500.00",
  repayment_source: "airwallex_payments",
  reason: "A new stage",
  acknowledge_non_reversible: true,
};

// The second row keeps the event id and passes on its currency; the third drops that currency and
// fails although the event id is there.
test.each([
  [{}, true],
  [{ event_scope: "all_events", currency: "GBP", catch_up_from: "2026-05-01T10:00:00.000Z" }, true],
  [{ event_scope: "all_events" }, false],
  [{ event_id: undefined }, false],
  [{ beneficiary_id: "ben_1" }, false],
  [{ acknowledge_non_reversible: false }, false],
])("a stored request with %j is offered for recovery: %s", (change, isOffered) => {
  expect(isAgreementRequestValues({ ...request, ...change })).toBe(isOffered);
});

test("deposits repay for all events, and leaving them ends the catch-up for good", () => {
  const config = {
    capitalCatchUpEnabled: true,
    capitalVaultDepositFundingEnabled: true,
    capitalAllEventsEnabled: true,
    capitalProviderBeneficiaryTemplatesEnabled: true,
    capitalCatchUpHistoryStart: "",
  };
  const draft = { ...newDraft(config, "existing", "EUR"), catchUpEnabled: true, maximumRepayment: "500" };
  expect(draft).toMatchObject({ repaymentSource: "vault_deposits", eventScope: "all_events", currency: "EUR" });
  // `toBe` asks for the very same object: a draft repaid from deposits refuses the narrower scope
  // and isn't even copied.
  expect(withScope(draft, "specific_event", "EUR")).toBe(draft);
  // Going to ticket payments and back must not revive the catch-up or the maximum that were set
  // before.
  const back = withSource(withSource(draft, "airwallex_payments", "EUR"), "vault_deposits", "EUR");
  expect(back).toMatchObject({ catchUpEnabled: false, maximumRepayment: "" });
  // Deposits need agreements for all events, so with those switched off a new draft starts from
  // ticket payments.
  const without = newDraft({ ...config, capitalAllEventsEnabled: false }, "existing", "EUR");
  expect(without.repaymentSource).toBe("airwallex_payments");
});
