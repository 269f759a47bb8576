/*
 * Handles the requests that publish, cancel, delete, reinstate or postpone an event, along with
 * two smaller ones on its venue and a sync task. Each route first gets the event with the right to
 * edit it, then refuses what its state doesn't allow, and only then writes. Cancelling and
 * deleting share the steps that stop promotion and end unpaid orders, which run while the event's
 * records are still in place. Changes that others must hear about go through `changePlans`, which
 * compares the event with a copy from before the change.
 */
import type { Context } from "hono";
import type { PostponePayload } from "../../src/events/status/postponement.ts";
import { readAttributes, Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor } from "../rights.ts";
import { stopSigning } from "../artists/contracts.ts";
import { movedDates } from "./event-day.ts";
import { clockAt, readApiTime } from "./event-rules.ts";
import { refreshInvoicesOf } from "../banking/bulk-invoices.ts";
import { turnOffLinksOf } from "../banking/money/payment-links.ts";
import { notifyWebhooks } from "../brands/webhook-deliveries.ts";
import { eventResource, publishWhenDue, tellOfChange } from "./events.ts";
import { startTask } from "../kernel/tasks.ts";
import { stopAdsFor } from "../marketing/ads/campaigns.ts";
import { moveCampaign } from "../messaging/outbox.ts";
import { campaigns } from "../messaging/records.ts";
import { pauseCampaignsFor } from "../social/campaigns/campaigns.ts";
import { isAwaitingPayment, isByEventPass, ticketCountOf } from "../sales/figures.ts";
import { salesOf } from "../sales/ledger.ts";
import type { Order } from "../sales/records.ts";
import { cancelOrder, changeOrder } from "../sales/writes.ts";
import { voidKitInvoices } from "../site/kit/order-routes.ts";
import { invoiceRests, voidOpenInvoices } from "../site/traders/invoices.ts";
import { makeDraft, promotional } from "../social/updates/event-updates.ts";
import { auctions } from "../tickets/auctions.ts";
import { issuedGiftCards } from "../tickets/passes/gift-cards.ts";
import { members } from "../tickets/passes/memberships.ts";
import { creditNewsOf } from "../tickets/passes/sold-passes.ts";
import { unlinkEvent } from "../venue-operations/deleted-event.ts";
import { removeWorkspace } from "../workspace/collection.ts";
import { emailVenue } from "./venue-email.ts";
import type { EventRow, UserRow, World } from "../world.ts";

/**
 * The reasons are checked in order, so a cancelled draft is refused for being cancelled. A user
 * without `verifyInfo` counts as unverified, but an event connected to Stripe may be published all
 * the same.
 */
export function checkPublishable(event: EventRow, user: UserRow): void {
  if (event.flagCancelled) throw new Refusal(422, "A cancelled event can't be published");
  if (event.flagDraft) throw new Refusal(422, "This event is still a draft. Save its details before you publish it.");
  if (user.verifyInfo?.status !== "verified" && !event.flagIsStripeConnected)
    throw new Refusal(403, "Verify your identity before you publish an event");
}

/**
 * Called before cancelling, postponing and disclosing a date. It also turns away a second cancel,
 * so the steps for ending orders don't run again for an event that is already cancelled.
 */
function checkUnlocked(event: EventRow): void {
  if (event.flagCancelled) throw new Refusal(422, "This event is cancelled");
  if (event.flagFundsRemitted) throw new Refusal(422, "This event's funds have been released");
}

/** What would go on selling a cancelled or deleted event. Event information still goes out, as its ticket holders need it. */
function stopPromoting(world: World, event: EventRow, user: UserRow): void {
  // Messages that were already sent keep their status, and scheduled ones with another purpose
  // still go out.
  for (const message of campaigns(world).all(({ event_id }) => event_id === event.id))
    if (message.status === "scheduled" && message.purpose === "marketing")
      moveCampaign(world, message, "draft", user.id);
  for (const post of promotional(world, event.id)) makeDraft(world, post);
  for (const auction of auctions(world).all(({ eventId }) => eventId === event.id))
    Object.assign(auction, { enabled: false, updatedAt: world.now().toISOString() });
  pauseCampaignsFor(world, event);
  stopAdsFor(world, event);
}

/**
 * Whoever hasn't paid yet has nothing to pay any more, by card, by invoice or by a payment link, and passes get their
 * credits back.
 */
function endUnpaid(world: World, event: EventRow, user: UserRow): void {
  voidOpenInvoices(world, event.id, user);
  voidKitInvoices(world, event.id, user);
  turnOffLinksOf(world, event.id);
  // A resale comes to nothing, so its tickets are their holders' again.
  for (const order of salesOf(world, event.id).orders)
    if (order.status === "Sale in progress") changeOrder(world, order, { status: "Paid" });
  // An order paid with an event pass ends here even if no payment is awaited, because its credits
  // have to go back. It counts only while it has tickets.
  const byPass = (order: Order) => isByEventPass(order) && ticketCountOf(order) > 0;
  // Runs after the resales above were set back to "Paid". `filter` makes its own list, so
  // cancelling an order can't disturb the loop.
  for (const order of salesOf(world, event.id).orders.filter((each) => isAwaitingPayment(each) || byPass(each))) {
    const outcome = byPass(order) ? creditNewsOf(world, order) : "You have nothing to pay.";
    cancelOrder(world, order, { news: `The event is cancelled. ${outcome}`, isEventOff: true });
    // Comes after the cancellation, so the invoices are refreshed from the order as it is now.
    refreshInvoicesOf(world, order);
  }
}

/** Publishing and scheduling an event, and what can befall it afterwards. */
export function addEventStatusRoutes({ app, world }: Api): void {
  const editable = (c: Context) => eventFor(c, "event.edit");
  const change = (c: Context, event: EventRow, values: Partial<EventRow>) =>
    c.json({ data: eventResource(world, world.events.change(event.id, values), userOf(c, world)) });

  /** The same for what befalls an event after it was announced. */
  function changePlans(c: Context, event: EventRow, values: Partial<EventRow>) {
    // The copy must be taken before `change`, or there would be no earlier state to compare with.
    // It is shallow: nested values such as the venue are shared with the row.
    const before = { ...event };
    const answer = change(c, event, values);
    tellOfChange(world, event, before, userOf(c, world));
    return answer;
  }

  app.put("/api/events/:id/status", async (c) => {
    const event = editable(c);
    const { status, scheduled_at } = await readAttributes<{ status: string; scheduled_at?: string }>(c);
    // An event that was never completed goes back to "draft" instead, so `checkPublishable` goes
    // on refusing it.
    if (status === "unpublished")
      return change(c, event, { status: event.flagDraft ? "draft" : status, scheduledAt: "" });
    if (status !== "published" && status !== "scheduled") throw new Refusal(422, "This status is not known");
    checkPublishable(event, userOf(c, world));
    // Publishing an event that is published already sends no second webhook. The line has to stand
    // before the change, while `event.status` is still the old one.
    if (status === "published" && event.status !== status) notifyWebhooks(world, event, "event_published");
    if (status === "published") return change(c, event, { status, scheduledAt: "" });
    const scheduledAt = readApiTime(scheduled_at);
    // The chosen time is compared with the event's own clock, and the present moment is refused as
    // well.
    if (!scheduledAt || scheduledAt <= clockAt(event, world.now()))
      throw new Refusal(422, "Validation failed", { fields: { scheduled_at: "Choose a time in the future" } });
    // Status and time are put on the row first, since `publishWhenDue` is handed the event itself.
    // The empty change after it produces the answer.
    publishWhenDue(world, Object.assign(event, { status, scheduledAt }));
    return change(c, event, {});
  });

  app.post("/api/events/:id/cancel", (c) => {
    const event = editable(c);
    checkUnlocked(event);
    // A scheduled event becomes unpublished, so it doesn't come back as scheduled when it is
    // reinstated. Other statuses stay, and a published event is published again after that.
    const status = event.status === "scheduled" ? "unpublished" : event.status;
    stopPromoting(world, event, userOf(c, world));
    endUnpaid(world, event, userOf(c, world));
    stopSigning(world, event.id);
    return changePlans(c, event, { flagCancelled: true, status, scheduledAt: "" });
  });

  app.delete("/api/events/:id", (c) => {
    const event = editable(c);
    // All refusals come before the first write, so an event that can't be deleted is left
    // untouched.
    if (event.hasSales) throw new Refusal(422, "An event that has sold tickets can't be deleted");
    const isOfEvent = ({ eventId }: { eventId: string }) => eventId === event.id;
    if (members(world).all(isOfEvent).length || issuedGiftCards(world).all(isOfEvent).length)
      throw new Refusal(422, "An event that has members or gift certificates can't be deleted");
    // Promotion and unpaid orders are dealt with while the event can still be looked up, and the
    // row itself is removed last.
    stopPromoting(world, event, userOf(c, world));
    endUnpaid(world, event, userOf(c, world));
    unlinkEvent(world, event.id);
    removeWorkspace(world, event.id);
    world.events.remove(event.id);
    // For whatever is still planned for it.
    event.flagCancelled = true;
    return c.body(null, 204);
  });

  app.post("/api/events/:id/reinstate", (c) => {
    const event = editable(c);
    if (!userOf(c, world).capabilities?.includes("event_status:reinstate"))
      throw new Refusal(403, "Only our support team can reinstate an event");
    if (!event.flagCancelled) throw new Refusal(422, "This event is not cancelled");
    // Takes back the flag alone. Nothing in this route restarts the ads, auctions or orders that
    // the cancel ended, and invoices for what remains are made once the event is no longer
    // cancelled.
    const answer = changePlans(c, event, { flagCancelled: false });
    invoiceRests(world, event.id, userOf(c, world));
    return answer;
  });

  app.post("/api/events/:id/postpone", async (c) => {
    const event = editable(c);
    checkUnlocked(event);
    const sent = await readAttributes<PostponePayload>(c);
    // Ending a postponement empties its dates and text but writes no `startDate` or `endDate`, so
    // the event keeps the dates it has by then.
    if (!sent.flagPostponed) {
      const none = { postponedStart: "", postponedEnd: "", postponedUntil: "", postponedRefundPolicyText: "" };
      return changePlans(c, event, { flagPostponed: false, flagPostponedDateHidden: false, ...none });
    }
    // The start may be missing, which leaves the event postponed without a day. The date until
    // which it is postponed is required.
    const [start, end, until] = [sent.postponedStart, sent.postponedEnd, sent.postponedUntil].map(readApiTime);
    if (!until) throw new Refusal(422, "Validation failed", { fields: { postponedUntil: "Required" } });
    // A request that doesn't mention the flag keeps the date as hidden or visible as it was.
    const flagPostponedDateHidden = sent.flagPostponedDateHidden ?? event.flagPostponedDateHidden;
    // With a hidden date the spread adds nothing, so `startDate` stays as it is and the new one
    // waits in `postponedStart` until it is disclosed. Otherwise the event moves at once.
    return changePlans(c, event, {
      flagPostponed: true,
      postponedStart: start ?? "",
      postponedEnd: end ?? "",
      postponedUntil: until,
      flagPostponedDateHidden,
      postponedRefundPolicy: sent.postponedRefundPolicy ?? event.postponedRefundPolicy,
      postponedRefundPolicyText: sent.postponedRefundPolicyText ?? event.postponedRefundPolicyText,
      ...(!flagPostponedDateHidden && movedDates(event, start, end)),
      version: event.version + 1,
    });
  });

  app.post("/api/events/:id/disclose-date", (c) => {
    const event = editable(c);
    checkUnlocked(event);
    if (!event.flagPostponedDateHidden) throw new Refusal(422, "This event's date is not hidden");
    // Makes the move that postponing held back, using the dates stored then, and shows them in the
    // same change.
    return changePlans(c, event, {
      flagPostponedDateHidden: false,
      ...movedDates(event, event.postponedStart, event.postponedEnd),
      version: event.version + 1,
    });
  });

  app.post("/api/events/:id/venue/notify", (c) => {
    const event = editable(c);
    if (!event.venue?.displayName) throw new Refusal(422, "This event has no venue yet");
    // The sending is tied to the key of the request, while the answer is 204 in either case.
    oncePerRequestKey(c, world, () => emailVenue(world, event));
    return c.body(null, 204);
  });

  app.post("/api/events/:id/plx-sync", (c) => {
    // The outcome is written into the task from the start. The route answers with the task's id
    // and leaves the event unchanged.
    const plan = { type: "plx_sync", eventId: editable(c).id, outcome: "The event's PLX information is up to date." };
    return c.json({ taskId: startTask(world, { ...plan, userId: userOf(c, world).id }).id });
  });
}
