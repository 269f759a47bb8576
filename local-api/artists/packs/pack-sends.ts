// Each sending of a pack, and the link that everybody gets to a copy of their own.
import { DAY, SECOND } from "../../clock.ts";
import { SILENT_HOST } from "../../outside/messages.ts";
import { formerAddress, links, makeLink, stateOfLink, stopLink, type LinkRow } from "../../portals/links.ts";
import { table } from "../../table.ts";
import { toApiTime } from "../../times.ts";
import { whenChanged } from "../../workspace/changes.ts";
import { amend, enter, noText, workspaceTable, type WorkspaceRow } from "../../workspace/collection.ts";
import { sendEventEmail } from "../../workspace/email-look.ts";
import type { UserRow, World } from "../../world.ts";
import { packPeople, type PackPerson } from "./pack-people.ts";
import { documentPacks, type PackRow } from "./packs.ts";

interface Recipient extends PackPerson {
  /** "waiting", "sending", "sent", "uncertain", "failed" or "skipped". */
  status: string;
  /**
   * "no_email", "pack_removed", "stopped" or "may_not_have_arrived", and null where there is
   * nothing to explain.
   */
  reason: string | null;
  /**
   * Null for somebody without an email address, for whom no link is made.
   */
  link_id: number | null;
}

const sendFields = {
  pack_id: 0,
  /** "email", or "link" for one that was made to be shared another way. */
  kind: "email",
  message: noText,
  /** "not_started", "sending" or "finished". */
  status: "sending",
  recipients: [] as Recipient[],
  finished_at: noText,
};

export type SendRow = WorkspaceRow & typeof sendFields;

export const PACK_SEND = "document_pack_send";
export const packSends = workspaceTable(sendFields, () => []);

interface PackLink {
  id: string;
  ref: string;
  pack_id: number;
  send_id: number;
  /** The link's own id, which holds its secret. */
  key: string;
  stop_reason?: string;
}

export const packLinks = table<PackLink>();

/**
 * A PackLink keeps only what concerns the pack; when it ends, was opened or was stopped stands in
 * the portal's link under the same key.
 */
const openingOf = (world: World, { key }: PackLink): LinkRow => links(world).find(key)!;

/**
 * Leaves out the key, because the key is the address that opens the pack.
 */
export function showLink(world: World, link: PackLink) {
  const { endsAt, openedAt } = openingOf(world, link);
  return {
    id: Number(link.id),
    pack_id: link.pack_id,
    send_id: link.send_id,
    state: stateOfLink(world, openingOf(world, link)),
    expires_at: endsAt && toApiTime(endsAt),
    opened_at: openedAt && toApiTime(openedAt),
    stop_reason: link.stop_reason ?? null,
  };
}

/** The links to a pack that work. */
export const workingLinks = (world: World, packId: string | number) =>
  packLinks(world).all(
    (link) => link.pack_id === Number(packId) && stateOfLink(world, openingOf(world, link)) === "active",
  );

/**
 * Needs a sending that has been entered already, since the link keeps its id. The end is fixed
 * here: a later change to the pack's link_days doesn't move it.
 */
function newLink(world: World, pack: PackRow, send: SendRow, { ref, name }: PackPerson) {
  const endsAt = new Date(+world.now() + pack.link_days * DAY);
  const { id: key } = makeLink(world, {
    kind: "pack",
    eventId: pack.eventId,
    subjectId: pack.id,
    person: name,
    endsAt,
  });
  return packLinks(world).create({ ref, key, pack_id: Number(pack.id), send_id: Number(send.id) });
}

/**
 * The spread copies the fields but not the array in recipients, which sendFields goes on holding.
 * Callers therefore set a new list through amend and push nothing into this one.
 */
const startOf = ({ eventId, id }: PackRow) => ({ ...sendFields, eventId, pack_id: Number(id) });

/** A link for one person, to be shared another way. Its address is told this once. */
export function sharePack(world: World, pack: PackRow, person: PackPerson, user: UserRow) {
  // Finished from the start, as nobody is written to and work isn't called.
  const at = { finished_at: toApiTime(world.now()), status: "finished" };
  const send = enter<SendRow>(world, PACK_SEND, packSends, { ...startOf(pack), ...at, kind: "link" }, user);
  const link = newLink(world, pack, send, person);
  const recipients = [{ ...person, status: "sent", reason: null, link_id: Number(link.id) }];
  amend<SendRow>(world, PACK_SEND, send, { recipients }, user);
  return { link: showLink(world, link), path: `/${link.key}` };
}

/** Makes everybody's link at once, and writes to them one after another. */
export function sendPack(world: World, pack: PackRow, people: PackPerson[], message: string | null, user: UserRow) {
  // Entered before there are any recipients, because each link needs the sending's id; the list
  // follows in one amendment once the links are made.
  const send = enter<SendRow>(world, PACK_SEND, packSends, { ...startOf(pack), message }, user);
  const recipients = people.map((person) =>
    person.email
      ? { ...person, status: "waiting", reason: null, link_id: Number(newLink(world, pack, send, person).id) }
      : { ...person, status: "skipped", reason: "no_email", link_id: null },
  );
  amend<SendRow>(world, PACK_SEND, send, { recipients }, user);
  work(world, send);
  return send;
}

/**
 * Tells how it went for one recipient and leaves it to work to store that. The pack and the link
 * are looked up again here, since either may have gone while the recipient waited.
 */
function writeTo(world: World, send: SendRow, { name, email, link_id }: Recipient): Partial<Recipient> {
  const link = packLinks(world).find(link_id ?? 0)!;
  const pack = documentPacks(world).find(send.pack_id);
  // Tested before the stopped link: removing a pack stops its links too, and "pack_removed" is the
  // more exact reason.
  if (!pack) return { status: "skipped", reason: "pack_removed" };
  if (openingOf(world, link).stoppedAt) return { status: "skipped", reason: "stopped" };
  const event = world.events.find(send.eventId)?.displayName;
  // A sending without a message has null here, which the filter below drops, so the email doesn't
  // open with a blank paragraph.
  const text = [send.message, "Everything you need is behind the link below. It is yours alone."];
  sendEventEmail(world, send.eventId, {
    to: email!,
    // An agent gets one for each of their acts.
    subject: `${pack.name} for ${name}: ${event}`,
    text: text.filter(Boolean).join("\n\n"),
    link: { label: "Open your pack", path: `/${link.key}` },
  });
  return email!.endsWith(SILENT_HOST)
    ? { status: "uncertain", reason: "may_not_have_arrived" }
    : { status: "sent", reason: null };
}

/** Goes through the recipients by the clock, four a second. */
export function work(world: World, send: SendRow): void {
  // One timer handles one recipient and then sets the next. Three who wait are written to after
  // 250, 500 and 750 ms, and the sending is finished at 1,000 ms.
  world.clock.after(SECOND / 4, () => {
    // Those who were skipped for want of an address are passed over, and a sending with nobody
    // waiting finishes at the first tick.
    const next = send.recipients.find(({ status }) => status === "waiting");
    if (!next)
      return amend<SendRow>(world, PACK_SEND, send, { status: "finished", finished_at: toApiTime(world.now()) });
    const outcome = { ...next, ...writeTo(world, send, next) };
    // Replaces the list instead of changing the recipient in place. The comparison is by identity,
    // so it has to run on the same list that next was found in.
    amend<SendRow>(world, PACK_SEND, send, {
      recipients: send.recipients.map((each) => (each === next ? outcome : each)),
    });
    return work(world, send);
  });
}

export function stopPackLink(world: World, link: PackLink, reason: string, user?: UserRow): void {
  const opening = openingOf(world, link);
  // A link that is stopped twice keeps its first reason.
  if (opening.stoppedAt) return;
  stopLink(world, opening);
  link.stop_reason = reason;
  const send = packSends(world).find(link.send_id);
  // None of the sending's own fields change, but the state of the link that is shown with its
  // recipient does.
  if (send) amend<SendRow>(world, PACK_SEND, send, {}, user);
}

/**
 * The address a link was emailed to, as it was at the time. A link that was shared another way has
 * none.
 */
const sentTo = (world: World, { id, send_id }: PackLink) => {
  const send = packSends(world).find(send_id);
  return send?.kind === "email" ? send.recipients.find(({ link_id }) => link_id === Number(id))?.email : undefined;
};

/** Packs are for those who are at the event: the links of whoever leaves it stop, and those sent to a wrong address. */
for (const kind of ["talent_booking", "sales_vendor", "organisation", "crew", "volunteer"])
  whenChanged(kind, (world, { before, after }, user) => {
    // A row that is new can't have a link yet.
    if (!before) return;
    const was = formerAddress({ before, after }, user);
    for (const pack of documentPacks(world).all(({ eventId }) => eventId === before.eventId))
      for (const link of workingLinks(world, pack.id)) {
        // An audience may hold an underscore but no hyphen, so "outside_teams-7" gives
        // "outside_teams". It is taken from the ref and not from the pack, whose audience may be
        // another by now.
        const [audience = ""] = link.ref.split("-");
        const person = packPeople(world, pack.eventId, audience).find(({ ref }) => ref === link.ref);
        // Holds when an address was replaced, the person no longer has it, and this link was
        // emailed to it. After a correction, a link sent to the old address stops, while one sent
        // to the new address or shared by hand goes on working.
        const isStrangers = !!was && person?.email !== was && sentTo(world, link) === was;
        if (!person || isStrangers) stopPackLink(world, link, "", user);
      }
  });
