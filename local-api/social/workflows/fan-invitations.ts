import { ANY_TICKETS, invite } from "../../orders/invitation-records.ts";
import { MOST_PER_ORDER } from "../../outside/shop.ts";
import type { World } from "../../world.ts";
import { nameOfFan, type FanRow } from "../network/fans.ts";
import { linkOf } from "../network/links.ts";
import type { WorkflowRow } from "./workflows.ts";

/** From now on the fan's own link lets them buy once, also what is hidden or by invitation only. */
export function inviteFan(world: World, { id, action_config }: WorkflowRow, fan: FanRow, ticketTypeIds: number[]) {
  const link = linkOf(world, `workflow:${id}`, action_config.event_id!, fan.id);
  const { token } = invite(world, {
    ...ANY_TICKETS,
    eventId: link.eventId,
    ticketTypeIds: ticketTypeIds.map(String),
    invitedBy: { firstName: "Auto-reply", lastName: "" },
    description: nameOfFan(fan),
    maxQuantity: MOST_PER_ORDER,
    maxUses: 1,
  });
  link.invitation = token;
  return link;
}
