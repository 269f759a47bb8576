/*
 * Holds the definitions to what the rest relies on: ids that differ, texts that exist and
 * addresses that lead to the right tour. The definitions are gathered from their folder, so a new
 * file there is checked without being listed. The address tests go through the registry with the
 * user's rights, just as a lookup for a real location would.
 */
import { expect, test } from "vitest";
import { loadTexts } from "@/test/texts";
import { getWalkthroughForLocation, walkthroughRegistry } from "./registry";
import type { WalkthroughConfig } from "./walkthrough";

/**
 * Modules may export other objects as well; only those with steps are kept.
 */
const isWalkthrough = (value: object): value is WalkthroughConfig => "steps" in value;
const walkthroughs = Object.values(import.meta.glob<Record<string, object>>("./definitions/*.ts", { eager: true }))
  .flatMap((module) => Object.values(module))
  .filter(isWalkthrough);

test("no two walkthroughs share an id, or seeing one would hide the other", () => {
  const ids = walkthroughs.map(({ id }) => id);
  // Without a known id in the list, a pattern that matched no file would let the next check pass
  // on nothing.
  expect(ids).toContain("dashboard-home-v1");
  expect(ids.filter((id, index) => ids.indexOf(id) !== index)).toEqual([]);
});

test("every step and every tour button has its texts", async () => {
  // Builds the same default keys as useStepTexts, so a change to the path there has to be made
  // here too.
  const stepKeys = walkthroughs.flatMap(({ id, steps }) =>
    steps.flatMap(({ id: step, titleKey, bodyKey }) => [
      titleKey ?? `walkthroughs:steps.${id}.${step}.title`,
      bodyKey ?? `walkthroughs:steps.${id}.${step}.body`,
    ]),
  );
  const keys = [...stepKeys, ...walkthroughRegistry.map(({ labelKey }) => `nav:${labelKey}`)];
  const texts = await loadTexts([...new Set(keys.map((key) => key.split(":")[0]!))]);
  // The card translates without passing values, so a text with a placeholder would show its
  // braces. A failure lists the keys concerned.
  expect(keys.filter((key) => !texts.exists(key) || texts.t(key).includes("{{"))).toEqual([]);
});

// The pairs that look alike matter most: the tab in the query picks another tour of the same page,
// "new" is not taken for a batch id, and "classic" has a tour under an event but none under a
// brand.
test.each([
  ["/", "dashboard-home-v1"],
  ["/event/7/tickets", "event-tickets-inventory-v1"],
  ["/event/7/tickets/?tab=settings", "event-tickets-settings-v1"],
  ["/event/7/insights/forecast", "event-insights-v1"],
  ["/event/7/messaging/classic", "messaging-page-v1"],
  ["/event/7/messaging/sms", "messaging-page-v1"],
  ["/brand/3/messaging", "messaging-suite-v1"],
  ["/brand/3/messaging/campaigns/12", "messaging-composer-v1"],
  ["/brand/3/messaging/classic", undefined],
  ["/brand/3/event-operations", "venue-ops-v1"],
  ["/brand/3/event-operations/spend", "brand-spend-v1"],
  ["/brand/3/banking/beneficiaries", "vault-recipients-v1"],
  ["/brand/3/banking/payment-batches/new", "vault-payment-batch-builder-v2"],
  ["/brand/3/banking/payment-batches/9", "vault-payment-batch-detail-v1"],
  ["/brand/3/banking/constructor", undefined],
  ["/signin", undefined],
])("%s is explained by %s", async (address, id) => {
  // The base is only there so that a bare path can be parsed.
  const { pathname, search } = new URL(address, "https://dashboard.example");
  const rights = { canManageSocialFans: true, canSeeEventSalesAnalytics: true };
  expect((await getWalkthroughForLocation({ pathname, search, ...rights }))?.config.id).toBe(id);
});

test("figures that the user may not see are not toured", async () => {
  const rights = { canManageSocialFans: true, canSeeEventSalesAnalytics: false };
  expect(await getWalkthroughForLocation({ pathname: "/event/7/insights", search: "", ...rights })).toBeNull();
});
