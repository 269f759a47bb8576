/*
 * Applies writes to a fixed second page of a plan and checks what becomes of its ideas, counts and
 * summaries when answers are late, partial or repeated. Some tests call `withIdea` and
 * `withoutIdea` as plain functions; the one on late answers goes through the shared `queryClient`,
 * which is emptied and given the same page before each test. The last test covers the fallbacks
 * when a plan is read and the body that is sent for it.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { parse } from "@/kernel/api/record";
import { queryClient } from "@/kernel/cache/query-client";
import { contentPlanCreateBody, ContentPlanDetail, ContentPlanItem, ContentPlansService } from "./content-plan";
import { discardMissing, patchPlan, planDetailQuery, withIdea, withoutIdea } from "./plan-cache";

/**
 * Without `lock_version` an idea has version 1. Its day lies one before the page's earliest, so
 * adding it widens the date range.
 */
const idea = (id: number, more = {}) => parse(ContentPlanItem, { id, planned_on: "2027-01-05", ...more });

/** The second page of 30, with ideas 30 to 59 of 100. */
const pageTwo = parse(ContentPlanDetail, {
  id: 3,
  lock_version: 7,
  items: Array.from({ length: 30 }, (_, place) => ({ id: 30 + place, lock_version: 2 })),
  items_pagination: { page: 2, per_page: 30, total: 100, total_pages: 4 },
  items_date_range: { earliest_planned_on: "2027-01-06", latest_planned_on: "2027-01-20" },
  item_media_kinds: ["reel"],
  item_asset_ids: [5],
});
const idsOf = ({ items }: ContentPlanDetail) => items.map(({ id }) => id);

test("a new idea stands at its place, if that is on the page, and counts once", () => {
  // Positions count from 0 over the whole plan: 45 less the 30 ideas of page one is place 15. With
  // no total in the answer, 100 becomes 101.
  const here = withIdea(pageTwo, { item: idea(900), position: 45, total: null, planRevision: 8 }, true);
  expect(idsOf(here).indexOf(900)).toBe(15);
  expect(here).toMatchObject({ lockVersion: 8, itemsPagination: { total: 101 } });
  // 10 less 30 is below 0, so the idea belongs to an earlier page. Only the counts change, and 120
  // ideas still make 4 pages.
  const elsewhere = withIdea(pageTwo, { item: idea(900), position: 10, total: 120, planRevision: 8 }, true);
  expect(idsOf(elsewhere)).toEqual(idsOf(pageTwo));
  expect(elsewhere.itemsPagination).toMatchObject({ total: 120, totalPages: 4 });
  // The same answer again: idea 900 is already held at that version, so it is neither inserted nor
  // counted twice.
  expect(withIdea(here, { item: idea(900), position: 45, total: null, planRevision: 8 }, true)).toEqual(here);
});

test("a changed idea moves, leaves the page, or stays where an answer comes late", () => {
  // Version 3 beats the held version 2, so the change counts as news.
  const item = idea(40, { lock_version: 3, media_kind: "story", asset_ids: [9, 2] });
  const moved = withIdea(pageTwo, { item, position: 30, total: 100, planRevision: 8 });
  expect(idsOf(moved)[0]).toBe(40);
  expect(moved).toMatchObject({
    itemsDateRange: { earliestPlannedOn: "2027-01-05", latestPlannedOn: "2027-01-20" },
    itemMediaKinds: ["reel", "story"],
    itemAssetIds: [2, 5, 9],
  });
  // 70 less 30 is 40, past the 30 places of this page.
  expect(idsOf(withIdea(pageTwo, { item, position: 70, total: 100, planRevision: 8 }))).not.toContain(40);
  // Behind on both counts: version 1 against 2 for the idea, and revision 6 against 7 for the
  // plan, so the total of 90 is ignored too.
  const late = { item: idea(40, { lock_version: 1 }), position: 30, total: 90, planRevision: 6 };
  expect(withIdea(pageTwo, late)).toEqual(pageTwo);
});

test("a deleted idea goes, and nothing counts below nothing", () => {
  const gone = withoutIdea(pageTwo, 40, { total: null, position: null, planRevision: 8 });
  expect(idsOf(gone)).not.toContain(40);
  expect(gone.itemsPagination.total).toBe(99);
  // Taking one from a total of 0 would give -1; the count stops at 0.
  const none = { ...pageTwo, itemsPagination: { ...pageTwo.itemsPagination, total: 0 } };
  expect(withoutIdea(none, 40, { total: null, position: null, planRevision: 8 }).itemsPagination.total).toBe(0);
});

const plan = { brandId: "10", planId: "3" };
const query = planDetailQuery(plan, 2, 30);
/**
 * Stale at once, so the seeded page doesn't answer in place of the service; without retries the
 * first refusal comes straight through.
 */
const read = () => queryClient.fetchQuery({ ...query, staleTime: 0, retry: false });

beforeEach(() => {
  queryClient.clear();
  queryClient.setQueryData(query.queryKey, pageTwo);
});

test("a late answer brings back neither an older plan nor an idea that is gone", async () => {
  const answer = vi.spyOn(ContentPlansService, "get").mockResolvedValue(pageTwo);
  // The cache is now at revision 8 while the service still answers with 7, which must be refused.
  patchPlan(plan, (page) => ({ ...page, lockVersion: 8 }));
  await expect(read()).rejects.toThrow("Content plan detail is older than the latest confirmed revision");
  expect(queryClient.getQueryData(query.queryKey)).toMatchObject({ lockVersion: 8 });

  // Revision 9 is new enough to be accepted but still contains idea 40, so only the list of
  // missing ideas can take it out.
  answer.mockResolvedValue({ ...pageTwo, lockVersion: 9 });
  discardMissing(plan, 40);
  const again = await read();
  expect(idsOf(again)).not.toContain(40);
  expect(again.itemsPagination.total).toBe(99);
});

test("a plan is read with its fallbacks, and sent with its event if it has one", () => {
  // Neither 0 nor 1.5 counts as an id, 7 is no record, and a title of spaces is none, so one
  // account and one asset remain.
  const odd = {
    objective: "fame",
    status: "lost",
    event: { id: 0 },
    accounts: [{ id: 0 }, 7, { id: 2 }],
    assets: [
      { id: 0, title: "A" },
      { id: 1.5, title: "A" },
      { id: 2, title: " " },
      { id: 3, title: " Poster " },
    ],
  };
  expect(parse(ContentPlanDetail, odd)).toMatchObject({
    objective: "engage",
    status: "draft",
    lockVersion: 1,
    event: null,
    accounts: [{ id: 2 }],
    assets: [{ id: 3, title: "Poster" }],
  });
  const input = { ...pageTwo, title: " Winter ", eventId: 101 };
  expect(contentPlanCreateBody(input)).toMatchObject({ title: "Winter", event_id: 101 });
  expect(contentPlanCreateBody({ ...input, eventId: null })).not.toHaveProperty("event_id");
});
