// Whoever leads a team checks its hours by the link to their own shifts.
import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import type { World } from "../../world.ts";
import { departmentMembers, departments } from "../departments.ts";
import { nameRef, type PersonRef } from "../person-ref.ts";
import { identityOf, personOf } from "../person.ts";
import { openShiftsLink, personOfLink } from "../rota/shifts-link.ts";
import { adjustLine, approveLines, linesAt, showLine, type SentAdjustment } from "./lines.ts";

/** The names of the teams that somebody leads. */
export const teamsLedBy = (world: World, eventId: string, person: PersonRef): string[] =>
  departmentMembers(world)
    .all((member) => member.eventId === eventId && member.is_lead && nameRef(member) === nameRef(person))
    .flatMap(({ department_id }) => departments(world).find(department_id)?.name ?? []);

/** The rota's "Stage crew" is the team "Stage". */
export const isOfTeam = (department: string | null, team: string): boolean =>
  `${department} `.toLowerCase().startsWith(`${team} `.toLowerCase());

/**
 * The three routes share one path and one way in: opened() turns the link into an event, a person
 * and their teams before anything is read or written.
 */
export function addTeamHoursRoutes({ app, world }: Api): void {
  const path = "/api/links/my-shifts/:token/hours/:eventId";

  function opened(c: Context) {
    const link = openShiftsLink(c);
    const { eventId } = link;
    const person = personOfLink(link);
    const teams = teamsLedBy(world, eventId, person);
    // The event comes from the link, and the one in the URL has to be the same, so a link can't be
    // used on another event's hours. Somebody who leads no team gets the same refusal.
    if (c.req.param("eventId") !== eventId || !teams.length)
      throw new Refusal(403, "Only the lead for these hours can approve them", { code: "not_a_lead" });
    // A function, so that the routes read the lines after the request's body has come in. The lead
    // of "Stage" gets the lines of "Stage" and "Stage crew" but not of "Stagehands", because
    // isOfTeam compares both names with a space behind them.
    const lines = () =>
      linesAt(world, eventId).filter(({ department }) => teams.some((team) => isOfTeam(department, team)));
    return { eventId, lines, by: personOf(world, person)?.name ?? "", self: identityOf(world, { ...person, eventId }) };
  }

  app.get(path, (c) => c.json({ data: opened(c).lines().map(showLine) }));

  app.post(`${path}/approve`, async (c) => {
    const { eventId, lines, ...who } = opened(c);
    const sent = await readAttributes<{ lines?: { assignment_id: number; version?: number }[] }>(c);
    const known = new Set(lines().map(({ assignment_id }) => assignment_id));
    const wanted = (sent.lines ?? []).filter(({ assignment_id }) => known.has(Number(assignment_id)));
    return c.json({ data: oncePerRequestKey(c, world, () => approveLines(world, eventId, wanted, who), sent) });
  });

  app.patch(`${path}/:id`, async (c) => {
    const { lines, by, self } = opened(c);
    const sent = await readAttributes<SentAdjustment>(c);
    const line = lines().find(({ place }) => place.id === c.req.param("id"));
    if (!line) throw new Refusal(404, "These hours don't exist any more");
    // A line of another team has already ended in the 404 above, so what is left to refuse is the
    // lead's own line.
    if (line.person === self) throw new Refusal(403, "You can't change your own hours", { code: "own_line" });
    return c.json({ data: oncePerRequestKey(c, world, () => showLine(adjustLine(world, line, sent, by)), sent) });
  });
}
