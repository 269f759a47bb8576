// The kit that an outside team orders from the event's own.
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { dayAt } from "../../events/event-rules.ts";
import type { OrganisationRow } from "../../people/organisations.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { equipmentOrders, type EquipmentOrderRow } from "../../site/kit.ts";
import {
  canCancel,
  cancelledOrder,
  placeEquipmentOrder,
  priceListOf,
  progressOf,
  totalOf,
  type SentOrder,
} from "../../site/kit/order-routes.ts";
import { isDayUnknown } from "../../tickets/inventory.ts";
import { amend } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";
import { changeOrganisation, ORGANISATION_PAGE, refuseStale, type OrganisationSection } from "./opened.ts";

/**
 * The organisation's id is text and the order's reference a number, hence the conversion.
 */
const isOf =
  ({ id }: OrganisationRow) =>
  ({ organisation_id }: EquipmentOrderRow) =>
    organisation_id === Number(id);

/** From the day on which the kit is needed, only the event's own team takes an order back, and what is owed for it. */
function canTeamCancel(world: World, order: EquipmentOrderRow): boolean {
  // The order's event must exist, and it must have a start date if the order names no day of its
  // own.
  const event = world.events.find(order.eventId)!;
  // An order without its own day counts as needed from the event's first day. The first ten
  // characters of the start are its date.
  const neededFrom = order.needed_from ?? event.startDate!.slice(0, 10);
  // Dates written year first compare correctly as text. An order needed from the 14th can be
  // cancelled on the 13th but not on the 14th. While the event has no known day this limit falls
  // away, though canCancel must still agree.
  return canCancel(order) && (isDayUnknown(event) || dayAt(world, event.id) < neededFrom);
}

export const kitOrdersSection: OrganisationSection = {
  key: "kit_orders",
  dataOf(world, organisation) {
    // An item without a price isn't offered, while one at a price of 0 is.
    const items = priceListOf(world, organisation.eventId).filter(({ price_cents }) => price_cents !== null);
    const orders = equipmentOrders(world).all(isOf(organisation));
    // Earlier orders keep the section on the page even when nothing is on offer any more.
    if (!items.length && !orders.length) return undefined;
    return {
      items: items.map(({ quantity: _, version: __, ...item }) => item),
      orders: orders.toReversed().map((order) => {
        const { id, eventId: _, organisation_id: __, history, ...shown } = order;
        // The latest refusal or cancellation gives the reason. With neither in the history, or
        // without a note on it, the reason is null.
        const { note: reason = null } = history.findLast(({ kind }) => /^(declined|cancelled)$/.test(kind)) ?? {};
        const worked = {
          progress: progressOf(world, order),
          total_cents: totalOf(order),
          can_cancel: canTeamCancel(world, order),
          reason,
        };
        return { ...shown, ...worked, id: Number(id) };
      }),
    };
  },
};

export function addKitOrderActs({ app, world }: Api): void {
  const path = `${ORGANISATION_PAGE}/kit-orders`;

  app.post(path, async (c) => {
    const { link, organisation } = changeOrganisation(c);
    const { eventId, id } = organisation;
    const sent = await readAttributes<SentOrder & { request_key?: string }>(c);
    // Event, organisation and person come from the link and not from the body, so an order can't
    // be placed in another team's name.
    const by = { eventId, organisationId: Number(id), by: link.person, requestKey: sent.request_key };
    // A repeated request gets the first order back, with the same id and number, and no second one
    // is placed.
    const order = oncePerRequestKey(c, world, () => placeEquipmentOrder(world, by, sent), sent);
    return c.json({ data: { id: Number(order.id), number: order.number } }, 201);
  });

  app.post(`${path}/:id/cancel`, async (c) => {
    const { link, organisation } = changeOrganisation(c);
    const sent = await readAttributes<{ expected_version?: number }>(c);
    const order = equipmentOrders(world).find(c.req.param("id"));
    if (!order || !isOf(organisation)(order)) throw new Refusal(404, "This order doesn't exist any more");
    function cancel(): void {
      refuseStale(sent.expected_version, order!.version);
      // The page may have been read the day before, so can_cancel is worked out again at the
      // moment of cancelling. A late attempt gets a 409 even when its version is current.
      if (!canTeamCancel(world, order!))
        throw new Refusal(409, "This order can't be cancelled any more", { code: "version_conflict" });
      amend<EquipmentOrderRow>(world, "equipment_order", order!, cancelledOrder(world, order!, link.person));
    }
    // The checks run inside the keyed function, so repeating a cancellation that went through
    // isn't refused because the order is already cancelled.
    oncePerRequestKey(c, world, cancel, sent);
    return c.json({ data: { id: Number(order.id) } });
  });
}
