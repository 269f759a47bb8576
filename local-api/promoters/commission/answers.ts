/*
 * Turns commission records into the answers that the commission routes send. Small converters for
 * terms, structures and settings are nested into larger ones, up to a person's page, which
 * combines settings, totals, history and events. Versions and changes are both read newest first,
 * so the element at index 0 is the current one. Nothing here changes a setting, but asking the
 * ledger for entries brings its books up to date.
 */
import { collectivePaidFor } from "../../marketing/collectives/engagements.ts";
import { groupBy } from "../../rows.ts";
import { roleOn } from "../../teams.ts";
import { ticketTypes } from "../../tickets/inventory.ts";
import { toIsoOrNull } from "../../times.ts";
import type { World } from "../../world.ts";
import { entriesOf, exponentOf, notEarnedOf, toTotalsAnswer, type Entry } from "./ledger.ts";
import { promoterOf } from "./people.ts";
import { brandIdOf, changesOf, choiceOf, commissionSettings, commissionStructures, effectiveOf } from "./settings.ts";
import { wasOnTeam, type Made, type Rate, type StructureRow, type Tenant, type Terms } from "./settings.ts";

export const toCurrencyAnswer = (code: string) => ({ code, exponent: exponentOf(code) });

/**
 * Terms come in three shapes: tiers, a base rate with exceptions by ticket type, or one rate
 * written straight into the terms. Tiers come first here, as they do when the ledger picks a rate.
 */
export const ratesOf = ({ terms }: Terms): Rate[] =>
  terms.tiers ?? (terms.base ? [terms.base, ...(terms.ticket_types ?? [])] : [terms]);

/**
 * Percentages have no amounts and give an empty list, which callers must read as "no limit on
 * currency", not as "covers nothing". A currency is listed once if at least one rate has it: GBP
 * in one tier and GBP with EUR in the next give GBP, EUR.
 */
export const coveredBy = (terms: Terms): string[] => [
  ...new Set(ratesOf(terms).flatMap(({ amounts = [] }) => amounts.map(({ currency }) => currency))),
];

const toMadeAnswer = ({ at, by }: Made) => ({ effective_from: toIsoOrNull(at), created_by: { name: by } });

function toTermsAnswer(world: World, { kind, terms }: Terms) {
  // Terms without ticket types stay undefined here, so the field drops out of the JSON. A type
  // that can't be found keeps its row, with null as its name.
  const named = terms.ticket_types?.map((row) => ({
    ...row,
    ticket_type_name: ticketTypes(world).find(row.ticket_type_id)?.displayName ?? null,
  }));
  return { kind, terms: { ...terms, ticket_types: named } };
}

/** A structure where another record names it. */
function toStructureSummary(world: World, row: StructureRow | undefined) {
  if (!row) return null;
  return {
    id: Number(row.id),
    scope: row.eventId ? "event" : "brand",
    name: row.name,
    status: row.archivedAt ? "archived" : "active",
    currencies: coveredBy(row.versions[0]!).map(toCurrencyAnswer),
    ...toTermsAnswer(world, row.versions[0]!),
  };
}

/**
 * Goes by the first change of each setting, so one that used this structure before and has moved
 * on doesn't count. It relies on a setting having at least one change.
 */
export const settingsOn = (world: World, { id }: StructureRow) =>
  commissionSettings(world).all(({ changes }) => changes[0]!.structureId === id);

export function toStructureAnswer(world: World, row: StructureRow) {
  const settings = settingsOn(world, row);
  // A setting without a customer is the default of its brand or event; the others are people's
  // own. Someone with this structure at both the brand and an event counts once in people_count.
  const defaults = settings.filter(({ customerId }) => !customerId).map(({ tenant }) => tenant);
  const nameOf = (eventId?: string) => world.events.find(eventId)?.displayName;
  // The row's version and terms_version are separate counters: the latter is the number of term
  // versions. As the newest comes first, three versions are numbered 3, 2, 1 in the list.
  return {
    ...toStructureSummary(world, row),
    brand_id: row.brandId,
    event_id: row.eventId,
    event_name: nameOf(row.eventId),
    version: row.version,
    terms_version: row.versions.length,
    is_default_for: {
      brand: defaults.some(({ scope }) => scope === "brand"),
      events: defaults.flatMap(({ scope, id }) => (scope === "event" ? { event_id: id, event_name: nameOf(id) } : [])),
    },
    people_count: new Set(settings.flatMap(({ customerId }) => customerId ?? [])).size,
    archived_at: toIsoOrNull(row.archivedAt),
    versions: row.versions.map((one, place) => ({
      terms_version: row.versions.length - place,
      ...toTermsAnswer(world, one),
      ...toMadeAnswer(one),
    })),
  };
}

/**
 * What really applies, after the lookup through the levels. toSettingAnswer gives only what was
 * chosen at this one level.
 */
export function toEffectiveAnswer(world: World, tenant: Tenant, customerId?: string) {
  const { structure, ...effective } = effectiveOf(world, tenant, customerId);
  return { ...effective, structure: toStructureSummary(world, structure) };
}

/**
 * The version is the number of changes so far, 0 if there were none. Clients send it back as the
 * expected version when they change the setting.
 */
export function toSettingAnswer(world: World, tenant: Tenant, customerId?: string) {
  const { mode, structureId } = choiceOf(world, tenant, customerId);
  const structure = toStructureSummary(world, commissionStructures(world).find(structureId));
  return { mode, structure, version: changesOf(world, tenant, customerId).length };
}

export const toHistoryAnswer = (world: World, tenant: Tenant, customerId?: string) =>
  changesOf(world, tenant, customerId).map((change) => ({
    scope: tenant.scope,
    mode: change.mode,
    structure_name: commissionStructures(world).find(change.structureId)?.name,
    ...toMadeAnswer(change),
  }));

/** One person's entries by event, the latest event first. */
export const toEventAnswers = (world: World, entries: Entry[]) =>
  [...groupBy(entries, ({ eventId }) => eventId)]
    .map(([id, rows]) => {
      const event = world.events.find(id)!;
      // The person is read from the first row, so the entries passed in must all be one person's.
      // A group has at least one row, which makes that read possible.
      return {
        event_id: id,
        event_name: event.displayName,
        event_start: event.startDate,
        brand_name: world.brands.find(event.ownerId)?.displayName,
        totals: toTotalsAnswer(rows),
        own_event: toSettingAnswer(world, { scope: "event", id }, rows[0]!.customerId),
        last_entry_at: toIsoOrNull(rows.reduce((last, { createdAt }) => Math.max(last, createdAt), 0)),
      };
    })
    .toSorted((a, b) => String(b.event_start).localeCompare(String(a.event_start)));

/**
 * The entries come from the caller, because the list of promoters has already grouped them by
 * person. For a brand, the computed key under own is "brand" again and replaces an equal value;
 * for an event, the answer holds both levels.
 */
export function toPromoterAnswer(world: World, tenant: Tenant, id: string, entries: Entry[]) {
  const collective = collectivePaidFor(world, id, tenant, +world.now());
  return {
    person: {
      ...promoterOf(world, id),
      team_role: roleOn(world, id, tenant.scope, tenant.id),
      on_team: wasOnTeam(world, tenant, id, +world.now()),
      collective: collective && { id: collective.id, name: collective.name },
    },
    commission: toEffectiveAnswer(world, tenant, id),
    own: {
      brand: toSettingAnswer(world, { scope: "brand", id: brandIdOf(world, tenant) }, id),
      [tenant.scope]: toSettingAnswer(world, tenant, id),
    },
    totals: toTotalsAnswer(entries),
  };
}

export function toPersonAnswer(world: World, tenant: Tenant, id: string) {
  const entries = entriesOf(world, tenant, id);
  // An event's page also shows the changes made at its brand, since those can decide what the
  // person earns here. Both histories are then merged, latest first.
  const tenants: Tenant[] = [tenant];
  if (tenant.scope === "event") tenants.push({ scope: "brand", id: brandIdOf(world, tenant) });
  return {
    ...toPromoterAnswer(world, tenant, id, entries),
    not_earned: notEarnedOf(world, tenant, id),
    history: tenants
      .flatMap((at) => toHistoryAnswer(world, at, id))
      .toSorted((a, b) => b.effective_from!.localeCompare(a.effective_from!)),
    events: toEventAnswers(world, entries),
  };
}
