import type { Api } from "../../api.ts";
import { SECOND } from "../../clock.ts";
import { announcedStartOf } from "../../events/event-day.ts";
import { placeOf } from "../../messaging/letters.ts";
import { isCancelled } from "../../tickets/inventory.ts";
import { fromApiTime } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";
import type { AccountRow } from "../network/accounts.ts";
import { messageFan, suggestReply, threadOf } from "../network/conversations.ts";
import { listenToFans } from "../network/fan-acts.ts";
import { settleWork } from "../network/work-items.ts";

export function aboutEvent(world: World, event: EventRow): string {
  const { displayName } = event;
  const thanks = "Thank you for your message.";
  if (isCancelled(event)) return `${thanks} ${displayName} is cancelled.`;
  const start = announcedStartOf(event);
  if (!start) return `${thanks} ${displayName} will be on another day. We'll tell you when.`;
  const day = new Date(fromApiTime(start)).toLocaleDateString("en-GB", { dateStyle: "long", timeZone: "UTC" });
  return `${thanks} ${displayName} is on ${day} at ${placeOf(world, event)}.`;
}

function answerFor(world: World, { inbox_settings, event_id }: AccountRow): string {
  const event = world.events.find(inbox_settings.event_id_hint ?? event_id ?? undefined);
  return event ? aboutEvent(world, event) : "Thank you for your message. We'll get back to you today.";
}

/** Answers messages, or drafts the answer, for the accounts that are set so. */
export function addAutoReply({ world }: Api): void {
  listenToFans(world, ({ type, account, fan, conversation }) => {
    const mode = account.inbox_settings.auto_reply_mode;
    if (type !== "message" || !conversation || mode === "off") return;
    world.clock.after(2 * SECOND, () => {
      // Somebody, or another auto-reply, was faster.
      if (threadOf(world, conversation).notes.at(-1)?.author_role !== "visitor") return;
      const answer = answerFor(world, account);
      if (mode === "draft") return void suggestReply(world, conversation, answer);
      messageFan(world, account, fan, answer, "Concierge");
      settleWork(world, "dm", conversation.id);
    });
  });
}
