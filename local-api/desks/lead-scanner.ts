// An exhibitor's booth staff scan visitors' badges, which becomes the exhibitor's leads.
import type { Context } from "hono";
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { nameOf } from "../names.ts";
import { onceFor } from "../request-keys.ts";
import { exhibitors } from "../site/exhibitors.ts";
import { showLead } from "../site/exhibitors/lead-routes.ts";
import { boothStaff, leadFields, leads, leadsOfVisitor } from "../site/leads.ts";
import { toIso } from "../times.ts";
import { amend, enter } from "../workspace/collection.ts";
import { addDeskRoute, type Desk } from "./desks.ts";
import { ticketFor } from "./registration.ts";

const KINDS = ["lead_scanner"];

interface Details {
  contact?: string;
  rating?: string | null;
  notes?: string | null;
}
interface Capture extends Details {
  request_key: string;
  code: string;
  /**
   * When the badge was scanned, which may be well before it is sent; now if left out.
   */
  at?: string;
}

export function addLeadScanner(api: Api): void {
  const { world } = api;

  function staffAt(c: Context) {
    // The link's subject is the desk's id as text, while staff hold it as a number, hence the
    // String. Without a link nothing matches, and the request ends in the 403 below.
    const staff = boothStaff(world).all(({ desk_link_id }) => String(desk_link_id) === c.var.link?.subjectId)[0];
    const exhibitor = exhibitors(world).find(staff?.exhibitor_id ?? 0);
    if (!staff || !exhibitor) throw new Refusal(403, "This scanner was stopped", { code: "staff_stopped" });
    return { staff, exhibitor };
  }
  const leadsAt = (c: Context) => {
    const { staff } = staffAt(c);
    return leads(world).all(({ eventId, staff_id }) => eventId === staff.eventId && staff_id === Number(staff.id));
  };

  /** The same visitor stays one lead, to which is added what is new. */
  function capture({ event }: Desk, c: Context, sent: Capture): { id: string } {
    const { staff, exhibitor } = staffAt(c);
    let holder;
    // Whatever ticketFor throws becomes one answer, so the scanner has a single code to handle for
    // a badge that can't be used.
    try {
      ({ holder } = ticketFor(world, event, sent.code));
    } catch {
      throw new Refusal(404, "No visitor has this badge", { code: "unknown_badge" });
    }
    const name = nameOf(holder).trim();
    const { contact, rating, notes } = sent;
    // Empty values are left out, so scanning a visitor again without a rating keeps the one they
    // had.
    const given = { ...(contact && { contact }), ...(rating && { rating }) };
    // Both must match, since one address can hold tickets in several names. The search covers this
    // staff member's leads, so a colleague's scan of the same visitor makes a lead of its own.
    const known = leadsAt(c).find((lead) => lead.email === holder.email && lead.name === name);
    if (known) {
      const all = [known.notes, notes].filter(Boolean).join("\n") || null;
      amend(world, "lead", known, { ...given, notes: all });
      return known;
    }
    // A missing or unreadable time becomes Infinity, and the minimum then gives now. A scan from
    // 10:00 sent at 12:00 keeps 10:00, while one that claims 13:00 is cut to 12:00.
    const scannedAt = Math.min(Date.parse(sent.at ?? "") || Infinity, +world.now());
    const visitor = { exhibitor_id: Number(exhibitor.id), name, email: holder.email };
    // If an earlier lead of this visitor has a contact other than "allowed", the new lead starts
    // with it. A contact sent with this scan still wins, as it is spread in later.
    const refusal = leadsOfVisitor(world, visitor).find((lead) => lead.contact !== "allowed");
    return enter(world, "lead", leads, {
      ...leadFields,
      ...visitor,
      eventId: event.id,
      staff_id: Number(staff.id),
      contact: refusal?.contact ?? leadFields.contact,
      ...given,
      notes: notes ?? null,
      captured_at: toIso(new Date(scannedAt)),
    });
  }
  // What is remembered for the key is the lead's id, not the lead. A repeat therefore gets the
  // lead as it is now, or undefined once it was removed.
  const captureOnce = (desk: Desk, c: Context, sent: Capture) =>
    leads(world).find(onceFor(world, `${desk.who.id} lead ${sent.request_key}`, () => capture(desk, c, sent).id, sent));

  addDeskRoute(api, ["GET", "lead-scanner"], KINDS, (_, c) => {
    const { company_name: name, ratings } = staffAt(c).exhibitor;
    const own = leadsAt(c).toSorted((one, other) => other.captured_at.localeCompare(one.captured_at));
    return { exhibitor: { name, ratings }, question_version: 1, leads: own.map((lead) => showLead(world, lead)) };
  });

  addDeskRoute(api, ["POST", "lead-scanner/captures"], KINDS, async (desk, c) => {
    const lead = captureOnce(desk, c, await readAttributes<Capture>(c));
    if (!lead) throw new Refusal(404, "This lead was removed", { code: "lead_gone" });
    return showLead(world, lead);
  });

  addDeskRoute(api, ["POST", "lead-scanner/sync"], KINDS, async (desk, c) => {
    // Outside the try below, so a stopped scanner gets one 403 for the whole batch, even an empty
    // one.
    staffAt(c);
    const { captures = [] } = await readAttributes<{ captures?: Capture[] }>(c);
    const results = captures.map((sent) => {
      const { request_key } = sent;
      try {
        const lead = captureOnce(desk, c, sent);
        return { request_key, status: "done", lead_id: lead ? Number(lead.id) : null };
      } catch (refusal) {
        // A refusal spoils its own capture and the rest go on. Another error ends the request, and
        // the captures already done keep their keys, so the batch can be sent again.
        if (!(refusal instanceof Refusal)) throw refusal;
        return { request_key, status: "refused", code: refusal.more.code };
      }
    });
    return { results };
  });

  addDeskRoute(api, ["POST", "lead-scanner/leads/:id"], KINDS, async (_, c) => {
    const lead = leadsAt(c).find(({ id }) => id === c.req.param("id"));
    if (!lead) throw new Refusal(404, "This lead was removed", { code: "lead_gone" });
    // The defaults stand in for fields that were left out. A null is kept, which is how a rating
    // or the notes are cleared.
    const { rating = lead.rating, notes = lead.notes, contact = lead.contact } = await readAttributes<Details>(c);
    amend(world, "lead", lead, { rating, notes, contact });
    return showLead(world, lead);
  });
}
