/*
 * Lists every brand with a form of its features, and lets a post switch one of them on. A form
 * lists a feature as present once the brand has its flags, and otherwise offers a button that
 * names it. The post looks that name up in the same table, so a new entry there gets both its
 * button and its effect.
 */
import { html } from "hono/html";
import type { Api } from "../api.ts";
import { PROMOTER_FEATURES } from "../promoters/commission/people.ts";
import type { BrandRow } from "../world.ts";
import { addOutsidePage, readForm } from "./frame.ts";

/** What an organiser has to ask the platform for. */
const FEATURES: Record<string, Partial<BrandRow>> = {
  commission: PROMOTER_FEATURES,
  banking: { isBankingEnabled: true },
};

/**
 * Looks only at the names of the flags: a feature with two flags counts as present once both are
 * truthy.
 */
const has = (brand: BrandRow, flags: Partial<BrandRow>) => Object.keys(flags).every((flag) => brand[flag]);

const switchesOf = (brand: BrandRow) =>
  html`<form method="post" aria-label="${brand.displayName}">
    <h2>${brand.displayName}</h2>
    <input type="hidden" name="brandId" value="${brand.id}" />
    <div class="row">
      ${Object.entries(FEATURES).map(([name, flags]) =>
        has(brand, flags)
          ? html`<p>Has ${name}</p>`
          : html`<button class="quiet" name="feature" value="${name}">Switch on ${name}</button>`,
      )}
    </div>
  </form>`;

export function addStaffPage(api: Api): void {
  const { app, world } = api;
  const about = "Switch on promoters' commission or banking for a brand, as the platform's staff would.";
  addOutsidePage(api, { name: "staff", title: "Platform staff", about }, () =>
    world.brands.all().toReversed().map(switchesOf),
  );
  app.post("/_outside/staff", async (c) => {
    const { brandId, feature = "" } = await readForm(c);
    const brand = world.brands.find(brandId);
    // A name that the table lacks spreads to nothing, so no flag changes.
    if (brand) world.brands.change(brand.id, { ...FEATURES[feature] });
    return c.redirect(c.req.path, 303);
  });
}
