/*
 * Creates a new event from an existing one, with its times moved to the new dates. The route
 * checks the caller's rights and reads the body, then duplicate creates the event row and copies
 * related data step by step. Some parts come along always, others only when the request's copy
 * switches ask for them. The maps from old to new ids, above all for ticket types, tie the steps
 * together and fix their order.
 */
import { readAttributes } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { inviteToTeam, teamInvitationsOf } from "../auth/team-invitations.ts";
import { eventMethods, paymentFlagsOf, paymentMethods } from "../banking/payment-methods/methods.ts";
import { copyPreRegistration } from "../marketing/pre-registration.ts";
import { copyPromotions } from "../marketing/promotions.ts";
import { copyPromoterLinks } from "../marketing/tracking-links.ts";
import { copyEmailTemplates } from "../messaging/email-templates.ts";
import { nameOf } from "../names.ts";
import { copyDelegations } from "../orders/delegations.ts";
import { copyCredentials } from "../people/passes/credentials.ts";
import { copyCommission } from "../promoters/commission/settings.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor } from "../rights.ts";
import { ownTeamOf, permissions } from "../teams.ts";
import type { Collection } from "../table.ts";
import { copyInventory } from "../tickets/copy.ts";
import { designChoices, userOfType } from "../tickets/designs/designs.ts";
import { ticketTypes } from "../tickets/inventory.ts";
import { paymentPlans } from "../tickets/payment-plans.ts";
import { movedLike, toApiTime } from "../times.ts";
import type { EventRow, UserRow, World } from "../world.ts";
import { movedWith, originOf } from "./event-day.ts";
import { readApiTime } from "./event-rules.ts";
import { createEvent, eventResource } from "./events.ts";
import { copyFaqs } from "./faqs.ts";
import { copyCustomFields } from "./settings/custom-fields.ts";
import { copyPasswords } from "./settings/passwords.ts";
import { channelSwitches } from "./settings/selling-channels.ts";
import { supportContacts } from "./settings/support.ts";

interface DuplicateInput {
  displayName?: string;
  startDate?: string;
  endDate?: string;
  /**
   * A switch that is missing counts as off, and without the whole object no optional part is
   * copied.
   */
  copy?: Record<string, boolean>;
}

/** Whoever has yet to answer an invitation to the source gets one to the copy, with a link of its own. */
function copyTeamInvitations(
  world: World,
  user: UserRow,
  source: EventRow,
  copy: EventRow,
  structureIds: Map<string | undefined, string>,
): void {
  const sent = { invitedBy: nameOf(user), sentAt: toApiTime(world.now()) };
  const waiting = teamInvitationsOf(world).all(
    ({ resourceType, resourceId, status }) =>
      resourceType === "event" && resourceId === source.id && status === "pending",
  );
  for (const { role, email, commission } of waiting) {
    // Without a commission the key is "undefined" and finds nothing. If structure "6" was copied
    // as "31", structure_id 6 becomes the number 31; with no match the commission is passed on as
    // it is.
    const structureId = structureIds.get(String(commission?.structure_id));
    const own = commission && structureId ? { ...commission, structure_id: Number(structureId) } : commission;
    inviteToTeam(world, { resourceType: "event", resourceId: copy.id, role, email, commission: own, ...sent });
  }
}

function copyRow<Row extends { id: string }>(rows: Collection<Row>, from: string, to: string): void {
  const row = rows.find(from);
  // The deep clone keeps nested values from being shared between the two rows. A source without a
  // row leaves the copy without one too.
  if (row) rows.add({ ...structuredClone(row), id: to });
}

/** What an event's pages set beside its own record: how it is paid for, what its tickets look like, who else sells it. */
function copySettings(world: World, source: EventRow, event: EventRow, typeIds: Map<string, string>): void {
  event.pixels = structuredClone(source.pixels);
  copyRow(paymentPlans(world), source.id, event.id);
  const method = paymentMethods(world).find(eventMethods(world).find(source.id)?.methodId);
  // An archived method isn't passed on, and then the payment flags aren't touched here either.
  if (method && !method.isArchived) {
    eventMethods(world).add({ id: event.id, methodId: method.id });
    Object.assign(event, paymentFlagsOf(method));
  }
  copyRow(designChoices(world), `event/${source.id}`, `event/${event.id}`);
  for (const pair of typeIds) {
    // Both types are looked up without a check, so the copied ticket types must already be stored
    // when this runs.
    const [from, to] = pair.map((id) => userOfType(ticketTypes(world).find(id)!));
    copyRow(designChoices(world), from!, to!);
  }
  // The closing slash keeps event 10 from matching the switches of event 101. replace changes the
  // first occurrence only, which is the event's id right after "event/", and leaves the rest of
  // the key alone.
  for (const { id } of channelSwitches(world).all((row) => row.id.startsWith(`event/${source.id}/`)))
    copyRow(channelSwitches(world), id, id.replace(source.id, event.id));
}

/** What goes on after an event's first day ends as long before its end in the copy, which may last longer. */
function movedWithEnd({ startDate = "", endDate = "" }: EventRow, copyStart = "", copyEnd = "") {
  // For an event from 9 to 31 January, a time on the 31st follows the end, and one on the 9th
  // follows the start unless it is the end itself.
  const isWithEnd = (time = "") => time === endDate || time.slice(0, 10) > startDate.slice(0, 10);
  return (time?: string) => (isWithEnd(time) ? movedLike(endDate, copyEnd) : movedLike(startDate, copyStart))(time);
}

function duplicate(world: World, user: UserRow, source: EventRow, input: DuplicateInput): EventRow {
  const { displayName, startDate, endDate, copy = {} } = input;
  // A missing or unreadable date becomes "" for moving the times; createEvent below gets the dates
  // as they were sent.
  const [copyStart, copyEnd] = [readApiTime(startDate) ?? "", readApiTime(endDate) ?? ""];
  const moved = movedWith(source, copyStart);
  // The origin is chosen anew for each time, since on a postponed event one time may go by the old
  // dates and another by the new.
  const movedEnd = (time?: string) => movedWithEnd(originOf(source, time), copyStart, copyEnd)(time);

  // The values after the spread override the source's. Clearing the slug avoids asking for an
  // address that the source holds, and the postponement fields are reset because the copy has a
  // day of its own.
  const event = createEvent(world, user, {
    ...structuredClone(source),
    owner: source.ownerId,
    displayName,
    startDate,
    endDate,
    slug: "",
    shortName: "",
    salesStartDate: moved(source.salesStartDate),
    salesEndDate: movedEnd(source.salesEndDate),
    checkInStart: moved(source.checkInStart),
    checkInEnd: movedEnd(source.checkInEnd),
    reminderEmailDate: moved(source.reminderEmailDate),
    fundlarkDeadline: moved(source.fundlarkDeadline),
    venue: source.venue && { ...source.venue, hideUntil: moved(source.venue.hideUntil) },
    postponedStart: "",
    postponedEnd: "",
    postponedUntil: "",
    flagPostponedDateHidden: false,
    supersededByEventId: null,
  });
  if (copy.team)
    for (const row of ownTeamOf(world, "event", source.id)) permissions(world).create({ ...row, scopeId: event.id });
  if (copy.faqs) copyFaqs(world, source.id, event.id);
  if (copy.customFields) copyCustomFields(world, source.id, event.id);
  copyPasswords(world, source.id, event.id, moved);
  // Has to come before the settings, commission, credentials, promotions and delegations, which
  // use the new ticket type ids to point at the copy's types.
  const ids = copyInventory(world, source, event);
  copySettings(world, source, event, ids.typeIds);
  const structureIds = copyCommission(world, source.id, event, ids.typeIds);
  // Needs the structure ids from the line above, so that an invitation's commission can name the
  // copy's structure.
  if (copy.teamInvitations) copyTeamInvitations(world, user, source, event, structureIds);
  if (copy.contacts) copyRow(supportContacts(world), source.id, event.id);
  if (copy.credentials) copyCredentials(world, source.id, event.id, ids);
  if (copy.promotions) copyPromotions(world, source.id, event.id, ids.typeIds, moved);
  if (copy.promoterPromotions) copyPromoterLinks(world, source.id, event.id);
  if (copy.preRegistration) copyPreRegistration(world, source.id, event.id);
  // A delegate's invitations are written with the event's templates.
  const templateIds =
    copy.emailTemplates || copy.delegations ? copyEmailTemplates(world, source.id, event.id) : new Map();
  // Comes after the templates because its lines refer to them. With delegations switched on, the
  // templates are copied even if emailTemplates is off.
  if (copy.delegations) copyDelegations(world, source.id, event.id, ids.typeIds, templateIds);
  return event;
}

export function addDuplicateRoutes({ app, world }: Api): void {
  app.post("/api/events/:id/duplicate", async (c) => {
    const user = userOf(c, world);
    const source = eventFor(c, "event.edit");
    const input = await readAttributes<DuplicateInput>(c);
    // duplicate awaits nothing, so no other request can run between its steps and see a
    // half-filled copy.
    const event = oncePerRequestKey(c, world, () => duplicate(world, user, source, input));
    return c.json({ data: eventResource(world, event, user) }, 201);
  });
}
