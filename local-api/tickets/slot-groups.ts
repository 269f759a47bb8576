// Time slots are in a group by its name. Whatever else names the group does so by its id.
import { salesTrackingLinks } from "../analytics/performance/sales-tracking.ts";
import { table } from "../table.ts";
import type { World } from "../world.ts";
import { designChoices } from "./designs/designs.ts";
import { ticketTypes, type TicketTypeRow } from "./inventory.ts";
import { giftCards } from "./passes/gift-cards.ts";
import { memberships } from "./passes/memberships.ts";

const slotGroups = table();
export const newSlotGroupId = (world: World): string => slotGroups(world).create({}).id;

/** Slots join the group of their name, or start it. */
export function slotGroupIdOf(world: World, eventId: string, name: string): string {
  const [member] = ticketTypes(world).all((row) => row.eventId === eventId && row.slotGroupName === name);
  return member?.slotGroupId ?? newSlotGroupId(world);
}

/** Once the last slot of a group has gone over to another, as when the group is renamed, what named it names that one. */
export function followSlot(world: World, from: string | undefined, { eventId, slotGroupId: to }: TicketTypeRow): void {
  if (!from || !to || ticketTypes(world).all(({ slotGroupId }) => slotGroupId === from).length) return;
  const ofEvent = (row: { eventId: string }) => row.eventId === eventId;
  for (const row of memberships(world)
    .all(ofEvent)
    .flatMap(({ base, guests }) => [...base, ...guests]))
    if (row.ticketTypeGroupId === from) row.ticketTypeGroupId = to;
  for (const card of giftCards(world).all(ofEvent)) if (card.ticketGroupId === from) card.ticketGroupId = to;
  for (const { items } of salesTrackingLinks(world).all(ofEvent))
    items.ticketGroupIds = items.ticketGroupIds?.map((id) => (String(id) === from ? to : id));
  const choices = designChoices(world);
  const design = choices.find(`slots/${from}`);
  if (design && !choices.find(`slots/${to}`)) choices.add({ ...design, id: `slots/${to}` });
}
