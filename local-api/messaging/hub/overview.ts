// The "For you" page, and what Orin does: fixed suggestions, and drafts made of the user's own words.
import { readAttributes, Refusal } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { DAY, SECOND } from "../../clock.ts";
import { hasEnded } from "../../events/event-day.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { brandFor } from "../../rights.ts";
import { table } from "../../table.ts";
import { isCancelled, isPublic } from "../../tickets/inventory.ts";
import type { EventRow, World } from "../../world.ts";
import { createAutomation, hasTicketsLeft } from "../automations/firing.ts";
import { automations } from "../automations/records.ts";
import { STARTER_DESIGNS } from "../designs/designs.ts";
import { reachedBy, sendCampaign } from "../outbox.ts";
import { BLANK_CAMPAIGN, campaigns, createCampaign, eventRefOf, settingsOf } from "../records.ts";
import { senderOf } from "../settings.ts";
import { HUB, newestFirst, obstacleOf, showCampaign } from "./campaigns.ts";
import { letterOf, plainBodyOf } from "./copy.ts";

/**
 * The event's day is noted when the table is first filled, and isOpen later compares it with the
 * current one. A sendAt of 0 means that no time is proposed, and a recipe means that approval
 * creates an automation instead of a campaign.
 */
const suggestions = table(({ startedAt, events }) => {
  const eventDay = events.find("101")?.startDate?.slice(0, 10);
  const pending = { brandId: "10", status: "pending", recipe: "", sendAt: 0, eventDay };
  const ofEvent = { ...BLANK_CAMPAIGN, event_id: "101" };
  return [
    {
      ...pending,
      id: "1",
      title: "Tell your fans there's a week to go",
      rationale: "Tickets are left, and many fans who agreed to hear from you haven't bought one.",
      sendAt: +startedAt + 2 * DAY,
      message: {
        ...ofEvent,
        name: "One week to go",
        subject: "One week to go: there's still room for you",
        design_document: letterOf("One week to go, {first_name}", "There are still tickets for {event_name}."),
        audience: { type: "brand_fans_not_attending" },
      },
    },
    {
      ...pending,
      id: "2",
      title: "Remind ticket holders before the event",
      rationale: "A reminder with the time and the venue means fewer questions at the door.",
      recipe: "event_reminder",
      message: { ...ofEvent, purpose: "service" as const, audience: { type: "event_all" } },
    },
  ];
});

/**
 * One that the team has set up by hand would go out twice, none holds for an event that is cancelled or moved, and an
 * offer needs tickets for everybody.
 */
const isOpen = (
  world: World,
  { status, recipe, message, eventDay }: ReturnType<ReturnType<typeof suggestions>["all"]>[number],
) =>
  status === "pending" &&
  !world.events
    .all(({ id }) => id === message.event_id)
    .some(
      (event) =>
        isCancelled(event) ||
        event.flagPostponed ||
        event.startDate?.slice(0, 10) !== eventDay ||
        (message.purpose === "marketing" && !(isPublic(event) && hasTicketsLeft(world, event))),
    ) &&
  !automations(world).all((row) => row.recipe === recipe && row.event_id === message.event_id).length;

/**
 * Jobs finish by the clock alone: the result is stored from the start, and doneAt decides when it
 * may be seen.
 */
const jobs = table<{ id: string; brandId: string; doneAt: number; result: object }>();

/**
 * Composes a draft from the user's brief, or from a stock sentence if the brief is blank. Merge
 * fields stay in braces, to be filled for each recipient later.
 */
function draftFor({ task, brief, channel, purpose, event_id }: Record<string, string | undefined>) {
  const about = event_id ? "{event_name}" : "{brand_name}";
  const text =
    brief?.trim() || (event_id ? "{event_name} is on {event_date}. We'd love to see you." : "Here's our news.");
  // Cutting the brief to 400 characters keeps the text below the 480 that a campaign accepts: 17
  // for the greeting, 400, and 12 for the event's link make 429 before the merge fields are
  // filled.
  if (channel === "sms") return { sms_body: `Hi {first_name}. ${text.slice(0, 400)}${event_id ? " {event_url}" : ""}` };
  // The event's card is added only if there is an event and the message isn't a service one, whose
  // readers needn't be offered tickets.
  const document = letterOf("Hello {first_name}", text, !!event_id && purpose !== "service");
  return {
    subject_lines: [`News from ${about}`, "{first_name}, this one's for you"],
    preheader: text.slice(0, 90),
    body: plainBodyOf(document),
    ...(task === "design" && { design_document: document, layout_document: STARTER_DESIGNS[2]!.design_document }),
  };
}

export function addOverviewRoutes({ app, world }: Api): void {
  app.get(`${HUB}/overview`, (c) => {
    const brandId = brandFor(c, "brand.messaging").id;
    const eventId = c.req.query("event_id");
    // The brand always has to match, while the event narrows the view only if the query names one.
    // Campaigns and suggestions share this test, so the counts and the lists agree.
    const isInView = (owner: string, event: string | null) => owner === brandId && (!eventId || event === eventId);
    const rows = newestFirst(campaigns(world).all((row) => isInView(row.brandId, row.event_id)));
    const having = (status: string) => rows.filter((row) => row.status === status);
    const settings = settingsOf(world, brandId);
    // A sendAt of 0 is never late, so a suggestion without a time lapses only with the end of its
    // event. A proposed time equal to the present already counts as late.
    const isLate = (sendAt: number, event?: EventRow) =>
      (sendAt > 0 && sendAt <= +world.now()) || (event && hasEnded(world, event));
    // Lateness is judged here and not stored, so a suggestion drops out of view while its status
    // stays pending.
    const open = suggestions(world).all(
      (row) =>
        settings.orin_planning_enabled &&
        isOpen(world, row) &&
        isInView(row.brandId, row.message.event_id) &&
        !isLate(row.sendAt, world.events.find(row.message.event_id)),
    );
    // The soonest comes first here, unlike the sent ones, which keep the order of their last
    // update from newestFirst. The counts use the full lists; only the display is cut to five.
    const upcoming = having("scheduled").toSorted((one, other) => one.scheduledAt! - other.scheduledAt!);
    const data = {
      counts: {
        drafts: having("draft").length,
        scheduled: upcoming.length,
        failed: having("failed").length,
        sent_30d: having("sent").filter(({ sentAt = 0 }) => sentAt > +world.now() - 30 * DAY).length,
        pending_suggestions: open.length,
      },
      upcoming: upcoming.slice(0, 5).map((row) => showCampaign(world, row)),
      recent: having("sent")
        .slice(0, 5)
        .map((row) => showCampaign(world, row)),
      suggestions: open.map(({ message, recipe, sendAt, ...row }) => ({
        ...row,
        event: eventRefOf(world, message.event_id),
        estimated_audience: reachedBy(world, { ...message, brandId }).length,
        proposal: { ...message, recipe, send_at: sendAt ? new Date(sendAt) : null, written_by_orin: !recipe },
      })),
      sms: senderOf(world, brandId),
      settings,
    };
    return c.json({ data });
  });

  // The pattern admits just two verdicts, so whatever isn't "approve" further down must be
  // "dismiss".
  app.post(`${HUB}/suggestions/:suggestionId/:verdict{(?:approve|dismiss)}`, async (c) => {
    const brandId = brandFor(c, "brand.messaging").id;
    const userId = userOf(c, world).id;
    const { action, scheduled_at = "" } = await readAttributes<Record<string, string | undefined>>(c);
    // Holds every change that a verdict makes, for oncePerRequestKey to run as one. Nothing in it
    // awaits, so no other request can come between the check and the new status.
    function decide() {
      const row = suggestions(world).find(c.req.param("suggestionId"));
      // An unknown id yields no row and fails the brand comparison too, so it gets the same answer
      // as another brand's suggestion. Calling isOpen again matters because the event or the
      // automations may have changed since the page was loaded.
      if (row?.brandId !== brandId || !isOpen(world, row))
        throw new Refusal(409, "A teammate has dealt with this suggestion.", { code: "decided" });
      const { recipe, message } = row;
      // The status is set before anything is created, so a second approval finds the suggestion
      // closed. A recipe then becomes an active automation straight away, whatever the action;
      // only the others go on to become a campaign.
      row.status = c.req.param("verdict") === "approve" ? "approved" : "dismissed";
      if (row.status === "dismissed") return {};
      if (recipe)
        return {
          automation: {
            id: createAutomation(world, { brandId, recipe, event_id: message.event_id, status: "active" }).id,
          },
        };
      // The campaign is created even if it can't be scheduled as asked. It then stays a draft, and
      // needs_attention carries the reason.
      const campaign = createCampaign(world, {
        ...message,
        brandId,
        suggestionId: row.id,
        createdBy: userId,
        scheduledAt: row.sendAt || undefined,
        body: plainBodyOf(message.design_document),
      });
      // Text that isn't a date gives an invalid one, which fails the comparison below and is
      // answered like a time that has passed. For other actions the obstacle is false, so the
      // draft is returned without a complaint.
      const at = new Date(scheduled_at);
      const obstacle =
        action === "schedule" &&
        (at > world.now() ? obstacleOf(world, campaign) : "Its time has passed. Choose another.");
      if (action === "schedule" && !obstacle) sendCampaign(world, campaign, { userId, at });
      return { campaign: showCampaign(world, campaign), needs_attention: obstacle ? { message: obstacle } : null };
    }
    return c.json({ data: oncePerRequestKey(c, world, decide) });
  });

  app.post(`${HUB}/assistant`, async (c) => {
    const brandId = brandFor(c, "brand.messaging").id;
    // The draft is written at once but held back for half a second, so clients go through the
    // queued and running states as they would with a slow job.
    const job = { brandId, doneAt: +world.now() + SECOND / 2, result: draftFor(await readAttributes(c)) };
    return c.json(
      { data: { id: oncePerRequestKey(c, world, () => jobs(world).create(job)).id, status: "queued" } },
      201,
    );
  });
  app.get(`${HUB}/assistant/:jobId`, (c) => {
    const brandId = brandFor(c, "brand.messaging").id;
    const job = jobs(world).find(c.req.param("jobId"));
    if (job?.brandId !== brandId) throw new Refusal(404, "This doesn't exist any more");
    // The result is left out until the clock reaches doneAt, so clients have to ask again until
    // the status is "succeeded".
    const state = job.doneAt > +world.now() ? { status: "running" } : { status: "succeeded", result: job.result };
    return c.json({ data: { id: job.id, ...state } });
  });
}
