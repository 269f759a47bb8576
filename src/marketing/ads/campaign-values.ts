/*
 * Translates between a campaign record, the values of its form and the input that is sent for
 * saving, and checks the values step by step. `valuesOf` leads in and `inputOf` leads out; moments
 * become text on the viewer's clock and back on the way. `splitOfValues` gives the budget
 * functions the same values with real moments, which `problemOf` uses for its budget check.
 */
import { readDate } from "@/kernel/format/dates";
import { asMomentText, parseDateValue } from "@/kit/date-picker/date-values";
import type { AdNetworkDescriptor, AdsCampaign } from "./ads-records";
import type { AdsCampaignInput } from "./ads-service";
import { budgetProblemOf, splitOf, type BudgetSplit } from "./budget";

/**
 * The order counts: the wizard moves through the steps by index, and anything that isn't a known
 * name falls back to the first.
 */
export const ADS_CAMPAIGN_WIZARD_STEPS = ["goal", "networks", "budget", "creative", "review"] as const;
export type WizardStep = (typeof ADS_CAMPAIGN_WIZARD_STEPS)[number];

// Fields hold the viewer's clock, the platform holds moments.
function toField(sent: string): string {
  const date = readDate(sent, "UTC");
  return date ? asMomentText(date) : "";
}
/**
 * Empty or unreadable text gives null, which the checks and the input treat as not set.
 */
export const toMoment = (typed: string): string | null => parseDateValue(typed)?.toISOString() ?? null;

/**
 * `destinationKind` exists only in the form and is derived from whether the record has an address.
 * The weights stay as the record holds them, unrounded, until `weightsFor` normalizes them.
 */
export function valuesOf(campaign: AdsCampaign) {
  const { name, objective, eventId, eventName, currency, budgetMode, budgetCents, version } = campaign;
  const { destinationUrl, notes, suppressPurchasers, creativeId } = campaign;
  const { networks, weights } = splitOf(campaign);
  return {
    version,
    name,
    objective,
    eventId,
    eventName,
    networks,
    weights,
    currency,
    budgetMode,
    budgetCents,
    startsAt: toField(campaign.startsAt),
    endsAt: toField(campaign.endsAt),
    destinationKind: destinationUrl ? "custom" : "event",
    destinationUrl,
    notes,
    suppressPurchasers,
    creativeId,
  };
}
export type CampaignWizardValues = ReturnType<typeof valuesOf>;

/**
 * Null stands for the event's own page. It also results when "custom" is chosen but the address is
 * blank.
 */
export const destinationOf = ({ destinationKind, destinationUrl }: CampaignWizardValues): string | null =>
  (destinationKind === "custom" && destinationUrl.trim()) || null;

/**
 * Ids that are empty, 0 or not numeric are sent as null: "12" becomes 12, "" becomes null. The
 * weights are left out, as they have their own action.
 */
export const inputOf = (values: CampaignWizardValues): AdsCampaignInput => ({
  name: values.name.trim(),
  objective: values.objective,
  eventId: Number(values.eventId) || null,
  networks: values.networks,
  currency: values.currency,
  budgetMode: values.budgetMode,
  budgetCents: values.budgetCents,
  startsAt: toMoment(values.startsAt),
  endsAt: toMoment(values.endsAt),
  destinationUrl: destinationOf(values),
  notes: values.notes.trim() || null,
  suppressPurchasers: values.suppressPurchasers,
  creativeId: Number(values.creativeId) || null,
});

/** Only what was changed: the platform may leave a field out of its answers, and it would be emptied. */
export function inputOfChanges(values: CampaignWizardValues, changes: object): AdsCampaignInput {
  // `destinationKind` has no counterpart in the input, so changing it counts as a change of
  // `destinationUrl`. Switching from "custom" to "event" thus sends a null address, though the
  // typed text itself didn't change.
  const isChanged = (name: string) => name in changes || (name === "destinationUrl" && "destinationKind" in changes);
  return Object.fromEntries(Object.entries(inputOf(values)).filter(([name]) => isChanged(name)));
}

export const splitOfValues = (values: CampaignWizardValues, descriptors: AdNetworkDescriptor[] = []): BudgetSplit => ({
  ...values,
  descriptors,
  startsAt: toMoment(values.startsAt),
  endsAt: toMoment(values.endsAt),
});

/** What keeps a step from being left: its field, and its text under "builder". The review checks every step. */
export function problemOf(step: WizardStep, values: CampaignWizardValues, descriptors?: AdNetworkDescriptor[]) {
  const problems = {
    goal: !values.eventId && ["eventId", "pickEvent"],
    networks: !values.networks.length && ["networks", "pickNetwork"],
    budget: budgetProblemOf(splitOfValues(values, descriptors)),
    creative: !/^https?:\/\//i.test(destinationOf(values) ?? "https://") && ["destinationUrl", "invalidUrl"],
    review: !toMoment(values.startsAt) && ["startsAt", "invalidSchedule"],
  } satisfies Record<WizardStep, unknown>;
  // The review takes the first problem in the order of the keys above, so a missing event is
  // reported before a missing budget.
  const found = step === "review" ? Object.values(problems).find(Boolean) : problems[step];
  return found ? { field: found[0]!, key: `builder.${found[1]}` } : undefined;
}
