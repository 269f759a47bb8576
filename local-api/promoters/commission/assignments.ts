// Who gets which commission, and what they have earned by it.
import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { collectivePaidFor } from "../../marketing/collectives/engagements.ts";
import { paged, pageOf, searchIn } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { groupBy, sum } from "../../rows.ts";
import { convert } from "../../sales/figures.ts";
import type { World } from "../../world.ts";
import { coveredBy, toEffectiveAnswer, toHistoryAnswer, toPersonAnswer } from "./answers.ts";
import { toPromoterAnswer, toSettingAnswer } from "./answers.ts";
import { entriesOf, toEntryAnswer } from "./ledger.ts";
import { madeBy, OF_TENANT, promoterOf, setCommission, teamPromotersOf, tenantFor } from "./people.ts";
import { changesOf, choiceOf, effectiveOf, libraryOf, wasOnTeam, type Choice, type Tenant } from "./settings.ts";
import { soldCurrenciesOf } from "./structures.ts";

/**
 * Counted after duplicates are removed, so 101 different people are refused, but 101 ids with one
 * repeated are not.
 */
const CHANGE_LIMIT = 100;

interface SentChoice {
  mode: Choice["mode"];
  structure_id?: number;
}

/** Refuses a structure that isn't an active one of the tenant's library. */
export function readChoice(
  world: World,
  tenant: Tenant,
  { mode, structure_id }: SentChoice,
  unset = "default",
): Choice {
  // The unset mode means "no choice of its own at this level": "default" for a person,
  // "follow_brand" for an event's default. A brand has nothing above it, so its caller passes
  // "none". Neither mode needs a structure.
  if (mode === "none" || mode === unset) return { mode };
  // Any other mode than "structure" finds nothing and is refused with it. The ids are texts in the
  // library and numbers in the request, hence the conversion.
  const structure = libraryOf(world, tenant).find(({ id }) => mode === "structure" && id === String(structure_id));
  if (!structure) throw new Refusal(422, "Choose a commission");
  if (structure.archivedAt) throw new Refusal(422, "This structure is archived", { code: "structure_archived" });
  return { mode, structureId: structure.id };
}

export function addCommissionAssignmentRoutes({ app, world }: Api): void {
  function defaultOf(tenant: Tenant) {
    const terms = effectiveOf(world, tenant).structure?.versions[0];
    // Empty for percentages and where no terms apply; the length check below then keeps currencies
    // from being reported as uncovered. With amounts in GBP alone and sales in GBP and EUR, the
    // answer lists EUR.
    const covered = terms ? coveredBy(terms) : [];
    return {
      scope: tenant.scope,
      ...toSettingAnswer(world, tenant),
      effective: toEffectiveAnswer(world, tenant),
      history: toHistoryAnswer(world, tenant),
      uncovered_currencies: soldCurrenciesOf(world, tenant).filter((code) => covered.length && !covered.includes(code)),
    };
  }

  app.get(`${OF_TENANT}/default`, (c) => c.json({ data: defaultOf(tenantFor(c)) }));

  app.put(`${OF_TENANT}/default`, async (c) => {
    const tenant = tenantFor(c);
    const sent = await readAttributes<SentChoice & { expected_version?: number }>(c);
    // The version check belongs inside with the write. A repeat of the same request would
    // otherwise be compared with the version that its own first run had raised, and be refused.
    oncePerRequestKey(c, world, () => {
      // A setting that was never changed has version 0, which must be sent as well: a missing
      // number is refused.
      if (sent.expected_version !== changesOf(world, tenant).length)
        throw new Refusal(409, "Someone else changed the default", { data: defaultOf(tenant) });
      const choice = readChoice(world, tenant, sent, tenant.scope === "event" ? "follow_brand" : "none");
      setCommission(world, tenant, { ...choice, ...madeBy(c) });
    });
    return c.json({ data: defaultOf(tenant) });
  });

  // Whoever has earned stays on the list after leaving the team.
  app.get(`${OF_TENANT}/promoters`, (c) => {
    const tenant = tenantFor(c);
    const query = c.req.query();
    const team = teamPromotersOf(world, tenant);
    const earned = groupBy(entriesOf(world, tenant), ({ customerId }) => customerId);
    // The team comes first and whoever else has entries is added, each person once. The structure
    // filter goes by what applies to the person in the end, including a default they merely
    // inherit.
    const people = [...new Set([...team, ...earned.keys()])]
      .filter((id) => !query.structure_id || effectiveOf(world, tenant, id).structure?.id === query.structure_id)
      .map((id) => {
        const entries = earned.get(id) ?? [];
        // Converted to one currency just so that people can be sorted. The answer is built from
        // the entries again and keeps its totals by currency.
        const balance = sum(entries, ({ amount, currency }) => convert(amount, currency, "GBP"));
        const tickets = sum(entries, ({ kind, units }) => (kind === "earned" ? units : -units));
        return { ...promoterOf(world, id), entries, balance, tickets };
      });
    // Anything but "tickets" or "name" sorts by balance. Descending is the default for names too,
    // so a list from A to Z has to ask for "asc".
    const figure = query.sort === "tickets" ? "tickets" : "balance";
    const sorted = searchIn(people, query, ({ name, email }) => [name, email]).toSorted(
      (a, b) =>
        (query.direction === "asc" ? 1 : -1) *
        (query.sort === "name" ? a.name.localeCompare(b.name) : a[figure] - b[figure]),
    );
    // The page is cut before the answers are built, as each answer looks up a collective, a team
    // role and several settings.
    const page = pageOf(sorted, query, 25);
    const rows = page.rows.map(({ customer_id: id, entries }) => toPromoterAnswer(world, tenant, id, entries));
    return c.json(paged.meta({ ...page, rows }));
  });

  // Someone who left the team can still be opened if they have entries here. Without either, the
  // answer is the same 404 as for an unknown id.
  function personFor(c: Context): [Tenant, string] {
    const [tenant, id = ""] = [tenantFor(c), c.req.param("customerId")];
    if (!teamPromotersOf(world, tenant).has(id) && !entriesOf(world, tenant, id).length)
      throw new Refusal(404, "This person isn't one of your promoters");
    return [tenant, id];
  }

  app.get(`${OF_TENANT}/promoters/:customerId`, (c) => {
    // The events are taken out of the person and paged on their own, ten at a time, while the
    // totals still cover all entries.
    const { events, ...person } = toPersonAnswer(world, ...personFor(c));
    const { data, meta } = paged.meta(pageOf(events, c.req.query(), 10));
    return c.json({ data: { ...person, events: data }, meta });
  });

  app.get(`${OF_TENANT}/promoters/:customerId/entries`, (c) => {
    // Entries of one order can share their time, so the id decides between them and keeps the
    // pages stable.
    const entries = entriesOf(world, ...personFor(c)).toSorted((a, b) => b.createdAt - a.createdAt || b.id - a.id);
    const page = pageOf(entries, c.req.query(), 25);
    return c.json(paged.meta({ ...page, rows: page.rows.map((entry) => toEntryAnswer(world, entry)) }));
  });

  app.post(`${OF_TENANT}/promoters/change`, async (c) => {
    const tenant = tenantFor(c);
    const sent = await readAttributes<
      SentChoice & { customer_ids?: number[]; expected_versions?: Record<string, number> }
    >(c);
    const ids = [...new Set(sent.customer_ids?.map(String))];
    if (ids.length > CHANGE_LIMIT) throw new Refusal(422, `Change ${CHANGE_LIMIT} people or fewer at a time`);
    const data = oncePerRequestKey(c, world, () => {
      const choice = readChoice(world, tenant, sent);
      const versionOf = (id: string) => changesOf(world, tenant, id).length;
      // The first reason that fits is the one reported. Someone who already has the choice is
      // "already" even if the version sent is stale; a missing or different version gives "moved".
      // A skipped person doesn't stop the change for the others.
      function reasonFor(id: string) {
        const { mode, structureId } = choiceOf(world, tenant, id);
        if (!wasOnTeam(world, tenant, id, +world.now())) return "not_on_team";
        if (collectivePaidFor(world, id, tenant, +world.now())) return "collective_member";
        if (mode === choice.mode && structureId === choice.structureId) return "already";
        return sent.expected_versions?.[id] === versionOf(id) ? undefined : "moved";
      }
      // Both lists must be ready before the commission is set: afterwards the people just changed
      // would come out as "already".
      const skipped = ids.map((id) => ({ customer_id: id, reason: reasonFor(id) })).filter(({ reason }) => reason);
      const due = ids.filter((id) => !reasonFor(id));
      setCommission(world, tenant, { ...choice, ...madeBy(c) }, due);
      const { mode, structure_id } = sent;
      // The versions are read after the write, so someone who went in at 0 comes back with 1,
      // ready for the next change.
      return { changed: due.map((id) => ({ customer_id: id, mode, structure_id, version: versionOf(id) })), skipped };
    });
    return c.json({ data });
  });
}
