/*
 * Judges whether a campaign may be sent and gathers what its sender should know first. Facts are
 * worked out from the campaign and the world, then a table of checks turns them into findings,
 * each with a level, a code and a message. Any finding of the level "error" makes `ready` false,
 * while warnings and infos only inform. The audience is counted with the same `reachedBy` that the
 * outbox uses when the message goes, and a text's length is measured on its filled-in words.
 */
import { isValidEmail } from "../../../src/kit/values/email-address.ts";
import { askedForTickets, audienceTypesFor, MAX_AUDIENCE_EMAILS } from "../../../src/messaging/audience-rules.ts";
import { countSms } from "../../../src/messaging/sms-count.ts";
import { hasEnded } from "../../events/event-day.ts";
import { isCancelled } from "../../tickets/inventory.ts";
import type { World } from "../../world.ts";
import { needsEvent, recipientsOf } from "../audiences.ts";
import { issuesOf } from "../designs/designs.ts";
import { merged, mergeValuesOf, wordsOf } from "../letters.ts";
import { quietMinutesLeft, reachedBy } from "../outbox.ts";
import type { CampaignRow } from "../records.ts";
import { canSendMarketingTexts, senderOf } from "../settings.ts";

/**
 * Goes with an error, so it keeps the message back; the next one goes with a mere warning, so a
 * message for after the event can still be scheduled.
 */
export const NOBODY = "Nobody in this group can be reached.";
export const NOBODY_YET = "Nobody has come yet. Schedule this message for after the event.";

/** The checks before sending. One of the level "error" keeps the message back. */
export function preflightOf(world: World, campaign: CampaignRow) {
  const { brandId, event_id, channel, purpose, audience, subject, body, sms_body, design_document } = campaign;
  const isText = channel === "sms";
  // A design takes the place of the body. It is searched as JSON, so fields and offers in any of
  // its blocks are found without walking through them.
  const words = isText
    ? sms_body
    : `${subject} ${campaign.preheader} ${design_document ? JSON.stringify(design_document) : body}`;
  const count = reachedBy(world, campaign).length;
  // `reachedBy` is `recipientsOf` less those at their weekly limit, so the difference is the
  // number left out: 120 in the group and 112 reached gives 8. Without a limit, or for service
  // messages, it is 0.
  const limited = recipientsOf(world, campaign).length - count;
  const issues = isText ? [] : issuesOf(world, brandId, campaign);
  // Takes the purpose as an argument so that a refused audience can be tried again as marketing,
  // which decides the code of the finding. It asks as if there were an event, because a missing
  // one has its own check.
  const isOffered = (as: typeof purpose) =>
    audienceTypesFor({ channel, purpose: as, hasEvent: true }).includes(audience.type);
  // Without an event `mergeValuesOf` knows only the brand's name, so a field such as {event_name}
  // would reach people unfilled.
  const lacksEvent = !event_id && (needsEvent(audience.type) || /\{(event|venue)_/.test(words));
  const isEmpty = isText
    ? !sms_body.trim()
    : design_document
      ? issues.some(({ code }) => code === "empty_design")
      : !body.trim();
  const emails = audience.emails ?? [];
  const event = world.events.find(event_id ?? "");
  // Matches both those who came and those who didn't, as both names contain "checked_in". Until
  // the event has ended the group can still change, so an empty one is a warning here and not an
  // error.
  const awaitsDoors = audience.type.includes("checked_in") && !!event && !isCancelled(event) && !hasEnded(world, event);
  const isForAbsent = /_not?_checked_in/.test(audience.type);

  // prettier-ignore
  const checks: [found: unknown, level: string, code: string, message: string][] = [
    [!isText && !subject.trim(), "error", "missing_subject", "Add a subject line."],
    [isEmpty, "error", "missing_content", "Write the message."],
    [lacksEvent, "error", "missing_event", "Choose the event that this message is about."],
    [!isOffered(purpose), "error", isOffered("marketing") ? "audience_needs_marketing" : "audience_not_available", "This kind of message can't go to this group."],
    [emails.length > MAX_AUDIENCE_EMAILS || emails.some((email) => !isValidEmail(email)), "error", "invalid_addresses", "Check the list of email addresses."],
    [!count && !lacksEvent && !awaitsDoors, "error", "empty_audience", NOBODY],
    [!count && awaitsDoors, "warning", "audience_to_come", NOBODY_YET],
    [count && awaitsDoors, "warning", "audience_may_come", `The event isn't over yet. This goes to everybody who ${isForAbsent ? "hasn't" : "has"} come by the time it's sent.`],
    [isText && purpose === "marketing" && !canSendMarketingTexts(world, brandId), "error", "needs_number", "To send marketing texts, you need your own approved text number. Get one in Settings."],
    [issues.some(({ level }) => level === "error"), "error", "design_errors", "A link or a block needs fixing. The visual builder shows which."],
    [!isEmpty && issues.some(({ level }) => level === "warning"), "warning", "design_warnings", "A block is unfinished or worth another look. The visual builder shows which."],
    [purpose === "service" && !askedForTickets(audience) && /% off|discount|promo code|on sale/i.test(words), "warning", "looks_like_marketing", "This reads like an offer. Offers may go only to people who agreed to marketing."],
    [audience.type === "brand_fans_not_attending" && event?.flagInvitationsOnly, "warning", "invitation_only", "Only people with an invitation can buy tickets for this event."],
    [limited, "info", "weekly_limit", `Left out by your weekly limit on marketing messages: ${limited}.`],
    [quietMinutesLeft(world, campaign), "info", "quiet_hours", "It's quiet hours now. This text waits until they end."],
  ];
  // The first item of a check only has to be truthy: a count of 0 or no quiet minutes drops the
  // check. The order of the table is the order of the findings.
  const found = checks.filter(([isFound]) => isFound).map(([, level, code, message]) => ({ code, level, message }));

  // Counted after filling in, since the values and the added opt-out words can push a text into
  // another segment. "Sam" stands in for each first name, so a longer name may need more than is
  // shown here.
  const { characters, segments, unicodeCharacter } = countSms(
    merged(wordsOf(campaign), { first_name: "Sam", ...mergeValuesOf(world, brandId, event_id) }),
  );
  const { currency, per_segment_cents } = senderOf(world, brandId);
  // For example, 200 people, 2 segments and 4 cents a segment give 1600. Other purposes get null,
  // not 0, as no estimate is made for them.
  const estimated_cost_cents = purpose === "marketing" ? count * segments * per_segment_cents : null;
  return {
    ready: !found.some(({ level }) => level === "error"),
    checks: found,
    audience: { count },
    sms: isText
      ? { characters, segments, encoding: unicodeCharacter ? "unicode" : "gsm", estimated_cost_cents, currency }
      : null,
  };
}
