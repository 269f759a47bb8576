// An exhibitor's own half of its leads: the organiser reads the same rows.
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { renewed, stateOfDesk, stopDesk } from "../../desks/desk-links.ts";
import { deskLinks } from "../../desks/desks.ts";
import { sendFile } from "../../files.ts";
import { trackingLinkResults } from "../../marketing/tracking-links.ts";
import { paged, pageOf } from "../../paging.ts";
import type { OrganisationRow } from "../../people/organisations.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { exhibitors } from "../../site/exhibitors.ts";
import {
  changeFollowUp,
  draftFollowUps,
  followUpsOf,
  sendFollowUp,
  type FollowUpRow,
} from "../../site/exhibitors/follow-ups.ts";
import {
  addBoothStaff,
  leadsFile,
  ofExhibitor,
  showExhibitor,
  showLead,
  type Exhibitor,
} from "../../site/exhibitors/lead-routes.ts";
import { boothStaff, leads, removeBoothStaff } from "../../site/leads.ts";
import { sponsors } from "../../site/sponsors.ts";
import { amend } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";
import {
  changeOrganisation,
  openOrganisation,
  ORGANISATION_PAGE,
  refuseStale,
  type OrganisationSection,
} from "./opened.ts";

/** The exhibitor that an organisation is. */
export const exhibitorOf = (world: World, { id, eventId }: OrganisationRow): Exhibitor | undefined =>
  exhibitors(world).all((row) => row.eventId === eventId && row.organisation_id === Number(id))[0];

export const leadsSection: OrganisationSection = {
  key: "leads",
  // An organisation that is no exhibitor has no such section.
  dataOf(world, organisation) {
    const exhibitor = exhibitorOf(world, organisation);
    if (!exhibitor) return undefined;
    const { eventId, id, tracking_link_id } = exhibitor;
    // The organisation is taken out of what is shown, since the page already names it.
    const { organisation: _, ...shown } = showExhibitor(world, exhibitor);
    return {
      exhibitor: shown,
      link: trackingLinkResults(world, eventId, tracking_link_id),
      follow_ups: followUpsOf(world, id).map(({ followUp, lead }) => {
        const { subject, body, status, version } = followUp;
        return { id: Number(followUp.id), subject, body, status, version, name: lead.name, email: lead.email };
      }),
      staff: boothStaff(world)
        .all(ofExhibitor(exhibitor))
        .map((staff) => {
          // Somebody whose desk link no longer exists is shown as "stopped", the same as when it
          // was ended on purpose.
          const desk = deskLinks(world).find(staff.desk_link_id);
          const { name, email } = staff;
          return { id: Number(staff.id), name, email, link_state: desk ? stateOfDesk(world, desk) : "stopped" };
        }),
    };
  },
};

/** A sponsor is known by its name. */
export const sponsorSection: OrganisationSection = {
  key: "sponsor",
  dataOf(world, organisation) {
    const { eventId, name } = organisation;
    // The name has to match exactly, within the same event. If several sponsors share it, the
    // first one is used.
    const sponsor = sponsors(world).all((row) => row.eventId === eventId && row.sponsor_name === name)[0];
    if (!sponsor || sponsor.status === "declined") return undefined;
    const { activation_deliverables: all } = sponsor;
    // With five deliverables of which two are fulfilled, the page gets a total of 5 and 2 done.
    const done = all.filter(({ status }) => status === "fulfilled").length;
    // Results of a tracking link hang on the exhibitor, so a sponsor that isn't also an exhibitor
    // passes null.
    const link = exhibitorOf(world, organisation)?.tracking_link_id ?? null;
    return {
      sponsor: { name },
      deliverables: { total: all.length, done },
      link: trackingLinkResults(world, eventId, link),
    };
  },
};

export function addLeadActs({ app, world }: Api): void {
  const path = `${ORGANISATION_PAGE}/leads`;

  // Finds the exhibitor behind the request's link. Routes that change something use the default,
  // while those that only read pass openOrganisation instead.
  function exhibitorFor(c: Context, open = changeOrganisation): Exhibitor {
    const exhibitor = exhibitorOf(world, open(c).organisation);
    if (!exhibitor) throw new Refusal(404, "This organisation is no exhibitor");
    return exhibitor;
  }
  function leadFor(c: Context) {
    const exhibitor = exhibitorFor(c);
    const lead = leads(world).find(c.req.param("id"));
    // A lead of another exhibitor is answered like one that doesn't exist.
    if (!lead || !ofExhibitor(exhibitor)(lead)) throw new Refusal(404, "This lead doesn't exist any more");
    return lead;
  }

  app.get(path, (c) => {
    // Sorted with the latest capture first before it is cut into pages, so the order holds across
    // pages. Only the rows of the wanted page are then prepared for showing.
    const met = leads(world)
      .all(ofExhibitor(exhibitorFor(c, openOrganisation)))
      .toSorted((one, other) => other.captured_at.localeCompare(one.captured_at));
    const page = pageOf(met, c.req.query());
    return c.json(paged.meta({ ...page, rows: page.rows.map((lead) => showLead(world, lead)) }));
  });
  // Contact details are asked for with exactly with_contact=1; any other value counts as not
  // asking.
  app.get(`${path}/export`, (c) =>
    sendFile(c, leadsFile(world, exhibitorFor(c, openOrganisation), c.req.query("with_contact") === "1")),
  );

  // Has to be added before the route with :id. Hono tries routes in the order they were added, so
  // "ratings" would otherwise be looked up as the id of a lead and answer 404.
  app.patch(`${path}/ratings`, async (c) => {
    const exhibitor = exhibitorFor(c);
    const sent = await readAttributes<{ ratings: string[]; expected_version: number }>(c);
    const { ratings, expected_version } = sent;
    // A missing or empty list is refused, and so is one with a blank entry, such as "hot" beside "
    // ". For a good list the expression is false, which stands for no message.
    refuseFields({ ratings: !(ratings?.length && ratings.every((word) => word.trim())) && "Must be words" });
    function save(): void {
      refuseStale(expected_version, exhibitor.version);
      amend(world, "exhibitor", exhibitor, { ratings });
    }
    oncePerRequestKey(c, world, save, sent);
    return c.json({ data: {} });
  });

  app.patch(`${path}/:id`, async (c) => {
    const lead = leadFor(c);
    // The version is split off, so a repeated key is compared by the sent fields alone.
    const { expected_version, ...sent } = await readAttributes<Record<string, unknown>>(c);
    // A field that wasn't sent keeps its value, while null is written as null, since defaults only
    // replace undefined. Nothing but rating and notes is taken from the body.
    const { rating = lead.rating, notes = lead.notes } = sent as Partial<typeof lead>;
    function save(): void {
      refuseStale(expected_version, lead.version);
      amend(world, "lead", lead, { rating, notes });
    }
    oncePerRequestKey(c, world, save, sent);
    return c.json({ data: showLead(world, lead) });
  });
  app.post(`${path}/:id/withdraw`, (c) => {
    const lead = leadFor(c);
    // Only a permission that was given can be withdrawn. A second request changes nothing and
    // answers with the lead as it is, so this route needs no request key.
    if (lead.contact === "allowed") amend(world, "lead", lead, { contact: "withdrawn" });
    return c.json({ data: showLead(world, lead) });
  });
  app.delete(`${path}/:id`, (c) => {
    // leadFor throws before anything is removed if the lead is unknown or another exhibitor's, so
    // deleting twice answers 404 the second time.
    leads(world).remove(leadFor(c).id);
    return c.body(null, 204);
  });

  const staffPath = `${ORGANISATION_PAGE}/booth-staff`;
  // Gives the person together with their desk link. Both must exist and the person must belong to
  // this exhibitor, else the answer is 404.
  function staffFor(c: Context) {
    const exhibitor = exhibitorFor(c);
    const staff = boothStaff(world).find(c.req.param("id"));
    const desk = deskLinks(world).find(staff?.desk_link_id);
    if (!staff || !desk || !ofExhibitor(exhibitor)(staff)) throw new Refusal(404, "They are no longer on the stand");
    return { staff, desk };
  }
  app.post(staffPath, async (c) => {
    const exhibitor = exhibitorFor(c);
    const { name = "", email = "" } = await readAttributes<{ name?: string; email?: string }>(c);
    const add = () => addBoothStaff(c, exhibitor, { name, email });
    // The content compared for a key is the name and email with their defaults, so leaving one out
    // is the same as sending it empty.
    return c.json({ data: oncePerRequestKey(c, world, add, { name, email }) }, 201);
  });
  app.delete(`${staffPath}/:id`, (c) => {
    removeBoothStaff(world, staffFor(c).staff);
    return c.body(null, 204);
  });
  app.post(`${staffPath}/:id/link`, (c) => {
    const { desk } = staffFor(c);
    // A repeat with the same key gets the first answer, so tapping twice doesn't renew the link
    // twice.
    return c.json({ data: oncePerRequestKey(c, world, () => renewed(c, desk)) }, 201);
  });
  app.delete(`${staffPath}/:id/link`, (c) => {
    // Only the desk link is stopped. The person stays on the list of booth staff, unlike with the
    // deletion above.
    stopDesk(world, staffFor(c).desk);
    return c.body(null, 204);
  });

  const followUpPath = `${ORGANISATION_PAGE}/follow-ups`;
  app.post(followUpPath, async (c) => {
    const exhibitor = exhibitorFor(c);
    const sent = await readAttributes<{ rating?: string | null; lead_id?: number | null }>(c);
    const { rating, lead_id } = sent;
    // Starts from the exhibitor's own leads, so a lead_id from elsewhere selects nothing. Rating
    // and lead_id narrow the choice together, and with neither sent all of the leads are chosen.
    // The id 7 is compared as "7".
    const chosen = leads(world)
      .all(ofExhibitor(exhibitor))
      .filter((lead) => (!rating || lead.rating === rating) && (!lead_id || lead.id === String(lead_id)));
    return c.json({ data: { drafted: oncePerRequestKey(c, world, () => draftFollowUps(world, chosen), sent) } }, 201);
  });

  type Act = (row: FollowUpRow, sent: Partial<FollowUpRow>) => void;
  // Shared by editing, sending and discarding: it finds the draft, checks its version and then
  // hands it to the act.
  const followUp = (act: Act) => async (c: Context) => {
    const exhibitor = exhibitorFor(c);
    const { expected_version, ...sent } = await readAttributes<Partial<FollowUpRow> & { expected_version?: number }>(c);
    function carryOut(): void {
      // Looked up inside the keyed function because a draft that was sent is no draft any more. A
      // repeated send with the same key gets its answer and not the 404 below.
      const found = followUpsOf(world, exhibitor.id).find((each) => each.followUp.id === c.req.param("id"));
      // Covers a follow-up that isn't found among this exhibitor's as well as one already sent or
      // discarded.
      if (found?.followUp.status !== "draft") throw new Refusal(404, "This draft is gone");
      refuseStale(expected_version, found.followUp.version);
      act(found.followUp, sent);
    }
    oncePerRequestKey(c, world, carryOut, sent);
    return c.json({ data: {} });
  };
  app.patch(
    `${followUpPath}/:id`,
    followUp((row, { subject = row.subject, body = row.body }) => {
      // A field left out falls back to the draft's own text, so only one that ends up blank is
      // refused.
      refuseFields({ subject: !subject.trim() && "Required", body: !body.trim() && "Required" });
      changeFollowUp(world, row, { subject, body });
    }),
  );
  app.post(
    `${followUpPath}/:id/send`,
    followUp((row) => sendFollowUp(world, row)),
  );
  // Discarding keeps the row and changes its status. As it is then no draft, it can't be edited or
  // sent afterwards.
  app.post(
    `${followUpPath}/:id/discard`,
    followUp((row) => changeFollowUp(world, row, { status: "discarded" })),
  );
}
