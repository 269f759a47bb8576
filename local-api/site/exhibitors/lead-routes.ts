/*
 * Lets an event's team work with what exhibitors gather: their leads, the staff who scan them and
 * the exhibitor's own page. Each route first checks the right to the event, then that the
 * exhibitor belongs to it, and for a single lead or member of staff that it belongs to that
 * exhibitor. Rows leave through showExhibitor and showLead, and the latter hides contact details
 * where contact isn't allowed. The exported functions take an exhibitor that is already found and
 * check no rights themselves.
 */
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { madeFor } from "../../desks/desk-links.ts";
import { deskLinkFields, deskLinks } from "../../desks/desks.ts";
import { csvFile, sendFile } from "../../files.ts";
import { trackingLinkResults } from "../../marketing/tracking-links.ts";
import { organisations } from "../../people/organisations.ts";
import { remember } from "../../people/organisations/history.ts";
import { newLinkTo, workingLinkTo } from "../../people/organisations/page-link.ts";
import { knownTeamOf, teamOfCompany } from "../../people/organisations/same-company.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, userFor } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { toApiTime } from "../../times.ts";
import { amend, enter } from "../../workspace/collection.ts";
import { sendEventEmail } from "../../workspace/email-look.ts";
import type { UserRow, World } from "../../world.ts";
import { exhibitors } from "../exhibitors.ts";
import { boothStaff, leads, removeBoothStaff } from "../leads.ts";

/**
 * Derived from what the table's find gives, so a field added to the table is part of this type at
 * once.
 */
export type Exhibitor = NonNullable<ReturnType<ReturnType<typeof exhibitors>["find"]>>;
type Lead = NonNullable<ReturnType<ReturnType<typeof leads>["find"]>>;

/**
 * Takes the exhibitor first and gives back a test for rows, which serves both as a filter for a
 * whole table and as a check of one row. The exhibitor's id is text and the rows hold it as a
 * number.
 */
export const ofExhibitor = (exhibitor: Exhibitor) => (row: { eventId: string; exhibitor_id: number }) =>
  row.eventId === exhibitor.eventId && row.exhibitor_id === Number(exhibitor.id);

/**
 * The figures are counted anew from the leads at each call. With three leads, one of them
 * withdrawn and the others allowed, leads is 3 and contactable 2. The version goes along because a
 * change can send it back as expected_version.
 */
export function showExhibitor(world: World, exhibitor: Exhibitor) {
  const { id, eventId, company_name, ratings, version } = exhibitor;
  const met = leads(world).all(ofExhibitor(exhibitor));
  const link = trackingLinkResults(world, eventId, exhibitor.tracking_link_id);
  const team = organisations(world).find(exhibitor.organisation_id ?? undefined);
  return {
    id: Number(id),
    company_name,
    ratings,
    version,
    tracking_link: link && link.tracking_link,
    organisation: team ? { id: Number(team.id), name: team.name } : null,
    leads: met.length,
    contactable: met.filter(({ contact }) => contact === "allowed").length,
    emails_sent: sum(met, ({ emails_sent }) => emails_sent),
    registered: met.filter(({ has_registered }) => has_registered).length,
  };
}

/** Nobody sees how to reach a visitor who may not be contacted. */
export function showLead(world: World, { id, eventId: _, exhibitor_id: __, staff_id, ...lead }: Lead) {
  // Spread after the lead below, so the nulls win over its email and phone. The other way round,
  // the contact details would show.
  const reach = lead.contact === "allowed" ? {} : { email: null, phone: null };
  // A lead can outlast whoever scanned it; staff_name is null once they aren't found.
  return { ...lead, ...reach, id: Number(id), staff_name: boothStaff(world).find(String(staff_id))?.name ?? null };
}

/**
 * Built from showLead, so even with withContact the email and phone of a lead that may not be
 * contacted are null.
 */
export function leadsFile(world: World, exhibitor: Exhibitor, withContact: boolean) {
  const rows = leads(world)
    .all(ofExhibitor(exhibitor))
    .map((lead) => showLead(world, lead))
    .map(({ name, company, job_title, rating, notes, staff_name, captured_at, email, phone }) => [
      name,
      company,
      job_title,
      rating,
      notes,
      staff_name,
      captured_at,
      ...(withContact ? [email, phone] : []),
    ]);
  // In the same order as the cells above. Email and phone come last in both, under the same
  // condition, so the columns stay in line when they are left out.
  const headings = ["Name", "Company", "Job title", "Rating", "Notes", "Scanned by", "Scanned at"];
  return csvFile("leads.csv", [[...headings, ...(withContact ? ["Email", "Phone"] : [])], ...rows]);
}

/** Emails somebody a scanner of their own, and answers with its address. */
export function addBoothStaff(
  c: Context,
  { id, eventId, company_name }: Exhibitor,
  { name, email }: { name: string; email: string },
  user?: UserRow,
) {
  const { world } = c.var;
  // Checked before the first row is entered, so that a refusal leaves no desk link without its
  // member of staff.
  refuseFields({ name: !name.trim() && "Required", email: !email.includes("@") && "Must be an email address" });
  const scanner = { ...deskLinkFields, desk_kind: "lead_scanner", name, eventId };
  // The desk link comes first, because the staff row stores its id.
  const desk = enter(world, "desk_link", deskLinks, scanner, user);
  const values = { exhibitor_id: Number(id), desk_link_id: Number(desk.id), name, email, eventId };
  enter(world, "booth_staff", boothStaff, values, user);
  const link = madeFor(c, desk);
  const subject = `Your lead scanner for ${world.events.find(eventId)!.displayName}`;
  const text = `Scan visitors' badges for ${company_name} on your phone.`;
  // The email is given only the path of the address, while the caller gets the whole link.
  const { pathname: path } = new URL(link.url);
  sendEventEmail(world, eventId, { to: email, subject, text, link: { label: "Open the scanner", path } });
  return link;
}

export function addLeadRoutes({ app, world }: Api): void {
  const path = "/api/event/:eventId/exhibitor-leads";
  const one = `${path}/:id`;

  // An exhibitor of another event gets the same 404 as one that doesn't exist, so a right to one
  // event opens nothing of another.
  function opened(c: Context) {
    const { id: eventId } = eventFor(c, "event.edit");
    const exhibitor = exhibitors(world).find(c.req.param("id"));
    if (exhibitor?.eventId !== eventId) throw new Refusal(404, "This exhibitor doesn't exist any more");
    return { exhibitor, user: userFor(c, "signedIn") };
  }
  function leadFor(c: Context) {
    const { exhibitor, user } = opened(c);
    const lead = leads(world).find(c.req.param("leadId"));
    // The lead must be this exhibitor's, at this event; a lead id alone isn't enough.
    if (!lead || !ofExhibitor(exhibitor)(lead)) throw new Refusal(404, "This lead doesn't exist any more");
    return { lead, user };
  }

  app.get(path, (c) => {
    const { id } = eventFor(c, "event.edit");
    const rows = exhibitors(world).all(({ eventId }) => eventId === id);
    return c.json({ data: rows.map((row) => showExhibitor(world, row)) });
  });

  app.get(one, (c) => {
    const { exhibitor } = opened(c);
    const staff = boothStaff(world).all(ofExhibitor(exhibitor));
    return c.json({
      data: {
        exhibitor: showExhibitor(world, exhibitor),
        leads: leads(world)
          .all(ofExhibitor(exhibitor))
          .map((lead) => showLead(world, lead)),
        staff: staff.map(({ id, name, email, desk_link_id }) => ({ id: Number(id), name, email, desk_link_id })),
        link: trackingLinkResults(world, exhibitor.eventId, exhibitor.tracking_link_id),
      },
    });
  });

  app.patch(one, async (c) => {
    const { exhibitor, user } = opened(c);
    const { expected_version, ...changes } = await readAttributes<Partial<Exhibitor> & { expected_version?: number }>(
      c,
    );
    // If the sender last saw version 3 and the row is at 4, nothing is changed, and the 409
    // carries the row as it is now. Without an expected_version nothing is compared.
    if (expected_version !== undefined && expected_version !== exhibitor.version)
      throw new Refusal(409, "Somebody else has changed this", { data: showExhibitor(world, exhibitor) });
    // Only these three are taken from the body; whatever else it holds is ignored here.
    const { ratings = exhibitor.ratings, tracking_link_id, organisation_id } = changes;
    // An empty list passes, since every is true of nothing. A list with a blank word, such as
    // ["Hot", " "], is refused.
    refuseFields({ ratings: !ratings.every((word) => word.trim()) && "Must be words" });
    const { tracking_link_id: link, organisation_id: team } = exhibitor;
    // Left out and null differ: undefined keeps the present link or organisation, and null takes
    // it away. With ?? instead, neither could be cleared.
    const next = {
      ratings,
      tracking_link_id: tracking_link_id === undefined ? link : tracking_link_id,
      organisation_id: organisation_id === undefined ? team : organisation_id,
    };
    amend(world, "exhibitor", exhibitor, next, user);
    return c.json({ data: showExhibitor(world, exhibitor) });
  });

  app.get(`${one}/export`, (c) => {
    const { exhibitor } = opened(c);
    // Contact details need exactly with_contact=1; any other value leaves both columns out.
    return sendFile(c, leadsFile(world, exhibitor, c.req.query("with_contact") === "1"));
  });

  app.post(`${one}/leads/:leadId/withdraw`, (c) => {
    const { lead, user } = leadFor(c);
    // The lead stays in the table and in the counts; only its contact changes, after which
    // showLead gives no email or phone.
    amend(world, "lead", lead, { contact: "withdrawn" }, user);
    return c.json({ data: showLead(world, lead) });
  });
  app.delete(`${one}/leads/:leadId`, (c) => {
    // leadFor throws its 404 before remove is reached.
    leads(world).remove(leadFor(c).lead.id);
    return c.body(null, 204);
  });

  app.post(`${one}/staff`, async (c) => {
    const { exhibitor, user } = opened(c);
    const { name = "", email = "" } = await readAttributes<{ name?: string; email?: string }>(c);
    // Entering the rows and sending the email both happen inside the callback, so a repeat for
    // which oncePerRequestKey doesn't run it makes no second scanner.
    const made = oncePerRequestKey(c, world, () => addBoothStaff(c, exhibitor, { name, email }, user), { name, email });
    return c.json({ data: made }, 201);
  });
  app.delete(`${one}/staff/:staffId`, (c) => {
    const { exhibitor } = opened(c);
    const staff = boothStaff(world).find(c.req.param("staffId"));
    // Staff of another exhibitor are answered as if they were gone.
    if (!staff || !ofExhibitor(exhibitor)(staff)) throw new Refusal(404, "They are no longer on the stand");
    removeBoothStaff(world, staff);
    return c.body(null, 204);
  });

  // The exhibitor's own page is that of its organisation, which is made with it.
  app.post(`${one}/page`, async (c) => {
    const { exhibitor, user } = opened(c);
    // Making the team, tying it to the exhibitor, making the link and noting it in the history
    // belong together, so all of it stands in the one callback.
    const made = oncePerRequestKey(c, world, () => {
      const { eventId, company_name: name, contact_name, contact_email } = exhibitor;
      const known = knownTeamOf(world, exhibitor);
      const team = known ?? teamOfCompany(world, { eventId, name, contact_name, contact_email, kind: "partner" }, user);
      // Stored only where no team was known, so an exhibitor that has one keeps it.
      if (!known) amend(world, "exhibitor", exhibitor, { organisation_id: Number(team.id) }, user);
      // Nobody was asked whether the link that a team has already should stop.
      const link = known ? newLinkTo(world, team) : workingLinkTo(world, team);
      remember(world, team.id, "link_made", user);
      // The url is a path without a host. A link without an end passes its empty endsAt on, and
      // toApiTime isn't called.
      return { url: `/${link.id}`, expires_at: link.endsAt && toApiTime(link.endsAt) };
    });
    return c.json({ data: made }, 201);
  });
}
