// What the dialogs keep in the tab while a write is unsettled, so that it can be finished after a reload.
import * as v from "valibot";
import { readRecord } from "@/kernel/api/loose-values";
import { appStore } from "@/kernel/store/store";
import { tabStorage } from "@/kit/browser/stored";
import { BENEFICIARY_ID, LONG_REASON, positiveId } from "./capital-records";

const matching = (pattern: RegExp) => v.pipe(v.string(), v.regex(pattern));
const name = v.pipe(v.string(), v.nonEmpty());
/**
 * Both ends are anchored, so 16 to 64 word characters or hyphens must make up the whole id.
 */
const requestId = matching(/^[\w-]{16,64}$/);
const currency = matching(/^[A-Z]{3}$/);
/**
 * Amounts stay decimal texts without sign, separators or exponent: "1500.00" passes, "1,500" and
 * ".5" don't.
 */
const decimal = matching(/^\d+(\.\d+)?$/);
/**
 * The blank is allowed by name because the pattern needs at least one character; a record can be
 * kept before the id has been typed.
 */
const typedId = v.union([v.literal(""), matching(BENEFICIARY_ID)]);

/**
 * The figures that the user agreed to are kept with the request: the current template, null where
 * there is none, and the count of affected agreements, which may be 0.
 */
const TemplateRecoveryRecord = v.object({
  kind: v.literal("template"),
  providerId: positiveId,
  providerDisplayName: name,
  destinationId: positiveId,
  destinationDisplayName: name,
  bankCountryCode: matching(/^[A-Z]{2}$/),
  accountCurrency: currency,
  platformAccountId: name,
  requestId,
  reason: v.pipe(v.string(), v.trim(), v.minLength(LONG_REASON)),
  beneficiaryMask: v.pipe(v.string(), v.maxLength(100)),
  beneficiaryId: typedId,
  expectedCurrentTemplateId: v.nullable(positiveId),
  expectedAffectedAgreements: v.pipe(v.number(), v.integer(), v.minValue(0)),
});
export type TemplateRecoveryRecord = v.InferOutput<typeof TemplateRecoveryRecord>;

/**
 * One brand's move within a rollout. `kind` tells it from a template record, as both are kept
 * under the same key.
 */
const RolloutRecoveryRecord = v.object({
  kind: v.literal("rollout"),
  rolloutId: positiveId,
  itemId: positiveId,
  itemBrandId: positiveId,
  itemBrandName: name,
  beneficiaryId: typedId,
});
export type RolloutRecoveryRecord = v.InferOutput<typeof RolloutRecoveryRecord>;

/**
 * The keys are in snake case because the request is spread into the body as it was stored. The
 * closing check ties the scope to its subject: "all_events" needs a currency, while
 * "specific_event" or no scope at all needs an event id. A stored `beneficiary_id` makes the
 * record invalid, since the recipient is added only on sending.
 */
const CapitalAgreementRequest = v.pipe(
  v.object({
    request_id: requestId,
    capital_provider_id: positiveId,
    capital_provider_destination_id: v.optional(positiveId),
    // The record's key names the recipient.
    beneficiary_id: v.optional(v.never()),
    event_scope: v.optional(v.picklist(["specific_event", "all_events"])),
    event_id: v.optional(positiveId),
    currency: v.optional(currency),
    contract_reference: v.string(),
    split_type: v.picklist(["percentage", "fixed"]),
    split_value: decimal,
    maximum_repayment: decimal,
    repayment_source: v.picklist(["vault_deposits", "airwallex_payments"]),
    catch_up_from: v.optional(v.pipe(v.string(), v.isoTimestamp())),
    reason: v.string(),
    acknowledge_non_reversible: v.literal(true),
  }),
  v.check((request) => !!(request.event_scope === "all_events" ? request.currency : request.event_id)),
);
export type CapitalAgreementRequest = v.InferOutput<typeof CapitalAgreementRequest>;

const Migration = v.object({ sourceRequestId: requestId, sourceEventId: positiveId, materializationId: positiveId });
type Migration = v.InferOutput<typeof Migration>;

const AgreementRecoveryRecord = v.object({
  request: CapitalAgreementRequest,
  providerName: v.string(),
  migration: v.optional(Migration),
  /** Set while a restarted request hasn't been sent: its new draft is made from this destination. */
  restartWith: v.optional(v.object({ id: positiveId, displayName: name, accountCurrency: currency })),
});
export type AgreementRecoveryRecord = v.InferOutput<typeof AgreementRecoveryRecord>;

const isTemplateRecovery = (value: unknown) => v.is(TemplateRecoveryRecord, value);
const isRolloutRecovery = (value: unknown) => v.is(RolloutRecoveryRecord, value);
export const isAgreementRequestValues = (value: unknown) => v.is(CapitalAgreementRequest, value);

/**
 * Read afresh on each call, so a store that was built earlier still notices a change of user.
 */
const currentUser = () => appStore.getState().auth.realUser?.id ?? "";

/** It outlives a sign-out, but only whoever wrote it reads it: a tab may be shared. */
function storedRecord<Value>(key: string, isValid: (value: unknown) => boolean) {
  // `write` puts `writtenBy` after the spread, so a record that was read and is written back gets
  // the present user as its owner.
  return {
    // The stored text may be stale or altered, so its shape is checked before its owner, and a
    // failure of either reads as nothing kept. The schemas only test the value: it is returned as
    // stored, with `writtenBy` still on it.
    read(): Value | undefined {
      const value = tabStorage.readJson(key);
      return isValid(value) && readRecord(value).writtenBy === currentUser() ? (value as Value) : undefined;
    },
    /** Whether it was kept. */
    write: (value: Value): boolean => tabStorage.write(key, JSON.stringify({ ...value, writtenBy: currentUser() })),
    remove: (): void => tabStorage.remove(key),
  };
}

export type AccountRecovery = TemplateRecoveryRecord | RolloutRecoveryRecord;

/**
 * There is one slot for both kinds, so keeping a rollout step replaces the template record before
 * it.
 */
export const accountRecovery = storedRecord<AccountRecovery>(
  "vault-capital-provider-account-recovery",
  (value) => isTemplateRecovery(value) || isRolloutRecovery(value),
);

const OpenRollout = v.object({
  rolloutId: positiveId,
  provider: v.object({ id: positiveId, displayName: v.string() }),
  destinationId: positiveId,
  movedItemIds: v.array(positiveId),
});
type OpenRollout = v.InferOutput<typeof OpenRollout>;
const OpenRollouts = v.object({ rollouts: v.array(OpenRollout) });

const keptRollouts = storedRecord<v.InferOutput<typeof OpenRollouts>>("vault-capital-open-rollouts", (value) =>
  v.is(OpenRollouts, value),
);

/** Where brands are still being moved to a destination's new account, and which ones were: not every server says. */
export const openRollouts = {
  // A missing, malformed or foreign record counts as an empty list, so the functions below needn't
  // tell these cases apart.
  all: (): OpenRollout[] => keptRollouts.read()?.rollouts ?? [],
  add(rollout: Omit<OpenRollout, "movedItemIds">): void {
    const all = openRollouts.all();
    // Adding a known rollout again must change nothing: going on would reset its `movedItemIds` to
    // an empty list and forget the brands already moved.
    if (all.some(({ rolloutId }) => rolloutId === rollout.rolloutId)) return;
    // A destination has one open rollout at a time, so a newer one takes the place of the older.
    const others = all.filter(({ destinationId }) => destinationId !== rollout.destinationId);
    keptRollouts.write({ rollouts: [...others, { ...rollout, movedItemIds: [] }] });
  },
  remove: (id: number) =>
    keptRollouts.write({ rollouts: openRollouts.all().filter(({ rolloutId }) => rolloutId !== id) }),
  movedItemIds: (id: number): number[] =>
    openRollouts.all().find(({ rolloutId }) => rolloutId === id)?.movedItemIds ?? [],
  // The push changes only the list in memory; the write after it is what keeps the item. For an
  // unknown rollout the push is skipped and the list is written back as it was.
  addMoved(id: number, itemId: number): void {
    const rollouts = openRollouts.all();
    rollouts.find(({ rolloutId }) => rolloutId === id)?.movedItemIds.push(itemId);
    keptRollouts.write({ rollouts });
  },
};

/**
 * The closing colon keeps brands apart: without it, the prefix for brand 1 would also match the
 * keys of brand 10.
 */
const agreementPrefix = (brandId: string) => `vault-capital-agreement-recovery:${brandId}:`;

/** `beneficiaryId` is null where the recipient is to be made from the provider's destination. */
export const agreementRecovery = (brandId: string, beneficiaryId: string | null) =>
  storedRecord<AgreementRecoveryRecord>(agreementPrefix(brandId) + (beneficiaryId ?? "provider"), (value) =>
    v.is(AgreementRecoveryRecord, value),
  );

/**
 * Looks for an unfinished proposal without knowing its recipient, by taking the recipient from the
 * rest of the key. The result is wrapped in an object so that a null recipient, the provider's own
 * account, differs from finding nothing.
 */
export function findAgreementRecovery(brandId: string): { beneficiaryId: string | null } | null {
  const prefix = agreementPrefix(brandId);
  try {
    // The keys are copied out first, so the search below doesn't depend on positions in the
    // storage.
    const keys = Array.from({ length: sessionStorage.length }, (_, at) => sessionStorage.key(at) ?? "");
    const owners = keys.filter((key) => key.startsWith(prefix)).map((key) => key.slice(prefix.length));
    // "provider" fits the id pattern too and leads to the same key as a null recipient, so both
    // sorts of owner take this one path. Reading the record also passes over invalid ones and
    // those of another user.
    const found = owners.find((owner) => BENEFICIARY_ID.test(owner) && agreementRecovery(brandId, owner).read());
    return found ? { beneficiaryId: found === "provider" ? null : found } : null;
  } catch {
    // Access to the storage itself can throw where the browser blocks it; that counts as nothing
    // to recover.
    return null;
  }
}
