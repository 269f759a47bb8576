/*
 * Serves the page that an outside organisation opens by its link, and puts the routes for acting
 * on that page in place. Opening it gathers the data of each section in a fixed order, drops the
 * sections that have nothing to show, and adds what applies to the page as a whole, such as its
 * closing time and chosen language. The sections and their acts come from separate modules, which
 * share ORGANISATION_PAGE as the start of their paths.
 */
import { readAttributes } from "../answers.ts";
import type { Api } from "../api.ts";
import { stillNeededFrom } from "../people/organisations/routes.ts";
import { table } from "../table.ts";
import { toApiTime } from "../times.ts";
import { headerWithPlace, makeDemoLinks } from "./links.ts";
import {
  closingTimeOf,
  isClosed,
  openOrganisation,
  ORGANISATION_PAGE,
  type OrganisationSection,
} from "./organisation/opened.ts";
import { addDeliveryActs, deliveriesSection } from "./organisation/deliveries.ts";
import { addFileActs, filesSection, noteOpened } from "./organisation/files.ts";
import { addKitOrderActs, kitOrdersSection } from "./organisation/kit-orders.ts";
import { addLeadActs, leadsSection, sponsorSection } from "./organisation/leads.ts";
import { addMeetingActs, meetingsSection } from "./organisation/meetings.ts";
import { addPeopleRoutes, peopleSection } from "./organisation/people.ts";
import { addSupplyActs, suppliesSection } from "./organisation/supplies.ts";

/** In the order of the page. */
const SECTIONS: OrganisationSection[] = [
  peopleSection,
  filesSection,
  meetingsSection,
  leadsSection,
  sponsorSection,
  suppliesSection,
  deliveriesSection,
  kitOrdersSection,
];

/** The language that was chosen on a link's page. */
const locales = table<{ id: string; locale: string }>();

/** An outside organisation's own page; its subject is the organisation. */
export function addOrganisationLink(api: Api): void {
  const { app, world } = api;
  const demo = { kind: "organisation", eventId: "101" } as const;
  // Each call adds up to three links, such as organisation/demo, organisation/ended and
  // organisation/stopped. An ending goes on the token, as in organisation/demo-supplier, which
  // keeps the four subjects apart.
  makeDemoLinks(world, { ...demo, subjectId: "1", person: "Laila Prosser" });
  makeDemoLinks(world, { ...demo, subjectId: "4", person: "Joss Talbot" }, "-supplier");
  makeDemoLinks(world, { ...demo, subjectId: "5", person: "Marta Lis" }, "-exhibitor");
  makeDemoLinks(world, { ...demo, subjectId: "6", person: "Hugh Dale" }, "-sponsor");

  app.get(ORGANISATION_PAGE, (c) => {
    const { link, organisation } = openOrganisation(c);
    // Reading the page also writes: it marks the file requests as opened. This comes before the
    // sections are built, so they are read after that change.
    noteOpened(world, organisation, link.person);
    const { name, contact_name } = organisation;
    const closesAt = closingTimeOf(world, organisation);
    // A section answers undefined when it doesn't apply to this organisation, and the filter below
    // then leaves out its key as well.
    const sections = SECTIONS.map(({ key, dataOf }) => ({ key, data: dataOf(world, organisation) }));
    return c.json({
      data: {
        ...headerWithPlace(world, link),
        organisation: {
          name,
          contact_name,
          closed: isClosed(world, organisation),
          portal_closes_at: closesAt && toApiTime(closesAt),
        },
        locale: locales(world).find(link.id)?.locale ?? null,
        still_needed: stillNeededFrom(world, organisation),
        sections: sections.filter(({ data }) => data),
        link: { expires_at: link.endsAt && toApiTime(link.endsAt) },
      },
    });
  });

  app.put(`${ORGANISATION_PAGE}/language`, async (c) => {
    const { link } = openOrganisation(c);
    const { locale = "" } = await readAttributes<{ locale?: string }>(c);
    // The row's id is the link's, so the earlier choice is removed before the new one is added and
    // each link keeps one language. Two links of the same organisation can differ.
    locales(world).remove(link.id);
    locales(world).add({ id: link.id, locale });
    return c.body(null, 204);
  });

  addPeopleRoutes(api);
  addFileActs(api);
  addMeetingActs(api);
  addLeadActs(api);
  addSupplyActs(api);
  addDeliveryActs(api);
  addKitOrderActs(api);
}
