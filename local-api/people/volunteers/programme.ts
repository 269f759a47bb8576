// What the team does with its volunteers.
import { Refusal } from "../../answers.ts";
import { SECOND } from "../../clock.ts";
import { nameOf } from "../../names.ts";
import { endAfterEvent, links, makeLink, stateOfLink, stopLink, type LinkRow } from "../../portals/links.ts";
import { may } from "../../rights.ts";
import { toIso } from "../../times.ts";
import { whenChanged } from "../../workspace/changes.ts";
import { amend } from "../../workspace/collection.ts";
import { sendEventEmail } from "../../workspace/email-look.ts";
import { onApproval, proposeToTeam } from "../../workspace/proposals.ts";
import type { UserRow, World } from "../../world.ts";
import { isAtWork, whenLeaving } from "../person.ts";
import { shiftPlaces } from "../shift-places.ts";
import { volunteers } from "../volunteers.ts";
import { applicationOf, note, shiftRequests } from "./records.ts";

export type VolunteerRow = ReturnType<ReturnType<typeof volunteers>["all"]>[number];
const KIND = "volunteer";

export const volunteersAt = (world: World, eventId: string): VolunteerRow[] =>
  volunteers(world).all((row) => row.eventId === eventId);

export function volunteerFor(world: World, eventId: string, id: string | number): VolunteerRow {
  const row = volunteers(world).find(id);
  if (row?.eventId !== eventId) throw new Refusal(404, "This volunteer isn't there any more");
  return row;
}

export const refOf = ({ id }: Pick<VolunteerRow, "id">) => ({
  person_kind: "volunteer" as const,
  person_id: Number(id),
});

/** Whoever isn't to volunteer after all has no page any more. */
whenLeaving((world, { person_kind, person_id }) => {
  if (person_kind === KIND) stopLinksOf(world, { id: String(person_id) });
});

/** Nobody waits to leave or to swap a shift that they aren't on any more. */
whenChanged("shift", (world, { before, after }) => {
  const { eventId } = (after ?? before)!;
  for (const request of shiftRequests(world).all((row) => row.eventId === eventId && row.status === "pending"))
    if (!/^(invited|confirmed)$/.test(shiftPlaces(world).find(request.assignment_id)?.status ?? ""))
      amend(world, "shift_request", request, { status: "withdrawn" });
});

interface Letter {
  subject: string;
  message: string;
}

/** Sends somebody an email of the team's own words, with what is filled in for each person. */
export function write(world: World, eventId: string, to: VolunteerRow, { subject, message }: Letter, link = ""): void {
  const event = world.events.find(eventId)!;
  const values: Record<string, string> = {
    first_name: to.full_name.split(" ")[0]!,
    event_name: event.displayName,
    organiser: world.brands.find(event.ownerId)?.displayName ?? "",
    link,
  };
  const filled = (text: string) => text.replaceAll(/\{(\w+)\}/g, (all, name: string) => values[name] ?? all);
  sendEventEmail(world, eventId, {
    to: to.email!,
    subject: filled(subject),
    text: filled(message),
    ...(link && { link: { label: "Open the page", path: link } }),
  });
}

const STATUSES: Record<string, string> = {
  accept: "confirmed",
  waitlist: "waitlisted",
  decline: "declined",
  shortlist: "shortlisted",
};

export interface Decision extends Partial<Letter> {
  decision: string;
  volunteers: { id: number; version: number }[];
  notify?: boolean;
}

/** Whoever was changed since they were read stays as they are. */
function decide(world: World, eventId: string, asked: Decision, user: UserRow) {
  const { decision, notify, subject = "", message = "" } = asked;
  const status = STATUSES[decision];
  if (!status) throw new Refusal(422, "Choose a decision");
  let [decided, skipped] = [0, 0];
  for (const { id, version } of asked.volunteers) {
    const row = volunteers(world).find(id);
    if (row?.eventId !== eventId || row.version !== version) {
      skipped += 1;
      continue;
    }
    amend(world, KIND, row, { status }, user);
    note(world, row.id, status, user);
    if (notify && row.email) write(world, eventId, row, { subject, message });
    decided += 1;
  }
  return { decided, skipped, waiting_approval: false };
}

type Suggested = Decision & { statuses: string[] };

onApproval("decide_volunteers", (world, { eventId, payload }, { user }) => {
  if (!may(world, user, "event.manage", eventId)) throw new Refusal(403, "An owner or admin decides on volunteers");
  const { statuses, ...asked } = payload as unknown as Suggested;
  // A new phone number doesn't matter by now, but whoever has been decided on otherwise stays as they are.
  const stillWaiting = asked.volunteers
    .map(({ id }) => volunteers(world).find(id))
    .filter((row, place) => !!row && row.status === statuses[place])
    .map((row) => ({ id: Number(row!.id), version: row!.version }));
  const { decided } = decide(world, eventId, { ...asked, volunteers: stillWaiting }, user);
  return decided ? undefined : "plan_changed_since";
});

/** Who isn't an owner or admin only suggests. */
export function decideOrSuggest(world: World, eventId: string, asked: Decision, user: UserRow) {
  if (may(world, user, "event.manage", eventId)) return decide(world, eventId, asked, user);
  const people = asked.volunteers.map(({ id }) => volunteerFor(world, eventId, id));
  const count = people.length;
  const names = people.map(({ full_name }) => full_name).join(", ");
  const leaving = asked.decision === "accept" ? 0 : people.filter((row) => isAtWork(world, refOf(row))).length;
  const summary = [
    `${names}.`,
    leaving === 1 && "1 accepted volunteer loses their shifts, their pass and their own page.",
    leaving > 1 && `${leaving} accepted volunteers lose their shifts, their passes and their own pages.`,
    asked.notify ? "Each of them gets an email." : "Nobody is told.",
    !asked.notify && leaving && "Let them know, so that nobody comes for nothing.",
  ];
  const letter = asked.notify ? `\n\n${asked.subject}\n\n${asked.message}` : "";
  proposeToTeam(world, eventId, {
    kind: "volunteer_decision",
    title: `${nameOf(user)} suggests to ${asked.decision} ${count} ${count === 1 ? "volunteer" : "volunteers"}`,
    summary: summary.filter(Boolean).join(" ") + letter,
    action: "decide_volunteers",
    section: "volunteers",
    payload: { ...asked, statuses: people.map(({ status }) => status) } satisfies Suggested,
  });
  return { decided: 0, skipped: 0, waiting_approval: true };
}

const linksOf = (world: World, { id }: Pick<VolunteerRow, "id">): LinkRow[] =>
  links(world).all(({ kind, subjectId }) => kind === "volunteer" && subjectId === id);

/** The one that works, else the last that did. */
export function linkOf(world: World, row: VolunteerRow) {
  const own = linksOf(world, row);
  const link = own.find((each) => stateOfLink(world, each) === "active") ?? own.at(-1);
  const state = link && stateOfLink(world, link);
  return {
    state: state === "stopped" ? "revoked" : (state ?? "none"),
    ends_at: link?.endsAt ? toIso(link.endsAt) : null,
    last_opened_at: link?.openedAt ? toIso(link.openedAt) : null,
  };
}

export const stopLinksOf = (world: World, row: Pick<VolunteerRow, "id">): void =>
  linksOf(world, row).forEach((link) => stopLink(world, link));

/** The earlier ones stop. */
export function newLinkFor(world: World, row: VolunteerRow): string {
  stopLinksOf(world, row);
  const endsAt = endAfterEvent(world, row.eventId, 14);
  const values = { eventId: row.eventId, subjectId: row.id, person: row.full_name, endsAt };
  return `/${makeLink(world, { kind: "volunteer", ...values }).id}`;
}

const LETTER: Letter = {
  subject: "Your volunteer page for {event_name}",
  message: "Hello {first_name},\n\nThis is your own page for {event_name}:\n{link}\n\n{organiser}",
};

interface LinksAsked extends Partial<Letter> {
  /** Everybody who was accepted, unless given. */
  volunteer_ids?: number[];
  /** Accepts them as it sends, unless they were declined or have withdrawn. */
  approve?: boolean;
}

export function sendLinks(world: World, eventId: string, asked: LinksAsked, user: UserRow) {
  const { volunteer_ids, approve } = asked;
  const wanted = volunteersAt(world, eventId).filter(({ id }) => volunteer_ids?.includes(Number(id)) ?? true);
  for (const row of wanted)
    if (approve && volunteer_ids && /^(applied|shortlisted|waitlisted|no_show)$/.test(row.status)) {
      amend(world, KIND, row, { status: "confirmed" }, user);
      note(world, row.id, "confirmed", user);
    }
  const without = wanted.filter((row) => row.status === "confirmed" && linkOf(world, row).state !== "active");
  const reached = without.filter(({ email }) => email);
  if (!without.length) throw new Refusal(409, "Nobody needs a link", { code: "nobody_to_send" });
  if (!reached.length) throw new Refusal(409, "There is no email address", { code: "no_email" });
  for (const row of reached)
    write(
      world,
      eventId,
      row,
      { subject: asked.subject?.trim() || LETTER.subject, message: asked.message?.trim() || LETTER.message },
      newLinkFor(world, row),
    );
  return { sent: reached.length };
}

/** Orin reads what hasn't been read, and says for which role somebody would do. */
export function readNew(world: World, eventId: string): number {
  const rows = volunteersAt(world, eventId).filter(
    ({ id, status }) =>
      status === "applied" && applicationOf(world, id).consent_at && !applicationOf(world, id).reading,
  );
  for (const row of rows) {
    const application = applicationOf(world, row.id);
    application.reading = { status: "reading", fit: null, role: null, summary: null };
    world.clock.after(3 * SECOND, () => {
      const { experience, days, roles } = application;
      const isSkilled = /steward|scan|cloakroom|radio/i.test(experience);
      const fit = isSkilled && days.length > 1 ? "strong" : isSkilled || days.length > 1 ? "possible" : "unlikely";
      const summary = `${isSkilled ? "Has done this before" : "Brings no experience yet"}, and can help on ${days.length} ${days.length === 1 ? "day" : "days"}.`;
      application.reading = { status: "done", fit, role: roles[0] ?? row.role ?? "Steward", summary };
    });
  }
  return rows.length;
}
