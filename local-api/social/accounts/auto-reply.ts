import type { Api } from "../../api.ts";
import { SECOND } from "../../clock.ts";
import { fromApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import type { AccountRow } from "../network/accounts.ts";
import { messageFan, suggestReply } from "../network/conversations.ts";
import { listenToFans } from "../network/fan-acts.ts";
import { settleWork } from "../network/work-items.ts";

function answerFor(world: World, { inbox_settings, event_id }: AccountRow): string {
  const event = world.events.find(inbox_settings.event_id_hint ?? event_id ?? undefined);
  if (!event) return "Thank you for your message. We'll get back to you today.";
  const day = new Date(fromApiTime(event.startDate)).toLocaleDateString("en-GB", {
    dateStyle: "long",
    timeZone: "UTC",
  });
  return `Thank you for your message. ${event.displayName} is on ${day} at ${event.venue?.displayName ?? "our place"}.`;
}

/** Answers messages, or drafts the answer, for the accounts that are set so. */
export function addAutoReply({ world }: Api): void {
  listenToFans(world, ({ type, account, fan, conversation }) => {
    const mode = account.inbox_settings.auto_reply_mode;
    if (type !== "message" || !conversation || mode === "off") return;
    world.clock.after(2 * SECOND, () => {
      const answer = answerFor(world, account);
      if (mode === "draft") return void suggestReply(world, conversation, answer);
      messageFan(world, account, fan, answer, "Concierge");
      settleWork(world, "dm", conversation.id);
    });
  });
}
