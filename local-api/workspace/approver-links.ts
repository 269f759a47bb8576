/*
 * Makes, lists and stops the links by which approvers decide on an event's requests. Links live in
 * the shared links table under the kind "approver", and both the request emails and the routes
 * read them through the same filter. An email about a request makes a new link as it is written,
 * unless the person's links have all been stopped. The routes let someone who may edit the event
 * send a link by hand or stop a person's links.
 */
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { DAY } from "../clock.ts";
import { nameOf } from "../names.ts";
import { links, makeLink, stateOfLink, stopLink, type LinkRow } from "../portals/links.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor } from "../rights.ts";
import { groupBy } from "../rows.ts";
import { managersOf, roleOn } from "../teams.ts";
import { toIso } from "../times.ts";
import type { UserRow, World } from "../world.ts";
import type { Person } from "./approval-rules.ts";
import type { ApprovalRow } from "./approvals.ts";
import { sendEventEmail } from "./email-look.ts";

const LINK_DAYS = 14;

/**
 * Stopped and expired links are in the result too, so callers sort them out themselves. Without a
 * customerId it gives the links of everybody at the event.
 */
const linksOf = (world: World, eventId: string, customerId?: string): LinkRow[] =>
  links(world).all(
    (link) =>
      link.kind === "approver" && link.eventId === eventId && (!customerId || link.subjectId === String(customerId)),
  );

/** An approver can decide by it without signing in. */
const newLink = (world: World, eventId: string, user: UserRow): LinkRow =>
  makeLink(world, {
    kind: "approver",
    eventId,
    subjectId: user.id,
    person: nameOf(user),
    endsAt: new Date(+world.now() + LINK_DAYS * DAY),
  });

/** Whoever has left the event's team decides nothing there any more, though its rules may still name them. */
export const isOnTeam = (world: World, eventId: string, userId: string): boolean =>
  !!roleOn(world, userId, "event", eventId);

/** Tells those whose turn it is, or whoever can decide for them once they have all left the team. */
export function writeToApprovers(
  world: World,
  { id: request, eventId, subject }: ApprovalRow,
  approvers: Person[],
): void {
  // An approver whose id has no user is dropped here, and one who has left the team on the next
  // line. If that leaves nobody, the loop runs over the event's managers.
  const known = approvers.flatMap(({ customer_id: id }) => world.users.find(id) ?? []);
  const asked = known.filter(({ id }) => isOnTeam(world, eventId, id));
  for (const user of asked.length ? asked : managersOf(world, eventId)) {
    const links = linksOf(world, eventId, user.id);
    // The length check matters because every() is true for an empty list: without it, someone who
    // never had a link would count as stopped. With one of two links stopped they still get a new
    // one; with both stopped they get the page in the workspace.
    const isStopped = links.length > 0 && links.every(({ stoppedAt }) => stoppedAt);
    const path =
      isStopped || !asked.length
        ? `event/${eventId}/management/approvals?request=${request}`
        : newLink(world, eventId, user).id;
    // Managers who stand in get the workspace page as well, so no link is made in their name.
    sendEventEmail(world, eventId, {
      to: user.email,
      subject: `${subject.name} waits for you`,
      text: [world.events.find(eventId)?.displayName, subject.detail].filter(Boolean).join("\n"),
      link: { label: "See the request", path: `/${path}` },
    });
  }
}

export function addApproverLinkRoutes({ app, world }: Api): void {
  const path = "/api/event/:eventId/approver-links";

  app.get(path, (c) => {
    const ofPerson = groupBy(linksOf(world, eventFor(c, "event.edit").id), ({ subjectId }) => subjectId);
    const data = [...ofPerson].map(([customerId, sent]) => {
      const active = sent.filter((link) => stateOfLink(world, link) === "active");
      // Gives null when no date is set, since Math.max() of nothing is -Infinity and has no ISO
      // form.
      const last = (dates: (Date | null)[]) => {
        const times = dates.flatMap((date) => (date ? [+date] : []));
        return times.length ? toIso(Math.max(...times)) : null;
      };
      // The expiry is that of the active links if there are some. With an active link ending on
      // the 15th and a stopped one on the 20th, it shows the 15th.
      return {
        customer_id: Number(customerId),
        last_sent_at: last(sent.map(({ madeAt }) => madeAt)),
        active: active.length,
        expires_at: last((active.length ? active : sent).map(({ endsAt }) => endsAt)),
        last_opened_at: last(sent.map(({ openedAt }) => openedAt)),
      };
    });
    return c.json({ data });
  });

  app.post(`${path}/:customerId`, (c) => {
    const event = eventFor(c, "event.edit");
    const user = world.users.find(c.req.param("customerId"));
    if (!user || !isOnTeam(world, event.id, user.id)) throw new Refusal(404, "This person is no longer here");
    // This makes a link even for someone whose links were all stopped. From then on one link is
    // not stopped, so emails about requests carry links again.
    oncePerRequestKey(c, world, () =>
      sendEventEmail(world, event.id, {
        to: user.email,
        subject: `Your approvals for ${event.displayName}`,
        text: "This link shows what waits for you.",
        link: { label: "See what waits", path: `/${newLink(world, event.id, user).id}` },
      }),
    );
    return c.json({ data: {} }, 201);
  });

  app.delete(`${path}/:customerId`, (c) => {
    const event = eventFor(c, "event.edit");
    // The person isn't looked up, so links can still be stopped after they have left the team.
    for (const link of linksOf(world, event.id, c.req.param("customerId"))) stopLink(world, link);
    return c.json({ data: {} });
  });
}
