import { queryOptions } from "@tanstack/react-query";
import { isPassingFailure } from "@/kernel/api/failures";
import { patchQuery } from "@/kernel/cache/patch";
import { queryClient } from "@/kernel/cache/query-client";
import { keyOfPath } from "@/kernel/cache/refresh";
import {
  ContentPlansService,
  planPath,
  type ContentPlanDetail,
  type ContentPlanItem,
  type ContentPlanItemWriteResult,
} from "./content-plan";

type Written = Omit<ContentPlanItemWriteResult, "item">;

const ascending = (ids: number[]) => [...new Set(ids)].toSorted((a, b) => a - b);

/** What is known of all ideas, once this one is among them. */
function widened(page: ContentPlanDetail, { plannedOn, mediaKind, assetIds }: ContentPlanItem) {
  const { earliestPlannedOn: first, latestPlannedOn: last } = page.itemsDateRange ?? {};
  return {
    itemsDateRange: page.itemsDateRange && {
      earliestPlannedOn: first && plannedOn < first ? plannedOn : (first ?? null),
      latestPlannedOn: last && plannedOn > last ? plannedOn : (last ?? null),
    },
    itemMediaKinds: page.itemMediaKinds && [...new Set([...page.itemMediaKinds, mediaKind])],
    itemAssetIds: page.itemAssetIds && ascending([...page.itemAssetIds, ...assetIds]),
  };
}

/** The answer's count of ideas, unless the page has a newer one. */
function counted(page: ContentPlanDetail, { total, planRevision }: Written, guess: number) {
  const isNews = planRevision !== null && planRevision >= page.lockVersion;
  const all = isNews ? (total ?? Math.max(0, guess)) : page.itemsPagination.total;
  return {
    lockVersion: Math.max(page.lockVersion, planRevision ?? 0),
    itemsPagination: { ...page.itemsPagination, total: all, totalPages: Math.ceil(all / page.itemsPagination.perPage) },
  };
}

/** A page of a plan's ideas after one was added or changed: it stands at its place, if that is on this page. */
export function withIdea(page: ContentPlanDetail, answer: ContentPlanItemWriteResult, isNew = false) {
  const { item, position, planRevision } = answer;
  const { page: number, perPage, total } = page.itemsPagination;
  const held = page.items.find(({ id }) => id === item.id);
  const isNews = held ? held.lockVersion < item.lockVersion : planRevision !== null && planRevision >= page.lockVersion;
  const counts = counted(page, answer, total + (isNew && !held && position !== null ? 1 : 0));
  if (!isNews) return { ...page, ...counts };

  const others = page.items.filter((each) => each !== held);
  const place = position === null ? (held ? page.items.indexOf(held) : -1) : position - (number - 1) * perPage;
  const isHere = place >= 0 && place < perPage;
  const items = isHere ? others.toSpliced(place, 0, item).slice(0, perPage) : others;
  return { ...page, ...counts, ...widened(page, item), items };
}

export function withoutIdea(page: ContentPlanDetail, itemId: number, answer: Written): ContentPlanDetail {
  const items = page.items.filter(({ id }) => id !== itemId);
  const gone = page.items.length - items.length;
  return { ...page, ...counted(page, answer, page.itemsPagination.total - gone), items };
}

/** A server that lags behind its own answers must not bring back what has been changed since. */
class OutdatedPlan extends Error {
  constructor() {
    super("Content plan detail is older than the latest confirmed revision");
  }
}

export interface PlanAddress {
  brandId: string;
  planId: string;
}

const keyOfPlan = ({ brandId, planId }: PlanAddress) => keyOfPath(planPath(brandId, planId));

const cachedPages = (plan: PlanAddress) =>
  queryClient.getQueriesData<ContentPlanDetail>({ queryKey: [...keyOfPlan(plan), "ideas"] });

/** Changes every page of the plan that the cache holds. */
export function patchPlan(plan: PlanAddress, change: (page: ContentPlanDetail) => ContentPlanDetail): void {
  for (const [queryKey] of cachedPages(plan)) patchQuery<ContentPlanDetail>(queryKey, (page) => page && change(page));
}

const keyOfMissing = (plan: PlanAddress) => [...keyOfPlan(plan), "missing"];
const missingIn = (plan: PlanAddress) => queryClient.getQueryData<number[]>(keyOfMissing(plan)) ?? [];

/** Takes an idea off that the server no longer has, for good. */
export function discardMissing(plan: PlanAddress, itemId: number): void {
  queryClient.setQueryData(keyOfMissing(plan), [...missingIn(plan), itemId]);
  patchPlan(plan, (page) => withoutIdea(page, itemId, { total: null, position: null, planRevision: page.lockVersion }));
}

export const IDEAS_A_PAGE = 30;
const TRIES = 4;

/** A plan with one page of its ideas. */
export const planDetailQuery = (plan: PlanAddress, page: number, perPage: number) =>
  queryOptions({
    queryKey: [...keyOfPlan(plan), "ideas", { page, perPage }],
    async queryFn({ signal }) {
      const fetched = await ContentPlansService.get(plan.brandId, plan.planId, page, perPage, signal);
      const known = cachedPages(plan).map(([, cached]) => cached?.lockVersion ?? 0);
      if (fetched.lockVersion < Math.max(0, ...known)) throw new OutdatedPlan();
      const none = { total: null, position: null, planRevision: fetched.lockVersion };
      return missingIn(plan).reduce((rest, itemId) => withoutIdea(rest, itemId, none), fetched);
    },
    staleTime: 20_000,
    // Each try waits longer, until the server has caught up.
    retry: (failures, failure) => failures < (failure instanceof OutdatedPlan ? TRIES : 1) && isPassingFailure(failure),
  });
