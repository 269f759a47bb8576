/*
 * Answers fans' messages by itself or drafts an answer for the team, as the account's inbox
 * settings say. A message waits two seconds; answerFor then picks a text, and the mode decides
 * whether it is sent or only suggested. The concierge's own knowledge comes first, then the facts
 * of an event, then a general thank-you. Only the event's day and place settle the matter without
 * the team.
 */
import type { Api } from "../../api.ts";
import { answerTo } from "../../assistant/concierge/answers.ts";
import { widgets } from "../../assistant/concierge/widgets.ts";
import { SECOND } from "../../clock.ts";
import { announcedStartOf, hasEnded } from "../../events/event-day.ts";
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
  // Cancellation is tested first, because a cancelled event may still have a date that must not be
  // announced.
  if (isCancelled(event)) return `${thanks} ${displayName} is cancelled.`;
  const start = announcedStartOf(event);
  if (!start) return `${thanks} ${displayName} will be on another day. We'll tell you when.`;
  // Formatted in UTC, so that the time zone of the machine can't move the day.
  const day = new Date(fromApiTime(start)).toLocaleDateString("en-GB", { dateStyle: "long", timeZone: "UTC" });
  return `${thanks} ${displayName} is on ${day} at ${placeOf(world, event)}.`;
}

/** Whoever asks where their refund is asks for something else. */
export const asksForDayOrPlace = (text: string) =>
  /\b(when|where|dates?|time|doors)\b/i.test(text) && !/\b(my|refund|money)\b/i.test(text);

/** What is answered, and whether nobody of the team need look at the message any more. */
function answerFor(world: World, { inbox_settings, event_id }: AccountRow, question: string): [string, boolean] {
  const concierge = widgets(world).find(inbox_settings.concierge_widget_id ?? undefined);
  const known = concierge?.enabled && answerTo(world, concierge, question);
  // The false keeps the message open for the team even though the fan gets an answer.
  if (known) return [known, false];
  // The hint in the inbox settings goes before the event that the account stands for.
  const event = world.events.find(inbox_settings.event_id_hint ?? event_id ?? undefined);
  // Events that are unpublished or over get the general answer, even if the fan asks for the day.
  return event?.status === "published" && !hasEnded(world, event) && asksForDayOrPlace(question)
    ? [aboutEvent(world, event), true]
    : ["Thank you for your message. Our team will get back to you.", false];
}

/** Answers messages, or drafts the answer, for the accounts that are set so. */
export function addAutoReply({ world }: Api): void {
  listenToFans(world, ({ type, account, fan, conversation, text }) => {
    // Read when the message arrives; a mode changed within the two seconds doesn't affect this
    // message.
    const mode = account.inbox_settings.auto_reply_mode;
    if (type !== "message" || !conversation || mode === "off") return;
    world.clock.after(2 * SECOND, () => {
      // Somebody, or another auto-reply, was faster.
      if (threadOf(world, conversation).notes.at(-1)?.author_role !== "visitor") return;
      const [answer, isSettled] = answerFor(world, account, text);
      // A draft leaves the work open, since nobody has answered the fan yet.
      if (mode === "draft") return void suggestReply(world, conversation, answer);
      messageFan(world, account, fan, answer, "Concierge");
      // After the sending, so the work is closed only once the answer has gone out.
      if (isSettled) settleWork(world, "dm", conversation.id);
    });
  });
}
