import { customers } from "../sales/customers.ts";
import { salesOf } from "../sales/ledger.ts";
import type { EventRow, UserRow, World } from "../world.ts";
import { addressOn, hasUnsubscribed, unsubscribed } from "./audiences.ts";
import { automations } from "./automations/records.ts";
import { emailTemplates } from "./email-templates.ts";
import { moveCampaign } from "./outbox.ts";
import { campaigns } from "./records.ts";

/**
 * An event that goes to another brand takes its messages along. They go to no other people than they were for, and
 * whoever of its buyers has unsubscribed from the one brand isn't written to by the other.
 */
export function handOverMessages(world: World, { id, ownerId }: EventRow, formerId: string, user: UserRow): void {
  for (const message of campaigns(world).all(({ event_id }) => event_id === id)) {
    message.brandId = ownerId;
    if (message.status === "scheduled" && message.audience.type.startsWith("brand_"))
      moveCampaign(world, message, "draft", user.id);
  }
  for (const automation of automations(world).all(({ event_id }) => event_id === id)) {
    automation.brandId = ownerId;
    if (automation.audience.type.startsWith("brand_")) automation.status = "paused";
  }
  for (const template of emailTemplates(world).all(({ eventId }) => eventId === id)) template.brandId = ownerId;
  for (const { customerId } of salesOf(world, id).orders)
    for (const channel of ["email", "sms"] as const) {
      const to = addressOn(channel, customers(world).find(customerId)!);
      if (hasUnsubscribed(world, formerId, to)) unsubscribed(world).add({ id: `${ownerId} ${to}` });
    }
}
