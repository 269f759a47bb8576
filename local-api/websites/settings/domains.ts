/*
 * Gives websites their addresses: labels under localhost that the platform hands out, and domains
 * of a brand's own. A custom domain starts without proof; the provider page saves its dns and sets
 * proven_at once the certificate record is right. From then on httpsOf works out the progress from
 * proven_at and the world's clock, and a custom domain can become primary once that progress says
 * secure.
 */
import { html } from "hono/html";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { slugOf } from "../../names.ts";
import { addOutsidePage, readForm } from "../../outside/frame.ts";
import { addResource } from "../../resource.ts";
import { brandFor } from "../../rights.ts";
import { originOf, siteAt } from "../public/addresses.ts";
import { domains, sites, toWire, type DomainRow } from "../records.ts";
import { SITE_PATH } from "../sites.ts";
import { httpsOf, isRight, recordsFor } from "./domain-security.ts";

const PROVIDER = "/_outside/domain-provider";

export function addDomainRoutes(api: Api): void {
  const { app, world } = api;
  const isFree = (label: string) => !siteAt(world, `${slugOf(label)}.localhost`);
  const ofSite = (id: string) => domains(world).all(({ siteId }) => siteId === id);

  // For a custom domain, progress is spread last, so is_verified comes from proven_at and not from
  // the false that is stored at creation.
  function show(row: DomainRow) {
    const { dns: _, proven_at, name, ...domain } = row;
    if (!row.is_custom) return { ...toWire(domain), hostname: new URL(originOf(world, name)).host };
    const progress = { is_verified: !!proven_at, records: recordsFor(row), https: httpsOf(world, row) };
    return { ...toWire(domain), hostname: name, ...progress };
  }

  const resource = addResource(api, {
    path: `${SITE_PATH}/domains`,
    table: domains,
    may: "brand.manage",
    only: ["list", "create", "remove"],
    arrange: (rows) => rows,
    check: (_, { sent: { label } }) => ({ label: !!label && !isFree(String(label)) && "This address is taken" }),
    // A label that is taken has been refused by check, so the id mostly helps names made from the
    // site's own: if hall is taken, row 7 becomes hall-7.
    onCreate({ id, siteId }, { sent: { label } }) {
      const others = ofSite(siteId).filter((domain) => domain.id !== id);
      const wanted = slugOf(String(label || sites(world).find(siteId)!.name)) || "website";
      const name = isFree(wanted) ? wanted : `${wanted}-${id}`;
      return { name, is_custom: false, is_primary: !others.length, is_verified: true };
    },
    // Only a platform address takes over as primary, since a custom domain might not be secure
    // yet.
    onRemove({ id, siteId, is_primary }) {
      const [next] = ofSite(siteId).filter((domain) => domain.id !== id && !domain.is_custom);
      if (is_primary && next) next.is_primary = true;
    },
    show,
  });
  const path = `/api/${SITE_PATH}/domains`;

  app.post(`${path}/custom`, async (c) => {
    const brand = brandFor(c, "brand.manage");
    const { hostname = "" } = await readAttributes<{ hostname?: string }>(c);
    // Trimmed and lowercased before both checks, so that Tickets.YourBrand.com is found in use
    // when tickets.yourbrand.com is there.
    const name = hostname.trim().toLowerCase();
    const isTaken = domains(world).all((domain) => domain.name === name).length > 0;
    const isName = /^([a-z\d]([a-z\d-]*[a-z\d])?\.)+[a-z]{2,}$/.test(name);
    refuseFields({
      hostname: !isName ? "Enter a whole domain, such as tickets.yourbrand.com" : isTaken && "This domain is in use",
    });
    const plain = { brandId: brand.id, siteId: c.req.param("siteId"), is_primary: false, is_verified: false };
    return c.json({ data: show(domains(world).create({ ...plain, name, is_custom: true })) }, 201);
  });

  app.post(`${path}/:id/primary`, async (c) => {
    const chosen = await resource.rowFor(c);
    if (chosen.is_custom && !httpsOf(world, chosen).secure) throw new Refusal(422, "This address isn't secure yet");
    const all = ofSite(chosen.siteId);
    // Compared by identity, so chosen has to be the table's own row: a copy would leave the site
    // without a primary address.
    for (const domain of all) domain.is_primary = domain === chosen;
    return c.json({ data: all.map(show) });
  });

  // Writes nothing, as time alone moves the state on: two minutes after the proof,
  // ownership_verified is true and secure still false.
  app.post(`${path}/:id/verify`, async (c) => {
    const domain = await resource.rowFor(c);
    const { secure } = httpsOf(world, domain);
    return c.json({ data: { domain: show(domain), secure, ownership_verified: !!domain.proven_at } });
  });

  const about = "Add the records of a brand's own domain, rightly or wrongly.";
  addOutsidePage(api, { name: "domain-provider", title: "Domain provider", about }, () => {
    const all = domains(world).all(({ is_custom }) => is_custom);
    if (!all.length) return html`<p class="card">No website is to open at a domain of its own yet.</p>`;
    return all.map(
      ({ id, name, dns }) => html`
        <form method="post" action="${PROVIDER}/${id}" aria-label="${name}">
          <h2>${name}</h2>
          <label>CNAME _secure.${name} <input name="certificate" value="${dns?.certificate ?? ""}" /></label>
          <label>CNAME ${name} <input name="routing" value="${dns?.routing ?? ""}" /></label>
          <button>Save records</button>
        </form>
      `,
    );
  });
  app.post(`${PROVIDER}/:id`, async (c) => {
    const { certificate = "", routing = "" } = await readForm(c);
    const domain = domains(world).find(c.req.param("id"));
    if (!domain) throw new Refusal(404, "There is no such domain");
    domain.dns = { certificate: certificate.trim(), routing: routing.trim() };
    // isRight reads domain.dns, so the records are saved first. Saving a right certificate record
    // again keeps the first proven_at, so a change of the routing doesn't start the three minutes
    // anew; a wrong one clears it.
    domain.proven_at = isRight(domain, "certificate") ? (domain.proven_at ?? world.now().toISOString()) : undefined;
    return c.redirect(PROVIDER, 303);
  });
}
