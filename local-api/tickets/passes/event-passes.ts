/*
 * Serves a brand's pass types to its managers, with the events each type covers, the passes sold
 * and the bookings made with them. Sales figures and statuses aren't stored on the pass type: they
 * are worked out on each read from the sold passes and redemptions, through usageOf and
 * isStanding. Cancelling a redemption goes to the order behind it, because the state of that order
 * decides whether the booking counts. Which events a type covers is replaced as a whole list by
 * the PUT route.
 */
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { eventSeries } from "../../events/series.ts";
import { nameOf } from "../../names.ts";
import { paged } from "../../paging.ts";
import { addResource } from "../../resource.ts";
import { sum } from "../../rows.ts";
import { findOrder } from "../../sales/ledger.ts";
import { cancelOrder } from "../../sales/writes.ts";
import type { World } from "../../world.ts";
import { countProblem, isCount } from "../checks.ts";
import { ticketTypes } from "../inventory.ts";
import {
  BLANK_PASS_TYPE,
  coveredEvents,
  eligibleEventsOf,
  isForSale,
  passTypes,
  type PassTypeRow,
} from "./event-pass-records.ts";
import { PASS_SHOP_PATH } from "./pass-shop.ts";
import { isStanding, redemptions, soldPasses, usageOf } from "./sold-passes.ts";

/**
 * Joins each pass with its usage, so a booking whose order no longer stands counts nowhere here.
 * One active pass of 5400 with 3 credits and one booking of 1800 gives 1 used, 2 outstanding, 1800
 * allocated and 3600 unallocated. Expired passes keep their unused credits in the total but add 0
 * to the outstanding ones.
 */
function statsOf(world: World, { id }: PassTypeRow) {
  const passes = soldPasses(world)
    .all(({ passTypeId }) => passTypeId === id)
    .map((pass) => ({ ...pass, ...usageOf(world, pass) }));
  const used = sum(passes, ({ booked }) => booked.length);
  return {
    passes_sold: passes.length,
    credits_used: used,
    credits_total: sum(passes, ({ credits }) => credits),
    credits_outstanding: sum(passes, ({ status, credits, booked }) =>
      status === "active" ? credits - booked.length : 0,
    ),
    redemptions: used,
    allocated_amount: sum(passes, ({ price, unallocated }) => price - unallocated),
    unallocated_amount: sum(passes, ({ unallocated }) => unallocated),
  };
}

/**
 * The order matters: isCount narrows the unknown value to a number, which the comparison needs.
 * The upper limit itself is allowed.
 */
const isUpTo = (value: unknown, most: number) => isCount(value, 1) && value <= most;
/**
 * Null and an empty text mean "left blank" and give false, which is no problem. A 0 isn't blank,
 * so it goes through countProblem.
 */
const blankOrCount = (value: unknown) => value !== null && value !== "" && countProblem(value);

export function addEventPassRoutes(api: Api): void {
  const { app, world } = api;
  const base = "brand/:brandId/pass-types";

  const resource = addResource(api, {
    path: base,
    table: passTypes,
    may: "brand.manage",
    only: ["list", "read", "create", "change"],
    fields: BLANK_PASS_TYPE,
    // Each entry is false when the field is fine, or the message to show. The end date matters
    // only in fixed mode and the months only in rolling mode. The series is looked at only when
    // the request sends one, and an unknown series fails too, since undefined never equals the
    // brand.
    check: (type, { sent }) => ({
      name: !type.name.trim() && "Required",
      credits_per_pass: !isUpTo(type.credits_per_pass, 100) && "Must be from 1 to 100",
      price: blankOrCount(type.price),
      max_inventory: blankOrCount(type.max_inventory),
      valid_until: type.validity_mode === "fixed" && !type.valid_until && "Required",
      rolling_months: type.validity_mode === "rolling" && !isUpTo(type.rolling_months, 120) && "Must be from 1 to 120",
      series_id:
        !!sent.series_id &&
        eventSeries(world).find(String(sent.series_id))?.brandId !== type.brandId &&
        "Not a series of this brand",
    }),
    onCreate: () => ({ eligible_events: [] }),
    show: (type) => ({
      ...type,
      series_id: eventSeries(world).find(type.series_id ?? undefined)?.id ?? null,
      eligible_events: eligibleEventsOf(world, type),
      stats: statsOf(world, type),
      buy_url: isForSale(world, type) ? `${PASS_SHOP_PATH}/${type.id}` : null,
    }),
    list: paged.items,
    // toReversed makes a new array, so the one passed in keeps its order.
    arrange: (rows) => rows.toReversed(),
  });
  resource.addAction("archive", () => ({ isArchived: true }));

  app.get(`/api/${base}/:id/events`, async (c) => {
    const data = coveredEvents(world, await resource.rowFor(c)).map(({ event, isOfSeries, ticketTypeId }) => ({
      event_id: event.id,
      name: event.displayName,
      start_date: event.startDate,
      source: isOfSeries ? "series" : "manual",
      ticket_type_id: ticketTypeId,
      ticket_type_name: ticketTypes(world).find(ticketTypeId ?? "")?.displayName,
    }));
    return c.json({ data });
  });

  app.put(`/api/${base}/:id/events`, async (c) => {
    const type = await resource.rowFor(c);
    // A body without events counts as an empty list, which clears the selection.
    const { events = [] } = await readAttributes<{ events?: { event_id: number; ticket_type_id: number | null }[] }>(c);
    // The new list is assigned only once every row has passed, so one refused row leaves the old
    // selection untouched.
    type.eligible_events = events.map(({ event_id, ticket_type_id }) => {
      const event = world.events.find(event_id);
      const owner = ticket_type_id ? ticketTypes(world).find(ticket_type_id)?.eventId : undefined;
      if (event?.ownerId !== type.brandId || (owner && owner !== event.id))
        throw new Refusal(422, "This isn't one of the brand's events or tickets");
      // Ids arrive as numbers but are kept as text, like the ids of the rows they point to.
      return { event_id: event.id, ticket_type_id: ticket_type_id ? String(ticket_type_id) : null };
    });
    return c.json({ data: type.eligible_events });
  });

  addResource(api, {
    path: `${base}/:passTypeId/passes`,
    table: soldPasses,
    may: "brand.manage",
    only: ["list"],
    list: paged.items,
    show(pass) {
      const { booked, status, unallocated } = usageOf(world, pass);
      const { id, buyer, credits, currency, validUntil, purchasedAt } = pass;
      const figures = { creditsUsed: booked.length, creditsTotal: credits, unallocatedAmount: unallocated };
      return {
        id,
        buyerName: nameOf(buyer),
        buyerEmail: buyer.email,
        ...figures,
        currency,
        validUntil,
        status,
        purchasedAt,
      };
    },
  });

  addResource(api, {
    path: `${base}/:passTypeId/redemptions`,
    table: redemptions,
    may: "brand.manage",
    only: ["list"],
    list: paged.items,
    show(row) {
      // Relies on every redemption having its pass in the table, which is where the buyer and the
      // currency come from.
      const { buyer, currency } = soldPasses(world).find(row.passId)!;
      const [eventName, status] = [
        world.events.find(row.eventId)?.displayName,
        isStanding(world, row) ? "redeemed" : "cancelled",
      ];
      return { ...row, buyerName: nameOf(buyer), buyerEmail: buyer.email, eventName, currency, status };
    },
  }).addAction("cancel", ({ orderId }) => cancelOrder(world, findOrder(world, orderId)!));
}
