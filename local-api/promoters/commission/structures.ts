/*
 * Lists, creates, edits, archives and restores the commission structures a brand or an event can
 * use. Single structures are looked up in the library of the tenant that tenantFor lets through,
 * so an id outside it answers 404. Edits, archiving and restoring share the version check and
 * version count in change, while creating shares checkStructure with editing.
 */
import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { paged, pageOf, searchIn } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { may, userFor } from "../../rights.ts";
import { mainCurrencyOf } from "../../sales/figures.ts";
import { ticketTypes } from "../../tickets/inventory.ts";
import type { World } from "../../world.ts";
import { ratesOf, settingsOn, toCurrencyAnswer, toStructureAnswer } from "./answers.ts";
import { settleCommission } from "./ledger.ts";
import { madeBy, OF_TENANT, tenantFor } from "./people.ts";
import { brandIdOf, commissionStructures, eventsOf, libraryOf } from "./settings.ts";
import type { StructureRow, Tenant, Terms } from "./settings.ts";

const KINDS = ["none", "percentage", "flat_per_ticket", "flat_per_order", "tiered", "per_ticket_type"];
const CURRENCIES = ["AUD", "CAD", "DKK", "EUR", "GBP", "JPY", "MXN", "NOK", "SEK", "USD"];

type Sent = Terms & { name?: string; expected_version?: number };

/** The currencies in which the tenant's tickets are on sale. */
export function soldCurrenciesOf(world: World, tenant: Tenant): string[] {
  // Each event's main currency comes before those of its ticket types, and the set below keeps the
  // first sighting: EUR, GBP, EUR becomes EUR, GBP. A brand without events gets an empty list.
  const codes = eventsOf(world, tenant).flatMap((event) => [
    mainCurrencyOf(event),
    ...ticketTypes(world)
      .all(({ eventId }) => eventId === event.id)
      .flatMap((type) => type.currencies?.map(({ currency }) => currency) ?? []),
  ]);
  return [...new Set(codes)];
}

/**
 * Collects the problems and throws them together in one 422, so it must run before anything is
 * stored.
 */
function checkStructure(world: World, sent: Sent, home: Pick<StructureRow, "eventId">, others: StructureRow[]): void {
  const { name = "", kind, terms } = sent;
  const problems: { code: string; field: string }[] = [];
  const refuse = (isWrong: unknown, code: string, field: string) => isWrong && problems.push({ code, field });
  refuse(!name.trim(), "name_required", "name");
  // Archived structures don't hold on to their names. Capitals and outer spaces don't count: "
  // street TEAM " clashes with "Street team".
  refuse(
    others.some((one) => !one.archivedAt && one.name.toLowerCase() === name.trim().toLowerCase()),
    "name_taken",
    "name",
  );
  refuse(!KINDS.includes(kind) || !terms, "kind_invalid", "kind");
  refuse(kind === "per_ticket_type" && !home.eventId, "per_ticket_type_needs_event", "kind");
  // The first tier must start at ticket 1 and each later one above the tier before it: 1, 11, 51
  // passes, while 1, 11, 11 is refused at terms.tiers[2].
  for (const [at, { from_ticket: from }] of (terms?.tiers ?? []).entries())
    refuse(
      at ? from <= terms.tiers![at - 1]!.from_ticket : from !== 1,
      "tiers_invalid",
      `terms.tiers[${at}].from_ticket`,
    );
  for (const [at, { ticket_type_id: id }] of (terms?.ticket_types ?? []).entries()) {
    const isForeign = ticketTypes(world).find(id)?.eventId !== home.eventId;
    refuse(isForeign, "ticket_type_invalid", `terms.ticket_types[${at}].ticket_type_id`);
  }
  // Where amounts are given they decide alone, and each must be a whole number above zero.
  // Otherwise the rate must be a percentage up to 100 with at most two decimals: "7.5" passes,
  // "7.555" and "100.5" don't.
  for (const { rate = "", amounts } of kind === "none" || !terms ? [] : ratesOf(sent)) {
    const isPercent = /^\d+(\.\d\d?)?$/.test(rate) && Number(rate) <= 100;
    const areAmounts = amounts?.every(({ amount_minor: minor }) => Number.isInteger(minor) && minor > 0);
    refuse(!(areAmounts ?? isPercent), "invalid", "terms");
  }
  if (problems.length) throw new Refusal(422, "Validation failed", { beside: { problems } });
}

export function addCommissionStructureRoutes({ app, world }: Api): void {
  const path = `${OF_TENANT}/structures`;
  const mayEditBrands = (c: Context, brandId: string) => may(world, userOf(c, world), "brand.manage", brandId);
  const answer = (c: Context, row: StructureRow) => ({
    ...toStructureAnswer(world, row),
    can_edit: !!row.eventId || mayEditBrands(c, row.brandId),
  });

  function structureFor(c: Context): StructureRow {
    const row = libraryOf(world, tenantFor(c)).find(({ id }) => id === c.req.param("structureId"));
    if (!row) throw new Refusal(404, "This commission structure doesn't exist");
    return row;
  }

  // The body is awaited before the row is looked up, so nothing else can run between the version
  // check and the increment: of two edits that expect version 3, the second finds 4 and gets a 409
  // with the current row. If apply throws, the version stays as it was.
  async function change(c: Context, apply: (row: StructureRow, sent: Sent) => void) {
    const sent = await readAttributes<Sent>(c);
    const row = structureFor(c);
    // An event's library also shows the brand's structures, and managing the event isn't enough to
    // change those.
    if (!row.eventId) userFor(c, "brand.manage", row.brandId);
    oncePerRequestKey(c, world, () => {
      if (sent.expected_version !== row.version)
        throw new Refusal(409, "Someone else changed this structure", { data: answer(c, row) });
      apply(row, sent);
      row.version++;
    });
    return c.json({ data: answer(c, row) });
  }

  app.get(path, (c) => {
    const tenant = tenantFor(c);
    const query = c.req.query();
    const all = libraryOf(world, tenant).toSorted((a, b) => a.name.localeCompare(b.name));
    // The counts in the answer come from these lists, so a search doesn't alter them.
    const [active, archived] = [all.filter((row) => !row.archivedAt), all.filter((row) => row.archivedAt)];
    const page = pageOf(
      searchIn(query.status === "archived" ? archived : active, query, ({ name }) => [name]),
      query,
    );
    const sold = soldCurrenciesOf(world, tenant);
    return c.json({
      data: page.rows.map((row) => answer(c, row)),
      meta: {
        ...paged.meta(page).meta,
        counts: { active: active.length, archived: archived.length },
        can_manage: true,
        can_edit_brand_library: mayEditBrands(c, brandIdOf(world, tenant)),
        currency_options: [...new Set([...sold, ...CURRENCIES])].map(toCurrencyAnswer),
        suggested_currencies: sold.map(toCurrencyAnswer),
      },
    });
  });

  app.get(`${path}/:structureId`, (c) => c.json({ data: answer(c, structureFor(c)) }));

  app.post(path, async (c) => {
    const tenant = tenantFor(c);
    const sent = await readAttributes<Sent>(c);
    const home = { brandId: brandIdOf(world, tenant), eventId: tenant.scope === "event" ? tenant.id : undefined };
    // The check stands beside the create in one callback, so neither runs without the other.
    const row = oncePerRequestKey(c, world, () => {
      checkStructure(world, sent, home, libraryOf(world, tenant));
      const versions = [{ kind: sent.kind, terms: sent.terms, ...madeBy(c) }];
      return commissionStructures(world).create({ ...home, name: sent.name!.trim(), version: 1, versions });
    });
    return c.json({ data: answer(c, row) }, 201);
  });

  app.put(`${path}/:structureId`, (c) =>
    change(c, (row, sent) => {
      // Without leaving the row itself out, saving it under its present name would be refused as
      // name_taken.
      const others = libraryOf(world, tenantFor(c)).filter((other) => other !== row);
      checkStructure(world, sent, row, others);
      row.name = sent.name!.trim();
      const print = ({ kind, terms }: Terms) => JSON.stringify([kind, terms]);
      // A mere rename ends here: the history gets no new entry, though change still raises the
      // row's version. The comparison is of JSON text, so the same terms with their keys in
      // another order count as new.
      if (print(sent) === print(row.versions[0]!)) return;
      // Must come before the unshift, while the old terms are still the newest version.
      settleCommission(world, { scope: "brand", id: row.brandId });
      row.versions.unshift({ kind: sent.kind, terms: sent.terms, ...madeBy(c) });
    }),
  );

  app.post(`${path}/:structureId/archive`, (c) =>
    change(c, (row) => {
      // A setting without a customer is a tenant's default. People's own settings don't stop the
      // archiving.
      if (settingsOn(world, row).some(({ customerId }) => !customerId))
        throw new Refusal(422, "A default commission can't be archived", { code: "structure_is_default" });
      row.archivedAt = +world.now();
    }),
  );

  app.post(`${path}/:structureId/restore`, (c) => change(c, (row) => delete row.archivedAt));
}
