// The previous messaging pages' e-mails and texts. They are campaigns of the origin "classic", so the hub lists them too.
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { hasEnded } from "../../events/event-day.ts";
import { clockAt, momentAt, readApiTime } from "../../events/event-rules.ts";
import { nameOf } from "../../names.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { brandFor, eventFor } from "../../rights.ts";
import { toApiTime } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";
import { recipientsOf, type Audience } from "../audiences.ts";
import { deliver } from "../letters.ts";
import { sendCampaign } from "../outbox.ts";
import { BLANK_CAMPAIGN, campaigns, createCampaign, type CampaignRow } from "../records.ts";

/**
 * From the flag that a request sets to the audience type that a campaign stores. The table also
 * decides which flags count at all: audienceOf looks at no others.
 */
const EVENT_AUDIENCES: Record<string, string> = {
  toAll: "event_all",
  toCheckedInCustomersOnly: "event_checked_in",
  toNotCheckedInTicketHolders: "event_not_checked_in",
  toOrdersWithNoCheckedInTickets: "event_orders_no_checked_in",
  toWaitingList: "event_waiting_list_all",
  toWaitingListWithoutOrders: "event_waiting_list",
  toPreregisteredUsers: "event_preregistered_all",
  toPreregisteredUsersWithoutOrders: "event_preregistered",
  toBrandSubscribers: "event_opted_in",
  toAllEventTeamMembers: "event_team",
  toSelected: "event_ticket_types",
  toSelectedAddonHolders: "event_addon_holders",
  toRefundedTicketHolders: "event_refunded",
  toInfluencers: "event_referrers",
  toAbandonedCarts: "event_abandoned_carts",
  toSpecificEmailHolders: "event_specific_emails",
  toTestEmailFlag: "test",
};
/**
 * A flag can mean different people here: toBrandSubscribers is "event_opted_in" for an event's
 * e-mail but "brand_subscribers" for a brand's. The table therefore has to be chosen before the
 * flag is looked up.
 */
const BRAND_AUDIENCES: Record<string, string> = {
  toBrandSubscribers: "brand_subscribers",
  toAllBrandTeamMembers: "brand_team",
};
const SMS_AUDIENCES: Record<string, string> = {
  all: "event_all",
  checked_in: "event_checked_in",
  opted_in: "event_sms_opted_in",
  ticket_holders: "event_ticket_types",
  add_on_holders: "event_addon_holders",
  refunded: "event_refunded",
  preregistered: "event_preregistered_all",
  preregistered_no_orders: "event_preregistered",
  influencers: "event_referrers",
  event_team: "event_team",
  brand_team: "brand_team",
};

/**
 * The index signature lets audienceOf read flags by name, including those not declared here.
 */
interface SentEmail extends Record<string, unknown> {
  subject?: string;
  body?: string;
  scheduleDate?: string;
  /**
   * The address for a test. The audience itself is chosen by the separate flag toTestEmailFlag.
   */
  toTestEmail?: string;
  toSelected?: string[];
  toSelectedAddonHolders?: string[];
  specificEmailAddresses?: string[];
}

interface SentSms {
  content?: string;
  scope?: string;
  scopeData?: { status_checked_in?: boolean; ticket_holders_ids?: string[]; add_on_holders_ids?: string[] };
}

/**
 * Collects the names in the table whose value is truthy, and accepts exactly one. An empty array
 * is truthy, so `toSelected: []` still counts as a choice and passes this check. The id and
 * address lists are copied whichever flag was set; the type says which audience is meant.
 */
function audienceOf(sent: SentEmail, types: Record<string, string>): Audience {
  const [flag, another] = Object.keys(types).filter((name) => sent[name]);
  if (!flag || another) throw new Refusal(422, "Choose exactly one audience.");
  const { toSelected: ticket_type_ids, toSelectedAddonHolders: add_on_ids, specificEmailAddresses: emails } = sent;
  return { type: types[flag]!, ticket_type_ids, add_on_ids, emails };
}

/** The event, if its people may still be written to. */
function openEvent(c: Context, id?: string): EventRow {
  const { world } = c.var;
  const event = eventFor(c, "event.manage", id);
  // Asks whether the event had already ended 120 days ago, which leaves that long for writing to
  // its people. An event that ended 100 days ago is still open, one that ended 130 days ago is
  // not, and one without an end date counts as closed. Staff get past all of this.
  const isOpen = event.endDate && !hasEnded(world, event, +world.now() - 120 * DAY);
  if (!isOpen && !userOf(c, world).ksStaff) throw new Refusal(422, "Messaging is unavailable for this event.");
  return event;
}

type Message = typeof BLANK_CAMPAIGN & Partial<CampaignRow> & { brandId: string };

/**
 * Creates the campaign and hands it to the outbox, at once or for the time given, and returns its
 * id. The check for recipients comes before createCampaign, so that a refusal leaves no campaign
 * behind. A scheduled message skips it, because its audience can still change before it goes out.
 */
function send(c: Context, message: Message, at?: Date) {
  const { world } = c.var;
  const userId = userOf(c, world).id;
  if (!at && !recipientsOf(world, message).length)
    throw new Refusal(422, "Nobody in this audience can be reached, so nothing was sent.");
  // The origin is set after the spread, so it holds whatever the message contains. The lists and
  // the delete route below find their rows by it.
  return sendCampaign(world, createCampaign(world, { ...message, origin: "classic", createdBy: userId }), {
    userId,
    at,
  }).id;
}

function show(world: World, row: CampaignRow) {
  const sender = world.users.find(row.createdBy);
  const event = world.events.find(row.event_id ?? undefined);
  // Uses the recipients recorded on the row, or works them out from the audience where none are
  // recorded.
  const recipients = (row.reached ?? recipientsOf(world, row)).map(({ firstName, lastName, email, phone }, place) => {
    // The row holds just a number of opens, so the first recipients in the list are shown as the
    // readers, one minute apart. With 2 opens among 3 people, places 0 and 1 are read, at the
    // sending time and 60 seconds later, and place 2 is unread. A row without a sending time shows
    // no readers.
    const read = row.sentAt && place < (row.stats?.opened ?? 0) ? 1 : 0;
    const opening = { read, read_at: read ? toApiTime(row.sentAt! + place * 60_000) : null };
    return {
      id: place + 1,
      billing_first_name: firstName,
      billing_last_name: lastName,
      email,
      ...(row.channel === "sms" ? { phone } : opening),
    };
  });
  return {
    id: row.id,
    ...(row.channel === "sms" ? { content: row.sms_body } : { subject: row.subject, body: row.body }),
    full_name: sender && nameOf(sender),
    sent_by_first_name: sender?.firstName,
    sent_by_last_name: sender?.lastName,
    recipients: JSON.stringify(recipients),
    sent_date: toApiTime(row.sentAt ?? row.updatedAt),
    schedule_date: event && row.scheduledAt ? clockAt(event, new Date(row.scheduledAt)) : null,
  };
}

/**
 * A message counts as gone from the moment its sending starts, not just when it is finished.
 */
const hasLeft = ({ status }: CampaignRow) => status === "sending" || status === "sent";
/**
 * The keys serve twice: as the last part of each event route's path and as the name of the array
 * in its answer. Renaming one changes both.
 */
const LISTS: Record<string, (row: CampaignRow) => boolean> = {
  mailouts: (row) => row.channel === "email" && hasLeft(row),
  scheduled_messages: (row) => row.channel === "email" && row.status === "scheduled",
  sms_messages: (row) => row.channel === "sms" && hasLeft(row),
};
/** It shows neither what couldn't be sent nor a text that is scheduled: only the hub does both. */
export const isOnPreviousPage = (row: CampaignRow): boolean =>
  row.origin === "classic" && Object.values(LISTS).some((isListed) => isListed(row));

export function addMailoutRoutes({ app, world }: Api): void {
  function listed(c: Context, name: string, test: (row: CampaignRow) => boolean) {
    // The origin is tested here for all the lists, which keeps the hub's own campaigns out of
    // them.
    const rows = campaigns(world).all((row) => row.origin === "classic" && LISTS[name]!(row) && test(row));
    return c.json({ data: { [name]: rows.map((row) => show(world, row)) } });
  }
  for (const name of Object.keys(LISTS))
    app.get(`/api/events/:id/relationships/${name}`, (c) => {
      const event = eventFor(c, "event.manage");
      return listed(c, name, ({ event_id }) => event_id === event.id);
    });
  app.get("/api/brand/:id/relationships/mailouts", (c) => {
    const brand = brandFor(c, "brand.manage");
    // An event's e-mails carry the brand's id too, so they are left out by their event_id.
    return listed(c, "mailouts", ({ brandId, event_id }) => brandId === brand.id && !event_id);
  });

  app.delete("/api/events/:id/relationships/scheduled_messages/:messageId", (c) => {
    const event = eventFor(c, "event.manage");
    const row = campaigns(world).find(c.req.param("messageId"));
    // A row that doesn't exist has an undefined event_id and fails the same comparison, so an
    // unknown id and another event's message get the same 404.
    if (row?.event_id !== event.id || row.origin !== "classic") throw new Refusal(404, "This message doesn't exist");
    // The status is checked before the removal, so a message that has left keeps its record.
    if (row.status !== "scheduled")
      throw new Refusal(409, "This email has already gone out.", { code: "already_sent" });
    campaigns(world).remove(row.id);
    return c.body(null, 204);
  });

  app.post("/api/messaging/send_email", async (c) => {
    const sent = await readAttributes<SentEmail>(c);
    // The attributes don't include the relationships, so the body is read a second time; Hono
    // keeps it after the first read.
    const related: Record<string, { data: { id: string } } | undefined> =
      (await c.req.json()).data?.relationships ?? {};
    const event = related.event && openEvent(c, String(related.event.data.id));
    // An event settles the brand through its owner, and the brand named in the request is then not
    // looked at. Without an event, the user needs rights to the brand itself.
    const brandId = event?.ownerId ?? brandFor(c, "brand.manage", String(related.brand?.data.id)).id;
    // Checking, creating and sending all happen inside the callback, so the request key governs
    // them together. Sending outside it would escape that control.
    const id = oncePerRequestKey(c, world, () => {
      const { subject = "", body = "", toTestEmail: email = "" } = sent;
      const audience = audienceOf(sent, event ? EVENT_AUDIENCES : BRAND_AUDIENCES);
      const clock = sent.scheduleDate && readApiTime(sent.scheduleDate);
      // The schedule is a clock time that means nothing without an event to place it, so `at`
      // stays undefined for a brand's e-mail.
      const at = event && clock ? momentAt(event, clock) : undefined;
      // An entry that is false or empty raises no complaint. A date that was sent but gave no `at`
      // is refused like a past one, so a brand's e-mail can't be scheduled.
      refuseFields({
        subject: !subject.trim() && "Required",
        body: !body.trim() && "Required",
        toTestEmail: audience.type === "test" && !email && "Required",
        scheduleDate: sent.scheduleDate && !(at && at > world.now()) && "Choose a time in the future.",
      });
      const content = { name: subject, subject, body };
      const message: Message = {
        ...BLANK_CAMPAIGN,
        ...content,
        brandId,
        event_id: event?.id ?? null,
        purpose: "service",
        audience,
      };
      if (audience.type !== "test") return send(c, message, at);
      // A test goes straight to the one address given. No campaign is created, so it appears in no
      // list and the answer's id is null; the cast covers the fields that a stored row would have.
      deliver(world, message as CampaignRow, [{ firstName: "", lastName: "", email, to: email }], { isTest: true });
      return null;
    });
    return c.json({ data: { id } });
  });

  app.post("/api/events/:id/relationships/sms_messages", async (c) => {
    const event = openEvent(c);
    const { content = "", scope = "", scopeData = {} } = await readAttributes<SentSms>(c);
    // An own-property check keeps inherited names such as "toString" from passing as a scope. The
    // length counts the untrimmed text: 480 characters pass and 481 don't.
    refuseFields({
      scope: !Object.hasOwn(SMS_AUDIENCES, scope) && "Required",
      content: content.trim() ? content.length > 480 && "A text holds up to 480 characters." : "Required",
    });
    const audience = {
      type: SMS_AUDIENCES[scope]!,
      ticket_type_ids: scopeData.ticket_holders_ids,
      checked_in_only: scopeData.status_checked_in,
      add_on_ids: scopeData.add_on_holders_ids,
    };
    // A text has no subject, so its first 60 characters become the campaign's name.
    const text = { channel: "sms", purpose: "service", name: content.slice(0, 60), sms_body: content } as const;
    const message = { ...BLANK_CAMPAIGN, ...text, brandId: event.ownerId, event_id: event.id, audience };
    // No time is passed, so a text goes out at once and needs at least one recipient.
    return c.json({ data: { id: oncePerRequestKey(c, world, () => send(c, message)) } });
  });
}
