/*
 * Pins down the rules behind ad campaigns: how a budget is split, which problem a wizard step
 * names first, how deployment answers are read and how the chart's missing days are filled. The
 * budget and wizard cases each lay a small change over one shared set of values, so a change to
 * that set can shift many expected results.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { AdNetworkDescriptor, AdsCampaign, readDeploymentResults } from "./ads-records";
import { computeBudgetSplit } from "./budget";
import { problemOf, splitOfValues, valuesOf, type CampaignWizardValues, type WizardStep } from "./campaign-values";
import { withEveryDay } from "./overview/every-day";

/**
 * Network c alone has floors here, in two currencies; a and b have none, and neither does any
 * network in SEK.
 */
const descriptors = [parse(AdNetworkDescriptor, { network: "c", daily_floors: { USD: 2000, GBP: 1600 } })];
const values: CampaignWizardValues = {
  ...valuesOf(parse(AdsCampaign, { id: 1, event_id: 101, currency: "GBP", budget_cents: 10_000 })),
  networks: ["a", "b", "c"],
};
const WEEK = { startsAt: "2031-05-01T10:00:00", endsAt: "2031-05-08T10:00:00" };

// By 1:2:4 the exact shares of 10000 are 1428.57, 2857.14 and 5714.29; rounded down they sum to
// 9999, and the penny left goes to a. Weights of zero, below zero or null leave an even split.
test.each([
  [10_000, {}, [3334, 3333, 3333]],
  [10_000, { a: 1, b: 2, c: 4 }, [1429, 2857, 5714]],
  [100, { a: 0, b: -3, c: null }, [34, 33, 33]],
  [2, {}, [1, 1, 0]],
])("splits %i by %j without losing a penny", (budgetCents, weights, shares) =>
  expect(computeBudgetSplit(splitOfValues({ ...values, budgetCents, weights })).map((row) => row.amountCents)).toEqual(
    shares,
  ),
);

// The floor cases turn on c's share: 4800 gives it exactly 1600, while 4799 leaves it 1599. Over
// the week, its 3333 of a lifetime budget comes to about 476 a day, far below 1600.
test.each<[WizardStep, Partial<CampaignWizardValues>, string | undefined]>([
  ["networks", { networks: [] }, "pickNetwork"],
  ["budget", { budgetCents: null, budgetMode: "lifetime" }, "budgetRequired"],
  ["budget", { ...WEEK, endsAt: WEEK.startsAt }, "endBeforeStart"],
  ["budget", { budgetMode: "lifetime" }, "lifetimeNeedsEnd"],
  ["budget", { budgetCents: 4800 }, undefined],
  ["budget", { budgetCents: 4799 }, "fixFloors"],
  ["budget", { budgetCents: 100, currency: "SEK" }, undefined],
  ["budget", { ...WEEK, budgetMode: "lifetime" }, "fixFloors"],
  ["creative", { destinationKind: "custom", destinationUrl: "example.com" }, "invalidUrl"],
  ["creative", { destinationKind: "custom", destinationUrl: " HTTPS://example.com" }, undefined],
  ["creative", { destinationKind: "custom", destinationUrl: " " }, undefined],
  ["review", {}, "invalidSchedule"],
  ["review", { ...WEEK, networks: [] }, "pickNetwork"],
])("the %s step with %j: %s", (step, change, problem) =>
  expect(problemOf(step, { ...values, ...change }, descriptors)?.key).toBe(problem && `builder.${problem}`),
);

// Results may sit under `data.results` or `deployments`, and an entry that is no object, such as
// 7, is dropped. An explicit `ok` outranks a failed status, and an unknown status is read as null.
test.each([
  [{ data: { results: [{ status: "failed", last_error: "No" }, 7] } }, [{ ok: false, message: "No" }]],
  [{ deployments: [{ status: "failed", ok: true }, { status: "odd" }] }, [{ ok: true }, { ok: true, status: null }]],
  [{ data: {} }, []],
])("reads the results of %j", (body, results) => expect(readDeploymentResults(body)).toMatchObject(results));

// The gap crosses the end of a 28-day February, so the added keys must come from date arithmetic,
// not from counting up the day number.
test("the chart has the quiet days between those that were reported", () => {
  const days = withEveryDay(["2026-02-27", "2026-03-02"].map((key) => ({ key, spendCents: 5, revenueCents: 0 })));
  expect(days.map(({ key, spendCents }) => `${key.slice(5)} ${spendCents}`)).toEqual([
    "02-27 5",
    "02-28 0",
    "03-01 0",
    "03-02 5",
  ]);
});
