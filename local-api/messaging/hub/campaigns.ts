/*
 * Runs the hub's campaigns: editing, preflight, sending, scheduling, test messages, history and
 * copies. The generic resource stores and lists the rows, and its hooks keep edits to drafts and
 * derive the plain body from the design. Sending and scheduling first ask obstacleOf about the
 * message and then mistimed about the moment, and only then call sendCampaign. Rows go out through
 * showCampaign, which adds the actions their status permits, from the same table that allow
 * enforces. The overview page reuses showCampaign, obstacleOf and newestFirst.
 */
import { readAttributes, Refusal } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { startOf } from "../../events/event-rules.ts";
import { nameOf } from "../../names.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { addResource } from "../../resource.ts";
import { brandFor } from "../../rights.ts";
import { teamOf } from "../../teams.ts";
import { toIsoOrNull } from "../../times.ts";
import type { World } from "../../world.ts";
import type { Addressing } from "../audiences.ts";
import { isOnPreviousPage } from "../classic/mailouts.ts";
import { deliver } from "../letters.ts";
import { moveCampaign, reachedBy, sendCampaign } from "../outbox.ts";
import { actorOf, BLANK_CAMPAIGN, campaigns, createCampaign, eventRefOf } from "../records.ts";
import { refuseForeignEvent, textIdOf, type CampaignRow } from "../records.ts";
import { plainBodyOf } from "./copy.ts";
import { NOBODY, NOBODY_YET, preflightOf } from "./preflight.ts";
import { seedCampaigns } from "./seed.ts";

export const HUB = "/api/brands/:brandId/messaging";

/**
 * Serves two ends: clients get the list as allowed_actions, and allow checks updating, deleting,
 * cancelling and reopening against it. A status added to the rows needs an entry here, or showing
 * such a row would offer no actions and allow would throw a TypeError.
 */
const ACTIONS = {
  draft: ["update", "test", "schedule", "send", "duplicate", "delete"],
  scheduled: ["cancel", "duplicate"],
  sending: ["duplicate"],
  sent: ["duplicate"],
  failed: ["reopen", "duplicate", "delete"],
};

/**
 * Keeps just the fields that BLANK_CAMPAIGN has, which makes that constant the definition of
 * content. A new field has to be added there to be shown and to be carried into a duplicate.
 */
const contentOf = (row: CampaignRow) =>
  Object.fromEntries(Object.entries(row).filter(([name]) => name in BLANK_CAMPAIGN)) as typeof BLANK_CAMPAIGN;

export const newestFirst = (rows: CampaignRow[]) => rows.toSorted((one, other) => other.updatedAt - one.updatedAt);

/**
 * The open rate is a fraction: 40 opened of 100 delivered gives 0.4. It is null where opens aren't
 * counted, so that this can be told from a rate of 0.
 */
export function showCampaign(world: World, row: CampaignRow) {
  const { id, status, origin, version, stats } = row;
  return {
    ...contentOf(row),
    id,
    status,
    origin,
    version,
    event: eventRefOf(world, row.event_id),
    scheduled_at: toIsoOrNull(row.scheduledAt),
    sent_at: toIsoOrNull(row.sentAt),
    updated_at: toIsoOrNull(row.updatedAt),
    updated_by: actorOf(world, row.updatedBy),
    approved_by: actorOf(world, row.approvedBy),
    failure_reason: row.failureReason,
    stats: stats && { ...stats, open_rate: stats.opened === undefined ? null : stats.opened / stats.delivered },
    allowed_actions: ACTIONS[status],
    manage_url_hint: row.event_id && isOnPreviousPage(row) ? "event_messaging" : null,
  };
}

function allow(row: CampaignRow, action: string): void {
  if (!ACTIONS[row.status].includes(action))
    throw new Refusal(422, `That can't be done now: this message's status is "${row.status}".`);
}

/** Why a message can't go at this moment, or now. */
function mistimed(world: World, row: CampaignRow, at?: Date): string | undefined {
  // The negated comparison also catches an invalid date. A request without scheduled_at becomes
  // new Date("undefined"), which compares false with everything; at <= now would let it through.
  if (at && !(at > world.now())) return "Choose a later time.";
  // An empty audience always stops a message that goes now. A scheduled one is stopped only if it
  // would go before its event starts; from the start on, or without an event, the audience may
  // still fill up.
  if (reachedBy(world, row).length) return undefined;
  if (!at) return NOBODY;
  const event = world.events.find(row.event_id ?? "");
  return event && +at < startOf(event) ? NOBODY_YET : undefined;
}

/**
 * Gives the first error only, as one reason is enough to refuse. Issues of other levels don't hold
 * a message back.
 */
export const obstacleOf = (world: World, row: CampaignRow) =>
  preflightOf(world, row).checks.find(({ level }) => level === "error")?.message;

export function addCampaignRoutes(api: Api): void {
  const { app, world } = api;
  // Registered ahead of the routes below, since Hono runs handlers in order of registration and
  // they expect the seeded campaigns to be there.
  app.use(`${HUB}/*`, (_, next) => {
    seedCampaigns(world);
    return next();
  });

  // With a design document, the body is always rebuilt from it, so a body sent along in the same
  // request is overwritten. The event id is brought to text, as clients may send a number.
  const edited = (row: CampaignRow, userId: string) => ({
    updatedBy: userId,
    updatedAt: +world.now(),
    event_id: textIdOf(row.event_id),
    body: row.design_document ? plainBodyOf(row.design_document) : row.body,
  });
  const resource = addResource(api, {
    path: "brands/:brandId/messaging/campaigns",
    table: campaigns,
    may: "brand.messaging",
    fields: BLANK_CAMPAIGN,
    version: "version",
    perPage: 25,
    filters: ["status", "channel", "event_id"],
    search: ({ name, subject }) => [name, subject],
    arrange: newestFirst,
    show: (row) => showCampaign(world, row),
    // There is no earlier row on creation, so the status matters only for changes. The first two
    // checks throw and end the request, while the returned ones are reported by field.
    check(row, { before }) {
      if (before) allow(before, "update");
      refuseForeignEvent(world, row.brandId, row.event_id);
      return {
        sms_body: row.sms_body.length > 480 && "A text holds at most 480 characters.",
        purpose: !["marketing", "service"].includes(row.purpose) && "Choose the kind of message.",
      };
    },
    onCreate: (row, { user }) => ({
      ...edited(row, user.id),
      status: "draft" as const,
      origin: "manual" as const,
      history: [],
      createdBy: user.id,
      createdAt: +world.now(),
    }),
    onChange: (row, { user }) => edited(row, user.id),
    onRemove: (row) => allow(row, "delete"),
  });

  for (const action of ["send", "schedule"])
    resource.addAction(action, (row, { user, sent }) => {
      // No date means now, and both mistimed and sendCampaign read it that way. For "schedule" a
      // Date is always passed, even an invalid one, so a bad time is refused instead of sending at
      // once.
      const at = action === "schedule" ? new Date(String(sent.scheduled_at)) : undefined;
      const obstacle = obstacleOf(world, row) ?? mistimed(world, row, at);
      if (obstacle) throw new Refusal(422, obstacle);
      sendCampaign(world, row, { userId: user.id, at });
    });
  // Both lead back to a draft; the difference lies in allow, which accepts cancel only for a
  // scheduled message and reopen only for a failed one.
  for (const action of ["cancel", "reopen"])
    resource.addAction(action, (row, { user }) => {
      allow(row, action);
      moveCampaign(world, row, "draft", user.id);
    });

  const ONE = `${HUB}/campaigns/:id`;
  app.get(`${ONE}/preflight`, async (c) => c.json({ data: preflightOf(world, await resource.rowFor(c)) }));
  app.get(`${ONE}/history`, async (c) => {
    // Entries are numbered from the oldest before the list is reversed. Three entries come out as
    // 3, 2, 1, and a later fourth doesn't change the earlier ids.
    const data = (await resource.rowFor(c)).history.map(({ status, at, userId }, place) => ({
      id: place + 1,
      to_status: status,
      actor: actorOf(world, userId),
      created_at: toIsoOrNull(at),
    }));
    return c.json({ data: data.toReversed() });
  });
  app.post(`${ONE}/duplicate`, async (c) => {
    const row = await resource.rowFor(c);
    // Status, history and stats aren't content, so the copy doesn't inherit them. The name has to
    // follow the spread, or the original's would win.
    const values = {
      ...contentOf(row),
      brandId: row.brandId,
      name: `${row.name} (copy)`,
      createdBy: userOf(c, world).id,
    };
    const copy = oncePerRequestKey(c, world, () => createCampaign(world, values));
    return c.json({ data: showCampaign(world, copy) }, 201);
  });

  const teammatesOf = (brandId: string) =>
    world.users.all(({ id }) =>
      teamOf(world, "brand", brandId).some(({ userId, enabled }) => enabled && userId === id),
    );
  app.get(`${HUB}/test-recipients`, (c) =>
    c.json({
      data: teammatesOf(brandFor(c, "brand.messaging").id).map((user) => ({ id: user.id, name: nameOf(user) })),
    }),
  );
  app.post(`${ONE}/test`, async (c) => {
    const row = await resource.rowFor(c);
    const { recipient_ids: ids } = await readAttributes<{ recipient_ids?: string[] }>(c);
    // Ids are looked up among the brand's enabled teammates, so any other id is dropped and can't
    // receive a test. Without ids, the test goes to the person asking.
    const users = ids?.length ? teammatesOf(row.brandId).filter(({ id }) => ids.includes(id)) : [userOf(c, world)];
    const people = users.map((user) => ({ ...user, to: (row.channel === "sms" ? user.phone : user.email) ?? "" }));
    const [sent, skipped] = [people.filter(({ to }) => to), people.filter(({ to }) => !to)];
    // Only the delivery runs under the request key. The lists of sent and skipped people are
    // worked out afresh for each request.
    oncePerRequestKey(c, world, () => deliver(world, row, sent, { isTest: true }));
    const named = (person: (typeof people)[number]) => ({ id: person.id, name: nameOf(person), to: person.to });
    return c.json({ data: { sent: sent.map(named), skipped: skipped.map(named) } });
  });

  app.post(`${HUB}/audience-estimate`, async (c) => {
    const brandId = brandFor(c, "brand.messaging").id;
    // The brandId comes last so that the one checked by brandFor wins over any in the request. The
    // blank campaign fills whatever the editor hasn't sent yet.
    const message = { ...BLANK_CAMPAIGN, ...(await readAttributes<Partial<Addressing>>(c)), brandId };
    const people = reachedBy(world, { ...message, event_id: textIdOf(message.event_id) });
    return c.json({ data: { count: people.length } });
  });
}
