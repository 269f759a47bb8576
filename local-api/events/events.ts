/*
 * Serves events over the API: listing, reading, creating, changing and pinning them. Requests are
 * checked against the user's rights, and event-rules works out the values to be stored. After a
 * change, tellOfChange lets the programme, contracts, cues, links and website catch up, comparing
 * the event with a copy taken before. Scheduled publishing rests on the world's clock, whose
 * callbacks look at the event again when they run. Nearly all answers that carry an event are
 * built by eventResource, which fits them to the user who asks.
 */
import type { Context } from "hono";
import { readAttributes, Refusal, toResource, type Resource } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { followEventName } from "../artists/contracts.ts";
import { followEventDates } from "../artists/programme.ts";
import { defaultMethodOf, paymentFlagsOf } from "../banking/payment-methods/methods.ts";
import { notifyWebhooks } from "../brands/webhook-deliveries.ts";
import { refuseLockedLadder } from "../marketing/rewards/referrals.ts";
import { emailStyleOf } from "../marketing/rewards/settings.ts";
import { handOverMessages } from "../messaging/hand-over.ts";
import { shopPathOf } from "../outside/checkout.ts";
import { followDoors } from "../people/show-day/set-cues.ts";
import { paged, pageOf, searchIn } from "../paging.ts";
import { moveLinkEnds } from "../portals/links.ts";
import { promoterFeaturesOf } from "../promoters/commission/people.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor, may, userFor } from "../rights.ts";
import { table } from "../table.ts";
import { roleOn, workspaceRolesOn } from "../teams.ts";
import { followEventEnd } from "../workspace/feedback/surveys.ts";
import { followEvent } from "../websites/sites/event-texts.ts";
import {
  alternativeViews,
  applyEventInput,
  clockAt,
  currencyOf,
  freeSlug,
  momentAt,
  type EventInput,
} from "./event-rules.ts";
import type { BrandRow, EventRow, UserRow, World } from "../world.ts";
import { handOver } from "./new-brand.ts";
import { emailVenue } from "./venue-email.ts";
import { DEFAULT_LADDER } from "../marketing/rewards/default-ladder.ts";

/** The events that the platform itself offers as experiences. */
export const experiences = table(() => [{ id: "104" }]);

/**
 * The id joins user and event, so "1/101" means that user 1 has pinned event 101.
 */
export const pins = table<{ id: string }>(() => [{ id: "1/101" }]);

export function eventResource(world: World, row: EventRow, user: UserRow): Resource {
  // The hidden flag is taken out so that clients don't receive it. The rest is a new object, which
  // lets a key be deleted below without touching the stored row.
  const { ownerId, flagPostponedDateHidden: _hidden, ...attributes } = row;
  const userId = user.id;
  const brand = world.brands.find(ownerId);
  const role = roleOn(world, userId, "event", row.id);
  const workspaceRoles = workspaceRolesOn(world, userId, row.id);
  if (!may(world, user, "event.manage", row.id)) delete attributes.bankingDetails;
  const hasBrandCrmAccess = may(world, user, "brand.customers", ownerId);
  const hasAlternativeViews = alternativeViews(world).all(({ eventId }) => eventId === row.id).length > 0;
  const event = { ...attributes, hasAlternativeViews, pinned: !!pins(world).find(`${userId}/${row.id}`) };
  event.rewardsEmailBrandingResolved = emailStyleOf(world, { eventId: row.id }).look ?? undefined;
  // A show caller is reported apart from the other workspace roles: with show_caller and one more
  // role, workspaceRole is that other role and isShowCaller is true.
  return toResource("event", event, {
    owner: {
      data: {
        id: ownerId,
        type: "manufacturer",
        displayName: brand?.displayName ?? "",
        exclusive: false,
        viewerHasMessagingRole: may(world, user, "brand.messaging", ownerId),
        flagEnablePrizes: brand?.flagEnablePrizes,
        flagEnableSalesAnalytics: brand?.flagEnableSalesAnalytics,
        flagEnableEventManagement: brand?.flagEnableEventManagement,
        ...promoterFeaturesOf(brand),
      },
    },
    self: {
      data: {
        id: userId,
        type: "customer",
        role,
        workspaceRole: workspaceRoles.find((each) => each !== "show_caller") ?? null,
        isShowCaller: workspaceRoles.includes("show_caller"),
        hasBrandCrmAccess,
        referral_link: world.origin + shopPathOf(row, { ref: userId }),
      },
    },
  });
}

/** The page of these events that the request asks for. */
export function eventsPage(c: Context, events: EventRow[]) {
  const { world } = c.var;
  const user = userOf(c, world);
  // The page is cut first, so the lookups in eventResource are made only for the rows that are
  // sent.
  const page = pageOf(events, c.req.query());
  return paged.offset({ ...page, rows: page.rows.map((row) => eventResource(world, row, user)) });
}

/** Publishes a scheduled event when its time has come, unless it has been given another since. */
export function publishWhenDue(world: World, event: EventRow): void {
  if (event.status !== "scheduled" || !event.scheduledAt) return;
  // The saved time is by the event's own clock and is turned into a moment here.
  world.clock.at(momentAt(event, event.scheduledAt), () => {
    // Times in this format sort as text. If 10:00 is put off to 12:00, the callback at 10:00 finds
    // a later time and does nothing, and the one set for 12:00 publishes.
    if (event.status === "scheduled" && event.scheduledAt && event.scheduledAt <= clockAt(event, world.now()))
      notifyWebhooks(world, Object.assign(event, { status: "published", scheduledAt: "" }), "event_published");
  });
}

/** The brand that a request names as an event's owner, where the user may give it events. */
function ownerOf(world: World, owner: EventInput["owner"], user: UserRow): BrandRow {
  // The owner comes either as a plain id or as an object with one.
  const brand = world.brands.find(typeof owner === "object" ? owner?.id : owner);
  if (!brand) throw new Refusal(422, "Validation failed", { fields: { owner: "Required" } });
  if (!may(world, user, "brand.createEvents", brand.id))
    throw new Refusal(403, "Your role can't create events for this brand");
  return brand;
}

/** A new event's attributes; its owner may also be named as a relationship. */
async function readNewEvent(c: Context): Promise<EventInput> {
  const attributes = await readAttributes<EventInput>(c);
  // Hono keeps a body that has been read, so it can be parsed a second time here. One that isn't
  // JSON counts as empty.
  const body = await c.req.json().catch(() => ({}));
  // The relationship wins if both are given.
  return { ...attributes, owner: body.data?.relationships?.owner?.data?.id ?? attributes.owner };
}

/** Adds an event of the brand `input.owner`. Without a slug it gets a free one; without a currency, the brand's. */
export function createEvent(world: World, user: UserRow, input: EventInput): EventRow {
  // Comes first, so a missing brand or right is refused before anything is stored.
  const brand = ownerOf(world, input.owner, user);
  // What the input leaves out keeps these values. The id is still blank and the row is stored only
  // by the create below.
  const blank: EventRow = {
    id: "",
    version: 1,
    ownerId: brand.id,
    status: "draft",
    flagDraft: true,
    displayName: "",
    previewKey: crypto.randomUUID().slice(0, 13),
    scheduledAt: "",
    timezone: user.timeZone ?? "UTC",
    currency: currencyOf(brand.currency),
    additionalCurrencies: {},
    descriptions: {},
    imageURLs: {},
    imageURL: null,
    flagAuctionsEnabled: true,
    ...DEFAULT_LADDER,
    ...paymentFlagsOf(defaultMethodOf(world, brand.id)),
  };
  const name = input.displayName ?? "";
  // An empty slug or short name counts as none. The short name is then the first 17 characters of
  // the name.
  const defaults = { slug: input.slug || freeSlug(world, name), shortName: input.shortName || name.slice(0, 17) };
  // The order of the spreads matters. A new event counts as finished unless the input itself says
  // flagDraft, and the defaults come last so that an empty slug can't replace the free one.
  const event = world.events.create(applyEventInput(world, blank, { flagDraft: false, ...input, ...defaults }));
  // The empty object stands for the state before: a new event had no dates.
  followEventDates(world, event, {}, user);
  notifyWebhooks(world, event, "new_events");
  return event;
}

/** After any change of an event: its programme, its links and its website follow it, and others hear of it. */
export function tellOfChange(world: World, event: EventRow, before: EventRow, user: UserRow): void {
  // Expects `event` to hold the new values already and `before` to be a separate copy; given the
  // same object twice, no difference could be seen.
  followEventEnd(world, event, before, user);
  followEventDates(world, event, before, user);
  followEventName(world, event, before, user);
  followDoors(world, event, before, user);
  moveLinkEnds(world, event, before);
  followEvent(world, event, before);
  if (event.ownerId !== before.ownerId) handOverMessages(world, event, before.ownerId, user);
  const { venue } = event;
  // When the venue's hiding time is reached, the website has to catch up though nobody has saved
  // anything. The `before` made up here differs in hideUntil, so that there is a change to follow.
  if (venue?.hideUntil)
    world.clock.at(momentAt(event, venue.hideUntil), () =>
      followEvent(world, event, { ...event, venue: { ...event.venue, hideUntil: "" } }),
    );
  notifyWebhooks(world, event, "event_updates");
}

/**
 * The dates that are saved for a postponed event are its new ones. While buyers may not know those, its old ones stand
 * beside them, which are corrected without changing them.
 */
function postponedTo(before: EventRow, { startDate, endDate, ...event }: EventRow): Partial<EventRow> {
  const isMoved = startDate !== before.startDate || endDate !== before.endDate;
  const dayOf = (date = "") => date.slice(0, 10);
  // The same day as before, as long as the saved start isn't yet the postponed one.
  const isOldDay = dayOf(startDate) === dayOf(before.startDate) && before.startDate !== before.postponedStart;
  // While the new date is hidden, moving the start from 19:00 to 20:00 on one day only corrects
  // the old date. Another day counts as the new date: it is stored as postponed and no longer
  // hidden.
  if (!isMoved || !event.flagPostponed || (event.flagPostponedDateHidden && isOldDay)) return {};
  return { postponedStart: startDate, postponedEnd: endDate, flagPostponedDateHidden: false };
}

export function addEventRoutes({ app, world }: Api): void {
  const answer = (c: Context, event: EventRow) => c.json({ data: eventResource(world, event, userOf(c, world)) });
  const readable = (c: Context) => eventFor(c, "event.view");
  const editable = (c: Context) => eventFor(c, "event.edit");

  // Events that are scheduled already need their callback too, as only publishWhenDue sets one.
  for (const event of world.events.all()) publishWhenDue(world, event);

  app.get("/api/events", (c) => {
    const user = userOf(c, world);
    // Both spellings are joined by commas and split again, so "brands=10,11&brands[]=71" gives
    // three ids. Without any id the match is null, which means no filter by brand.
    const brandIds = [...(c.req.queries("brands") ?? []), ...(c.req.queries("brands[]") ?? [])].join().match(/[^,]+/g);
    // The right to view is asked for each event, so the search and the page count only what this
    // user may see.
    const mine = world.events.all(
      ({ id, ownerId }) => (!brandIds || brandIds.includes(ownerId)) && may(world, user, "event.view", id),
    );
    const found = searchIn(mine, c.req.query(), ({ displayName, venue }) => [
      displayName,
      venue?.displayName,
      venue?.city,
    ]);
    const { data, pagination } = eventsPage(c, found);
    return c.json({ data, meta: { pagination } });
  });

  app.get("/api/activities", (c) => {
    // Called for its refusal alone: the list is for staff.
    userFor(c, "staff");
    const events = world.events.all(({ id }) => !!experiences(world).find(id));
    return c.json(eventsPage(c, events));
  });

  app.get("/api/events/:id", (c) => answer(c, readable(c)));

  app.post("/api/events", async (c) => {
    const user = userOf(c, world);
    const input = await readNewEvent(c);
    // A retry with the same key gets the event that the first request made, and no second one is
    // created.
    const event = oncePerRequestKey(c, world, () => createEvent(world, user, input));
    return c.json({ data: eventResource(world, event, user) }, 201);
  });

  app.patch("/api/events/:id", async (c) => {
    const user = userOf(c, world);
    const event = editable(c);
    const input = await readAttributes<EventInput>(c);
    // The version is optional. If it is sent and out of date, the refusal carries the current
    // event so that the client can show it.
    if (input.version !== undefined && input.version !== event.version)
      throw new Refusal(409, "Somebody else has changed this event", { data: eventResource(world, event, user) });
    // Without an owner in the input, this is the present one and nothing is handed over.
    const ownerId = String((typeof input.owner === "object" ? input.owner?.id : input.owner) ?? event.ownerId);
    // Whoever gives an event to another brand runs both.
    if (ownerId !== event.ownerId) for (const id of [event.ownerId, ownerId]) ownerOf(world, id, user);
    // Has to be copied before the change, because the stored row is altered in place: `event` is
    // passed on below as the new state.
    const before = { ...event };
    const changed = applyEventInput(world, event, input);
    refuseLockedLadder(event, changed, user);
    // False when the brand stays, and spreading false adds nothing.
    const handedOver = ownerId !== event.ownerId && handOver(world, event, ownerId);
    // Later spreads win: the postponed dates over the plain input, then whatever the handover
    // sets. The version comes last, so each save raises it by exactly one.
    const values = { ...changed, ...postponedTo(before, changed), ...handedOver, version: event.version + 1 };
    // Sets a callback for the time as it is now; one left from an earlier time checks the event
    // again before it publishes.
    publishWhenDue(world, world.events.change(event.id, values));
    tellOfChange(world, event, before, user);
    if (input.venue?.notifyTicketHolders) emailVenue(world, event);
    return answer(c, event);
  });

  app.get("/api/tax-regions", (c) => {
    const { country = "", state } = c.req.query();
    // Mexico has tax as a whole country, the United States and Canada only once a state is given,
    // and any other country none.
    return c.json({ hasTax: country === "Mexico" || (["United States", "Canada"].includes(country) && !!state) });
  });

  app.put("/api/events/:id/pin", async (c) => {
    // Asks for the right to view the event, not to edit it, since a pin belongs to the user alone.
    const id = `${userOf(c, world).id}/${readable(c).id}`;
    const { pinned } = await readAttributes<{ pinned: boolean }>(c);
    if (pinned) pins(world).add({ id });
    else pins(world).remove(id);
    return c.json({ pinned });
  });
}
