import { readAttributes } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { inviteToTeam, teamInvitationsOf } from "../auth/team-invitations.ts";
import { copyPreRegistration } from "../marketing/pre-registration.ts";
import { copyPromotions } from "../marketing/promotions.ts";
import { nameOf } from "../names.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor } from "../rights.ts";
import { ownTeamOf, permissions } from "../teams.ts";
import { toApiTime } from "../times.ts";
import { readApiTime } from "./event-rules.ts";
import { createEvent, eventResource } from "./events.ts";
import { copyFaqs } from "./faqs.ts";
import { copyCustomFields } from "./settings/custom-fields.ts";
import { copyPasswords } from "./settings/passwords.ts";
import { copyInventory } from "../tickets/copy.ts";
import type { EventRow, UserRow, World } from "../world.ts";

interface DuplicateInput {
  displayName?: string;
  startDate?: string;
  endDate?: string;
  copy?: Record<string, boolean>;
}

const timeOf = (text: string | undefined) => Date.parse(`${readApiTime(text)?.replace(" ", "T")}Z`);

/** Whoever has yet to answer an invitation to the source gets one to the copy, with a link of its own. */
function copyTeamInvitations(world: World, user: UserRow, source: EventRow, copy: EventRow): void {
  const sent = { invitedBy: nameOf(user), sentAt: toApiTime(world.now()) };
  const waiting = teamInvitationsOf(world).all(
    ({ resourceType, resourceId, status }) =>
      resourceType === "event" && resourceId === source.id && status === "pending",
  );
  for (const { role, email } of waiting)
    inviteToTeam(world, { resourceType: "event", resourceId: copy.id, role, email, ...sent });
}

function duplicate(world: World, user: UserRow, source: EventRow, input: DuplicateInput): EventRow {
  const { displayName, startDate, endDate, copy = {} } = input;
  const shift = timeOf(startDate) - timeOf(source.startDate) || 0;
  const moved = (date: string | undefined) => date && toApiTime(timeOf(date) + shift);

  const event = createEvent(world, user, {
    ...structuredClone(source),
    owner: source.ownerId,
    displayName,
    startDate,
    endDate,
    slug: "",
    shortName: "",
    salesStartDate: moved(source.salesStartDate),
    salesEndDate: source.salesEndDate === source.endDate ? endDate : moved(source.salesEndDate),
    checkInStart: moved(source.checkInStart),
    checkInEnd: moved(source.checkInEnd),
    postponedStart: "",
    postponedEnd: "",
    postponedUntil: "",
    flagPostponedDateHidden: false,
    supersededByEventId: null,
  });
  if (copy.team)
    for (const row of ownTeamOf(world, "event", source.id)) permissions(world).create({ ...row, scopeId: event.id });
  if (copy.teamInvitations) copyTeamInvitations(world, user, source, event);
  if (copy.faqs) copyFaqs(world, source.id, event.id);
  if (copy.customFields) copyCustomFields(world, source.id, event.id);
  copyPasswords(world, source.id, event.id);
  const typeIds = copyInventory(world, source, event);
  if (copy.promotions) copyPromotions(world, source.id, event.id, typeIds);
  if (copy.preRegistration) copyPreRegistration(world, source.id, event.id);
  return event;
}

export function addDuplicateRoutes({ app, world }: Api): void {
  app.post("/api/events/:id/duplicate", async (c) => {
    const user = userOf(c, world);
    const source = eventFor(c, "event.edit");
    const input = await readAttributes<DuplicateInput>(c);
    const event = oncePerRequestKey(c, world, () => duplicate(world, user, source, input));
    return c.json({ data: eventResource(world, event, user) }, 201);
  });
}
