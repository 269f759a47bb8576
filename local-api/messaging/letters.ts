/*
 * Fills the merge fields of e-mails and texts and hands the results to the mailboxes and phones.
 * Values come in layers: those shared by everybody from `mergeValuesOf`, then those of one person,
 * which win. `filledFor` prepares a single letter for its caller to send, while `deliver` fills
 * and sends a campaign for each recipient. Both put the values in through `merged`, escaping them
 * for HTML but not for subjects or plain text.
 */
import { escapeHtml } from "../../src/kit/values/escape-html.ts";
import { isWholeEmail } from "../../src/messaging/design-document.ts";
import { announcedStartOf, announcedVenueOf } from "../events/event-day.ts";
import { expectedAt } from "../orders/order-forms.ts";
import { shopPathOf } from "../outside/checkout.ts";
import { sendMessage } from "../outside/messages.ts";
import type { Person } from "../sales/records.ts";
import { fromApiTime } from "../times.ts";
import type { EventRow, World } from "../world.ts";
import type { Recipient } from "./audiences.ts";
import { renderEmail } from "./designs/designs.ts";
import type { CampaignRow } from "./records.ts";
import { unsubscribePathOf } from "./unsubscribe.ts";

/**
 * The time is cut from the string as written, with no change of zone: "T19:30:00" after the day
 * gives "19:30". Without a start the date gets a wording and the time stays blank.
 */
export const dayAndTime = (start: string | undefined) => ({
  event_date: start
    ? new Date(fromApiTime(start)).toLocaleDateString("en-GB", { dateStyle: "full", timeZone: "UTC" })
    : "a date to be announced",
  event_time: start?.slice(11, 16) ?? "",
});

/** What follows "at", as far as fans may know it. */
export const placeOf = (world: World, event: EventRow): string =>
  event.isOnlineEvent
    ? world.origin + shopPathOf(event)
    : announcedVenueOf(world, event).displayName || "a place to be announced";

/** What the merge fields that are the same for everybody stand for. */
export function mergeValuesOf(world: World, brandId: string, eventId: string | null): Record<string, string> {
  const event = world.events.find(eventId ?? undefined);
  const brand_name = world.brands.find(brandId)?.displayName ?? "";
  // The event's keys are left out rather than blank, so `merged` keeps their fields visible in the
  // text.
  if (!event) return { brand_name };
  return {
    brand_name,
    event_name: event.displayName,
    ...dayAndTime(announcedStartOf(event)),
    venue_name: placeOf(world, event),
    event_url: world.origin + shopPathOf(event),
  };
}

/**
 * Unknown fields stay as written. `hasOwn` keeps a word such as {constructor} from matching what
 * every object inherits, and the replacing function puts in a value with "$&" literally. Values
 * aren't searched for further fields.
 */
export const merged = (text: string, values: Record<string, string>, write = (value: string) => value): string =>
  text.replaceAll(/\{([a-z_]+)\}/g, (token, key: string) => (Object.hasOwn(values, key) ? write(values[key]!) : token));

/** An e-mail to one person, such as an invitation, with its merge fields filled in. */
export function filledFor(
  world: World,
  eventId: string,
  { email, firstName }: Pick<Person, "email" | "firstName">,
  { subject, html, text }: { subject: string; html?: string; text?: string },
  own: Record<string, string> = {},
) {
  // The event has to exist; with an unknown id this throws.
  const brandId = world.events.find(eventId)!.ownerId;
  const unsubscribe_url = world.origin + unsubscribePathOf(world, brandId, email);
  const shared = mergeValuesOf(world, brandId, eventId);
  // `own` comes last, so a caller can replace any value, even the first name. A blank first name
  // turns "Hello {first_name}" into "Hello there".
  const values = { ...shared, first_name: firstName || "there", unsubscribe_url, ...own };
  return {
    subject: merged(subject, values),
    html: html && merged(html, values, escapeHtml),
    text: text && merged(text, values),
  };
}

/** The e-mail with its merge fields still in it. */
export const htmlOf = (world: World, campaign: CampaignRow): string =>
  !campaign.design_document && isWholeEmail(campaign.body)
    ? campaign.body
    : renderEmail(world, campaign.brandId, campaign);

/** A text with its merge fields still in it. Marketing always says how to stop it. */
export const wordsOf = ({ sms_body, purpose }: CampaignRow): string =>
  purpose === "marketing" && !/\bSTOP\b/.test(sms_body) ? `${sms_body} Reply STOP to opt out.` : sms_body;

/** Puts the message, filled in for each of them, into these people's mailboxes or onto their phones. */
export function deliver(world: World, campaign: CampaignRow, recipients: Recipient[], { isTest = false } = {}): void {
  const { brandId, event_id, channel, purpose, replyTo, audience } = campaign;
  const shared = mergeValuesOf(world, brandId, event_id);
  // Rendered once with its fields still in place, then filled for each recipient below. A text has
  // none, so no HTML is sent with it.
  const html = channel === "email" ? htmlOf(world, campaign) : "";
  const mark = isTest ? "[Test] " : "";
  const event = world.events.find(event_id ?? undefined);
  // Gives the start and venue that a person's own tickets lead to, limited to the audience's
  // ticket types if it names some.
  const expected = event && expectedAt(world, event, audience.ticket_type_ids?.map(String));
  for (const { to, firstName, email } of recipients) {
    const path = unsubscribePathOf(world, brandId, to);
    const { start, venue } = expected?.(email) ?? {};
    // Without an event no date is set, so those fields stay as written. The venue is replaced only
    // by one that has a name; otherwise the shared place stands.
    const own = { ...(event && dayAndTime(start)), ...(venue?.displayName && { venue_name: venue.displayName }) };
    const values = { ...shared, ...own, first_name: firstName || "there", unsubscribe_url: world.origin + path };
    // A text travels in the subject. Replies are tied to the brand's inbox only when no reply
    // address is set and it isn't a test, and only marketing gets the separate unsubscribe link.
    sendMessage(world, {
      to,
      from: shared.brand_name,
      replyTo,
      ...(!replyTo && !isTest && { inbox: { brandId } }),
      subject: mark + merged(channel === "sms" ? wordsOf(campaign) : campaign.subject, values),
      ...(html && { html: merged(html, values, escapeHtml) }),
      ...(purpose === "marketing" && { link: { label: "Unsubscribe", path } }),
    });
  }
}
