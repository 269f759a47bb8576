import { randomUUID } from "node:crypto";
import { movedWith } from "../events/event-day.ts";
import { isOnPage } from "../events/event-rules.ts";
import type { Mover } from "../times.ts";
import type { EventRow, World } from "../world.ts";
import { ticketCategories } from "./categories.ts";
import { addOnGroups, addOns, ticketTypes, type TicketTypeRow } from "./inventory.ts";
import { copySeating } from "./seating/copy.ts";
import { newSlotGroupId } from "./slot-groups.ts";

const DATES = [
  "checkInStart",
  "checkInEnd",
  "salesStart",
  "salesEnd",
  "hideUnhideDate",
  "hidingOptionDate",
  "slidingScaleStartDate",
  "slidingScaleEndDate",
  "flagRefundedUponCheckInDeadline",
] as const;

/**
 * What is held for a delegation or an invoice stays with those. So do the alternative views with their event: what only
 * they sell is hidden in the copy.
 */
function unsoldCopy(world: World, row: TicketTypeRow, moved: Mover): TicketTypeRow {
  const copy = { ...structuredClone(row), flagSoldOut: false, seatMapId: null };
  copy.ticketHolds = row.ticketHolds
    ?.filter(({ id, bulkInvoiceId }) => !bulkInvoiceId && !id?.startsWith("delegation-"))
    .map(({ description, quantity }) => ({ id: randomUUID(), description, quantity }));
  for (const name of DATES) copy[name] = moved(copy[name]);
  if (!isOnPage(world, row)) Object.assign(copy, { flagHidden: true, hidingOption: "always_hidden" });
  return copy;
}

/**
 * Gives a duplicate of an event the source's inventory, unsold, with its dates moved as far as the event's start.
 * Answers the ids of the new types and add-ons by the old ones.
 */
export function copyInventory(world: World, source: EventRow, target: EventRow) {
  const eventId = target.id;
  const ofSource = (row: { eventId: string }) => row.eventId === source.id;
  const moved = movedWith(source, target.startDate);

  const categoryIds = new Map<unknown, string>();
  for (const category of ticketCategories(world).all(ofSource))
    categoryIds.set(category.id, ticketCategories(world).create({ ...category, eventId }).id);

  const typeIds = new Map<string, string>();
  const slotGroupIds = new Map<string | undefined, string>();
  for (const row of ticketTypes(world).all(ofSource)) {
    if (row.slotGroupId && !slotGroupIds.has(row.slotGroupId)) slotGroupIds.set(row.slotGroupId, newSlotGroupId(world));
    const slotGroupId = slotGroupIds.get(row.slotGroupId);
    const categoryId = categoryIds.get(row.categoryId) ?? null;
    typeIds.set(
      row.id,
      ticketTypes(world).create({ ...unsoldCopy(world, row, moved), eventId, slotGroupId, categoryId }).id,
    );
  }
  copySeating(world, source.id, eventId, typeIds, moved);

  const addOnIds = new Map<string, string>();
  const groupIds = new Map<string | undefined, string>();
  for (const group of addOnGroups(world).all(ofSource))
    groupIds.set(group.id, addOnGroups(world).create({ ...group, eventId }).id);
  for (const row of addOns(world).all(ofSource)) {
    const required = row.prerequisiteTicketTypeIds?.flatMap((id) => typeIds.get(id) ?? []);
    const { id } = addOns(world).create({
      ...structuredClone(row),
      eventId,
      addOnGroupId: groupIds.get(row.addOnGroupId),
      prerequisiteTicketTypeIds: required?.length ? required : null,
    });
    addOnIds.set(row.id, id);
  }
  return { typeIds, addOnIds };
}
