// How an act's team is asked for details.
import { DAY } from "../clock.ts";
import { shareWord } from "../names.ts";
import { sendMessage, SILENT_HOST } from "../outside/messages.ts";
import { links, makeLink, stateOfLink, stopLink, stopSentLinks, type LinkRow } from "../portals/links.ts";
import { table } from "../table.ts";
import { toApiTime } from "../times.ts";
import type { UserRow, World } from "../world.ts";
import { announce, whenChanged } from "../workspace/changes.ts";
import { amend } from "../workspace/collection.ts";
import { advanceOf } from "./advance-answers.ts";
import { change, needOpen, refusal } from "./advance-writes.ts";
import { ADVANCE, advances, lastIdsOf, newAdvance } from "./advances.ts";
import type { AdvanceRow, AdvanceSection, Collaborator } from "./advances.ts";
import { artists, type ArtistRow } from "./artists.ts";
import { followRider } from "./hire/riders.ts";

/** What a link opens, by the link. */
const opens = table<{ id: string; collaboratorId: number; sectionIds: number[] }>();

/** The sections that somebody may see and fill in. */
export function sectionsFor(world: World, row: AdvanceRow, link: LinkRow): AdvanceSection[] {
  const only = opens(world).find(link.id)?.sectionIds;
  return row.sections.filter(({ id, skipped }) => !skipped && (!only || only.includes(id)));
}

export const collaboratorOf = (world: World, row: AdvanceRow, link: LinkRow): Collaborator | undefined =>
  row.collaborators.find(({ id, name }) => {
    const known = opens(world).find(link.id);
    return known ? known.collaboratorId === id : name === link.person;
  });

const linksTo = (world: World, row: AdvanceRow, { id }: Collaborator): LinkRow[] =>
  links(world).all(
    (link) => link.kind === "advance" && link.subjectId === row.id && opens(world).find(link.id)?.collaboratorId === id,
  );

/** Somebody's links, as the team sees them: the one that works longest stands for all, or else the last. */
export function linkOf(world: World, row: AdvanceRow, collaborator: Collaborator) {
  const all = linksTo(world, row, collaborator);
  const working = all.filter((each) => stateOfLink(world, each) === "active");
  const link = working.toSorted((one, other) => Number(one.endsAt) - Number(other.endsAt)).at(-1) ?? all.at(-1);
  if (!link) return null;
  const openedAt = new Date(Math.max(...all.map((each) => Number(each.openedAt))));
  const state = stateOfLink(world, link);
  const end = state === "stopped" ? link.stoppedAt : link.endsAt;
  return {
    id: link.token,
    state: state === "stopped" ? "revoked" : state,
    ends_at: end && toApiTime(end),
    last_opened_at: +openedAt ? toApiTime(openedAt) : null,
  };
}

export function stopLinksTo(world: World, row: AdvanceRow, collaborator: Collaborator): void {
  for (const link of linksTo(world, row, collaborator)) stopLink(world, link);
}

function stopAllLinks(world: World, row: AdvanceRow): void {
  for (const link of links(world).all(({ kind, subjectId }) => kind === "advance" && subjectId === row.id))
    stopLink(world, link);
}

/** Of an act that doesn't come nobody fills in details, and its party gets no meals, passes or messages. */
whenChanged("talent_booking", (world, { before, after }, user) => {
  const advance = before && !after && advanceOf(world, Number(before.id));
  if (!advance) return;
  stopAllLinks(world, advance);
  followRider(world, advance);
  advances(world).remove(advance.id);
  announce(world, ADVANCE, { before: advance }, user);
});

/** Whom a booking names for its act. Speakers mostly speak for themselves. */
export const contactOf = (act: ArtistRow) => ({
  name: act.primary_contact_name || act.display_name,
  email: act.primary_contact_email ?? "",
  phone: act.primary_contact_phone ?? "",
});
type Contact = ReturnType<typeof contactOf>;

/** The same one on the advance, where "Dr Roth" may be called "Hana Roth". */
export const contactIn = ({ collaborators }: AdvanceRow, { name, email }: Contact): Collaborator | undefined =>
  collaborators.find((each) => each.name === name) ?? collaborators.find((each) => email && each.email === email);

const withoutTitle = (name: string) => name.replaceAll(/\b(the|and|of|dj|mc|dr|prof)\b/gi, "");

/** Rather than a corrected name. */
const isOtherAct = (one: string, other: string): boolean =>
  one !== other && !shareWord(withoutTitle(one), withoutTitle(other));

/** The act that is booked in another's place takes over neither its answers and people nor its bank details. */
function startAnew(world: World, row: AdvanceRow, act: ArtistRow, user?: UserRow): void {
  stopAllLinks(world, row);
  const last_ids = lastIdsOf(row);
  const role = act.primary_contact_name ? "agent" : "";
  const contact = { ...contactOf(act), id: last_ids.collaborators + 1, role, company: "", notes: "" };
  const fresh = {
    ...newAdvance(world, row.eventId, row.talent_booking_id),
    last_ids,
    collaborators: [{ ...contact, is_main: true, version: 1 }],
    // The booking says how many guests.
    allowances: row.allowances.filter(({ kind }) => kind === "guests"),
  };
  amend(world, ADVANCE, row, fresh, user);
  followRider(world, row);
}

/** An act's contact is named and reached in one way, whether that is corrected in its booking or on its advance. */
whenChanged<ArtistRow>("talent_booking", (world, { before, after }, user) => {
  const advance = before && after && advanceOf(world, Number(after.id));
  if (!advance) return;
  const [was, is] = [contactOf(before), contactOf(after)];
  const contact = contactIn(advance, was);
  const isAnother = is.name !== was.name && is.email !== was.email;
  if (isAnother && isOtherAct(before.display_name, after.display_name)) {
    startAnew(world, advance, after, user);
    return;
  }
  // Another agent of the same act may work beside the first.
  if (!contact || (is.name !== was.name && !is.email) || (isAnother && after.display_name === before.display_name))
    return;
  // Whoever spoke for the act before reads nothing of the one that is booked in its place.
  if (isAnother) stopLinksTo(world, advance, contact);
  const isNews = (field: keyof Contact) => isAnother || (is[field] && contact[field] === was[field]);
  const news = (["name", "email", "phone"] as const).filter((field) => is[field] !== contact[field] && isNews(field));
  if (!news.length) return;
  const values = Object.fromEntries(news.map((field) => [field, is[field]]));
  const corrected = { ...contact, ...values, version: contact.version + 1 };
  const collaborators = advance.collaborators.map((each) => (each === contact ? corrected : each));
  change(world, advance, user ?? "system", { collaborators });
});
whenChanged<AdvanceRow>(ADVANCE, (world, { before, after }, user) => {
  const act = after && artists(world).find(after.talent_booking_id);
  if (!act) return;
  const booked = contactOf(act);
  const was = before && contactIn(before, booked);
  const is = was ? after.collaborators.find(({ id }) => id === was.id) : contactIn(after, booked);
  const isNews = (field: "email" | "phone") =>
    is?.[field] && is[field] !== was?.[field] && booked[field] === (was?.[field] ?? "");
  const values = {
    ...(isNews("email") && { primary_contact_email: is!.email }),
    ...(isNews("phone") && { primary_contact_phone: is!.phone }),
  };
  if (Object.keys(values).length) amend(world, "talent_booking", act, values, user);
});

whenChanged<AdvanceRow>(ADVANCE, (world, { before, after }, user) => {
  for (const person of (user && after && before?.collaborators) || [])
    if (after!.collaborators.some(({ id, email }) => id === person.id && email !== person.email))
      stopSentLinks(world, person.email, (link) => linksTo(world, after!, person).includes(link));
});

type Opening = Pick<LinkRow, "endsAt"> & { sectionIds: number[] };

function openTo(world: World, row: AdvanceRow, to: Collaborator, { endsAt, sectionIds }: Opening): string {
  const link = makeLink(world, { kind: "advance", eventId: row.eventId, subjectId: row.id, person: to.name, endsAt });
  opens(world).add({ id: link.id, collaboratorId: to.id, sectionIds });
  return `/${link.id}`;
}

const sendTo = (world: World, row: AdvanceRow, { email: to }: Collaborator, path: string, subject = "", text = "") =>
  sendMessage(world, {
    to,
    subject,
    text,
    link: { label: "Fill in the details", path },
    act: { eventId: row.eventId, talentBookingId: row.talent_booking_id },
  });

/** Somebody of the act's team passes on what their own link opens, for as long as it does. */
export function inviteTeammate(
  world: World,
  row: AdvanceRow,
  link: LinkRow,
  { name = "", email = "", role = "" }: Partial<Collaborator>,
): Collaborator {
  needOpen(row);
  if (!name.trim()) throw refusal("name_required");
  if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email.trim())) throw refusal("invalid_email");
  if (email.trim().endsWith(SILENT_HOST)) throw refusal("send_uncertain", 502);
  const known = row.collaborators.find((each) => each.email.toLowerCase() === email.trim().toLowerCase());
  const details = { name: name.trim(), email: email.trim(), role: role.trim(), phone: "", company: "", notes: "" };
  const teammate = known ?? { ...details, id: lastIdsOf(row).collaborators + 1, is_main: false, version: 1 };
  if (!known) change(world, row, "collaborator", { collaborators: [...row.collaborators, teammate] });
  const sectionIds = sectionsFor(world, row, link).map(({ id }) => id);
  const path = openTo(world, row, teammate, { sectionIds, endsAt: link.endsAt });
  sendTo(world, row, teammate, path, `${link.person} invites you to fill in an advance`);
  return teammate;
}

export interface Request {
  section_ids: number[];
  subject?: string;
  message?: string;
  expires_in_days?: number;
}

/** Opens these sections to somebody of the act's team. Their earlier links go on working: a page may be open there. */
export function askFor(world: World, row: AdvanceRow, to: Collaborator, request: Request, user: UserRow): string {
  needOpen(row);
  const { section_ids: sectionIds = [], subject, message, expires_in_days: days = 14 } = request;
  if (!sectionIds.length) throw refusal("sections_required");
  if (message !== undefined && !to.email) throw refusal("invalid_email");
  if (to.email.endsWith(SILENT_HOST)) throw refusal("send_uncertain", 502);
  const endsAt = new Date(world.now().getTime() + days * DAY);
  const path = openTo(world, row, to, { sectionIds, endsAt });
  if (message !== undefined)
    sendTo(world, row, to, path, subject, message.replaceAll("{portal_link}", world.origin + path));
  const asked = row.sections.filter(({ id, status }) => sectionIds.includes(id) && status === "not_started");
  const sections = row.sections.map((section) =>
    asked.includes(section) ? { ...section, status: "requested", version: section.version + 1 } : section,
  );
  const entries = asked.map((section) => ({ kind: "status_changed", section, to: "requested" }));
  change(world, row, user, { sections }, ...entries);
  return path;
}
