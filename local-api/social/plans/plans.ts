/*
 * Serves content plans and the ideas in them: the assets to choose from, the routes for plans, the
 * routes for ideas, and a separate one that deletes an idea. Plans and ideas are two tables,
 * joined by planId. Each write to an idea also raises the lock_version of its plan through moveOn,
 * and the answers about an idea carry that number, so that a page showing the whole plan can keep
 * up. itemsOf gives the one order that positions, pages and date ranges are taken from.
 */
import { MEDIA_KINDS } from "../../../src/social/media-kinds.ts";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { assets } from "../../marketing/assets.ts";
import { nameOf } from "../../names.ts";
import { pageOf, searchIn } from "../../paging.ts";
import { addResource } from "../../resource.ts";
import { brandFor } from "../../rights.ts";
import { table } from "../../table.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { accounts } from "../network/accounts.ts";
import { seedPlanItems, seedPlans } from "./seed.ts";

interface Kept {
  id: string;
  brandId: string;
  updated_by_customer_id: number;
  updated_at: string;
  /**
   * Starts at 1 in the seed. Deleting an idea requires the current number, so that nobody deletes
   * what somebody else has just changed.
   */
  lock_version: number;
}

/** Ideas for posts over some days. */
export interface PlanRow extends Kept {
  event_id: number | null;
  title: string;
  brief: string;
  objective: string;
  starts_on: string;
  ends_on: string;
  status: string;
  account_ids: number[];
  asset_ids: number[];
  created_by_customer_id: number;
  created_at: string;
}

export interface PlanItemRow extends Kept {
  /**
   * The plan's id as text, the way the plans table keys it. showItem turns it into the number
   * plan_id.
   */
  planId: string;
  planned_on: string;
  phase: string;
  title: string;
  concept: string;
  caption_direction: string;
  media_kind: string;
  status: string;
  assignee_customer_id: number | null;
  asset_ids: number[];
}

const plans = table<PlanRow>(seedPlans);
export const planItems = table<PlanItemRow>(seedPlanItems);

const PLANS = "brand/:brandId/social/content-plans";
const ITEMS = `${PLANS}/:planId/items`;
const MAY = "brand.social.publish";

/**
 * Gives null when no user is found, so an idea without an assignee shows null.
 */
function personOf(world: World, id: number | null) {
  const user = world.users.find(id ?? undefined);
  return user ? { id, display_name: nameOf(user), email: user.email } : null;
}

/**
 * Sorted by day, and within a day by id as a number, so that idea 9 comes before idea 10. As text,
 * 10 would come first.
 */
const itemsOf = (world: World, planId: string) =>
  planItems(world)
    .all((item) => item.planId === planId)
    .toSorted((a, b) => a.planned_on.localeCompare(b.planned_on) || Number(a.id) - Number(b.id));

function showAsset(world: World, id: string | number) {
  const asset = assets(world).find(id);
  // The ids go out as numbers, which is how the asset_ids of plans and ideas hold them.
  return asset && { ...asset, id: Number(asset.id), event_id: asset.eventId ? Number(asset.eventId) : null };
}

/** With what a write has changed about the whole plan. */
function showItem(world: World, { brandId: _brand, planId, ...item }: PlanItemRow) {
  // The whole plan is read, not one page of it, so the position counts from 0 over all its ideas.
  // The plan itself must exist, as its lock_version is read without a check.
  const all = itemsOf(world, planId);
  return {
    ...item,
    id: Number(item.id),
    plan_id: Number(planId),
    assignee: personOf(world, item.assignee_customer_id),
    updated_by: personOf(world, item.updated_by_customer_id),
    plan_items_total: all.length,
    plan_item_position: all.findIndex(({ id }) => id === item.id),
    plan_lock_version: plans(world).find(planId)!.lock_version,
  };
}

function showPlan(world: World, { brandId, ...plan }: PlanRow, query: Record<string, string | undefined>) {
  // Only items is cut into pages. The date range, media kinds and asset ids further down are taken
  // from all ideas, so they stay the same from page to page. With the 40 seeded ideas and 30 to a
  // page there are 2 pages.
  const all = itemsOf(world, plan.id);
  const { rows, page, perPage, total } = pageOf(all, { page: query.item_page, per_page: query.item_per_page }, 30);
  const event = world.events.find(plan.event_id ?? undefined);
  return {
    ...plan,
    id: Number(plan.id),
    brand_id: Number(brandId),
    updated_by: personOf(world, plan.updated_by_customer_id),
    event: event ? { id: Number(event.id), name: event.displayName } : null,
    accounts: plan.account_ids.flatMap((id) => {
      // An account that can't be found is dropped from the list. For the others, the number held
      // by the plan replaces the account's own id.
      const account = accounts(world).find(id);
      return account ? { ...account, id } : [];
    }),
    assets: plan.asset_ids.map((id) => showAsset(world, id)),
    items: rows.map((item) => showItem(world, item)),
    items_pagination: { page, per_page: perPage, total, total_pages: Math.ceil(total / perPage) },
    items_date_range: {
      earliest_planned_on: all[0]?.planned_on ?? null,
      latest_planned_on: all.at(-1)?.planned_on ?? null,
    },
    item_media_kinds: [...new Set(all.map(({ media_kind }) => media_kind))],
    item_asset_ids: [...new Set(all.flatMap(({ asset_ids }) => asset_ids))].toSorted((a, b) => a - b),
  };
}

export function addPlans(api: Api): void {
  const { app, world } = api;

  app.get("/api/brand/:brandId/social/content-plan-assets", (c) => {
    const brand = brandFor(c, MAY);
    const { event_id, selected_ids = "" } = c.req.query();
    const selected = selected_ids.split(",");
    // The brand's own assets are offered whatever event is asked for. Assets of an event are
    // offered if the brand owns that event, and event_id narrows down only these.
    const isOffered = (eventId?: string, brandId?: string) =>
      brandId === brand.id || (world.events.find(eventId)?.ownerId === brand.id && (!event_id || event_id === eventId));
    const offered = assets(world).all((asset) => isOffered(asset.eventId, asset.brandId));
    const found = searchIn(offered, c.req.query(), ({ title, description }) => [title, description]);
    // Assets already chosen stay in the answer even when the search doesn't match them, and come
    // first. Those that the search did find are left out here, so that none is listed twice.
    const chosen = assets(world).all(({ id }) => selected.includes(id) && !found.some((asset) => asset.id === id));
    return c.json({ data: { items: [...chosen, ...found].map(({ id }) => showAsset(world, id)) } });
  });

  const stamp = (user: { id: string }) => ({
    updated_by_customer_id: Number(user.id),
    updated_at: toApiTime(world.now()),
  });
  addResource(api, {
    path: PLANS,
    table: plans,
    may: MAY,
    only: ["list", "read", "create", "change"],
    version: "lock_version",
    fields: {
      event_id: null,
      title: "",
      brief: "",
      objective: "engage",
      starts_on: "",
      ends_on: "",
      status: "active",
      account_ids: [],
      asset_ids: [],
    },
    // Each entry is a message, or false when the field is fine. Days are compared as text, and a
    // plan of a single day passes because only an earlier last day is refused.
    check: ({ title, starts_on, ends_on }) => ({
      title: !title && "Give the plan a name",
      starts_on: !starts_on && "Choose the first day",
      ends_on: ends_on < starts_on && "The last day comes after the first",
    }),
    // The creator is written once here, while stamp is used again on each change.
    onCreate: (_plan, { user }) => ({
      ...stamp(user),
      created_by_customer_id: Number(user.id),
      created_at: toApiTime(world.now()),
    }),
    onChange: (_plan, { user }) => stamp(user),
    filters: ["status", "event_id"],
    search: ({ title, brief }) => [title, brief],
    perPage: 20,
    // The query is passed on because item_page and item_per_page choose which ideas come with the
    // plan.
    show: (plan, { query }) => showPlan(world, plan, query),
    list: ({ rows, page, perPage, total }) => ({
      data: { items: rows, pagination: { page, per_page: perPage, total, total_pages: Math.ceil(total / perPage) } },
    }),
  });

  /** Each change of an idea is one of its plan. */
  function moveOn(planId: string): void {
    // The plan must exist. The callers below take planId from an idea that has been written or
    // found.
    plans(world).find(planId)!.lock_version += 1;
  }
  const { rowFor } = addResource(api, {
    path: ITEMS,
    table: planItems,
    may: MAY,
    only: ["read", "create", "change"],
    version: "lock_version",
    fields: {
      planned_on: "",
      phase: "build_interest",
      title: "",
      concept: "",
      caption_direction: "",
      media_kind: "photo",
      status: "idea",
      assignee_customer_id: null,
      asset_ids: [],
    },
    check({ brandId, planId, title, planned_on, media_kind }) {
      const plan = plans(world).find(planId);
      // Covers a plan that doesn't exist as well as one of another brand: without a plan the left
      // side is undefined, which is no brand's id.
      if (plan?.brandId !== brandId) throw new Refusal(404, "This plan doesn't exist any more");
      // An archived plan takes no new ideas and no changes to those it has.
      if (plan.status === "archived") throw new Refusal(422, "This plan is archived");
      return {
        title: !title && "Give the idea a title",
        planned_on: !planned_on && "Choose a day",
        media_kind: !MEDIA_KINDS.some((kind) => kind === media_kind) && "There is no such kind of post",
      };
    },
    onCreate: (_item, { user }) => stamp(user),
    onChange: (_item, { user }) => stamp(user),
    // Runs moveOn only if there is a row after the write. The delete route below calls moveOn
    // itself.
    onWritten: ({ after }) => after && moveOn(after.planId),
    show: (item) => showItem(world, item),
  });
  app.delete(`/api/${ITEMS}/:id`, async (c) => {
    const item = await rowFor(c, MAY);
    const { lock_version } = await readAttributes<{ lock_version?: number }>(c);
    // A request without lock_version is refused too, as undefined equals no number. The refusal
    // carries the idea as it is now, so the caller can show what changed.
    if (lock_version !== item.lock_version)
      throw new Refusal(409, "Somebody else has changed this", { data: showItem(world, item) });
    // The order matters for the answer: the idea has to be gone before the rest is counted, and
    // moveOn has to run before the plan's number is read. Deleting one of 40 ideas from a plan at
    // lock_version 1 answers 39 and 2.
    planItems(world).remove(item.id);
    moveOn(item.planId);
    const { lock_version: plan_lock_version } = plans(world).find(item.planId)!;
    return c.json({ data: { plan_items_total: itemsOf(world, item.planId).length, plan_lock_version } });
  });
}
