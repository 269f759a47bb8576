import { MINUTE } from "../../clock.ts";
import { momentAt } from "../../events/event-rules.ts";
import { seriesOfEvent } from "../../events/series.ts";
import { isOnSale } from "../../outside/shop.ts";
import { sum } from "../../rows.ts";
import { soldOf } from "../../sales/ledger.ts";
import { table } from "../../table.ts";
import { isCancelled, isDayUnknown, isPublic, ticketTypes } from "../../tickets/inventory.ts";
import { isSoldOut, typesForEverybody } from "../../tickets/on-offer.ts";
import type { EventRow, World } from "../../world.ts";
import { sendCampaign } from "../outbox.ts";
import { createCampaign } from "../records.ts";
import { recipeOf } from "./recipes.ts";
import { automations, fromRecipe, type AutomationRow } from "./records.ts";

/** How soon a moved event or a share of sales is noticed. */
const LOOK_EVERY = 15 * MINUTE;

/** By "<automation's id> <event's id> <the day that the event then had>". */
export const runs = table<{ id: string; automation: AutomationRow; eventId: string; day: string; at: number }>();
const watches = new WeakMap<World, object>();

export const scopeOf = ({ event_id, series_id }: AutomationRow) => (event_id ? "event" : series_id ? "series" : "all");
const narrownessOf = (row: AutomationRow) => ["all", "series", "event"].indexOf(scopeOf(row));
const isVersionOf = (one: AutomationRow, other: AutomationRow) =>
  one.brandId === other.brandId && one.recipe === other.recipe && one.channel === other.channel;

export const covers = (world: World, { brandId, event_id, series_id }: AutomationRow, event: EventRow): boolean =>
  event.ownerId === brandId &&
  (event_id ? event_id === event.id : !series_id || seriesOfEvent(world, event)?.id === series_id);

/** Of the versions that are switched on, the narrowest goes out for an event. */
export function replacementOf(world: World, row: AutomationRow, event: EventRow): AutomationRow | undefined {
  const [narrowest] = automations(world)
    .all((other) => other.status === "active" && isVersionOf(other, row) && covers(world, other, event))
    .toSorted((one, other) => narrownessOf(other) - narrownessOf(one));
  return narrowest && scopeOf(narrowest) !== scopeOf(row) ? narrowest : undefined;
}

const anchorOf = (row: AutomationRow) => recipeOf(row.recipe)?.anchor;
const dayOf = ({ startDate = "" }: EventRow) => startDate.slice(0, 10);

function dueAt(world: World, row: AutomationRow, event: EventRow): number | undefined {
  const anchor = anchorOf(row);
  const date = anchor === "end" ? event.endDate : event.startDate;
  if (!date || isDayUnknown(event)) return undefined;
  if (anchor !== "sell_through") return +momentAt(event, date) + (row.offset_minutes ?? 0) * MINUTE;
  const types = ticketTypes(world).all(({ eventId }) => eventId === event.id);
  const share = sum(types, (type) => soldOf(world, type)) / sum(types, ({ maxInventory }) => maxInventory);
  const isReached = share * 100 >= (row.threshold_percent ?? 85) && momentAt(event, date) > world.now();
  return isReached ? +world.now() : undefined;
}

/** Nobody is invited to buy what can't be bought. */
export const hasTicketsLeft = (world: World, event: EventRow): boolean =>
  isOnSale(world, event) && typesForEverybody(world, event).some((type) => !isSoldOut(world, type));

/** Fans in general aren't invited to what is for others only, nor to a private event but by its own version. */
function isWanted(world: World, row: AutomationRow, event: EventRow): boolean {
  if (recipeOf(row.recipe)?.purpose !== "marketing") return true;
  const isForFans = isPublic(event) || (!!row.event_id && !event.flagInvitationsOnly);
  return hasTicketsLeft(world, event) && (isForFans || !row.audience.type.startsWith("brand_"));
}

function fire(world: World, row: AutomationRow, event: EventRow): void {
  const { brandId, channel, audience, subject, preheader, body, sms_body, design_document, design_id } = row;
  const recipe = recipeOf(row.recipe)!;
  const day = dayOf(event);
  const run = { automation: { ...row }, eventId: event.id, day, at: +world.now() };
  runs(world).add({ ...run, id: `${row.id} ${event.id} ${day}` });
  const campaign = createCampaign(world, {
    ...structuredClone({ brandId, channel, audience, subject, preheader, body, sms_body, design_document, design_id }),
    name: row.name || recipe.name,
    purpose: recipe.purpose,
    event_id: event.id,
    origin: "automation",
    automationId: row.id,
  });
  sendCampaign(world, campaign);
}

/** Neither it nor what a narrower version stood in for goes out for an event again, unless that has moved to another day. */
const hasGoneOut = (world: World, row: AutomationRow, event: EventRow) =>
  runs(world).all(
    ({ automation: ran, eventId, day }) =>
      eventId === event.id &&
      (day === dayOf(event) || anchorOf(ran) === "sell_through") &&
      (ran.id === row.id || (isVersionOf(ran, row) && narrownessOf(ran) > narrownessOf(row))),
  ).length > 0;

/** Who has a ticket is reminded, too, once the event's page has been taken down. */
const isAnnounced = ({ status, hasSales }: EventRow) => status === "published" || !!hasSales;

/** Sends what has become due, and keeps looking for as long as anything is switched on. */
export function watchAutomations(world: World, lastLook = +world.now()): void {
  const now = +world.now();
  const active = automations(world).all(({ status }) => status === "active");
  let next = now + LOOK_EVERY;
  for (const row of active)
    for (const event of world.events.all((each) => isAnnounced(each) && covers(world, row, each))) {
      if (isCancelled(event) || hasGoneOut(world, row, event) || replacementOf(world, row, event)) continue;
      const due = dueAt(world, row, event) ?? Infinity;
      if (due > now) next = Math.min(next, due);
      else if (due >= lastLook && isWanted(world, row, event)) fire(world, row, event);
    }
  const watch = {};
  watches.set(world, watch);
  if (active.length) world.clock.at(new Date(next), () => watches.get(world) === watch && watchAutomations(world, now));
}

/** Switches a recipe on as it comes. */
export function createAutomation(world: World, values: Partial<AutomationRow> & { brandId: string; recipe: string }) {
  const row = automations(world).create({ ...fromRecipe(values.recipe), version: 1, ...values });
  watchAutomations(world);
  return row;
}
