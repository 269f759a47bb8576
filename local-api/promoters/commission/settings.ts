// What decides a promoter's commission: the libraries of structures, the defaults and people's own settings.
import { DAY } from "../../clock.ts";
import { collectivePaidFor } from "../../marketing/collectives/engagements.ts";
import { table } from "../../table.ts";
import { teamOf } from "../../teams.ts";
import type { EventRow, World } from "../../world.ts";

export interface Tenant {
  scope: "brand" | "event";
  id: string;
}

export interface Rate {
  unit?: "percent" | "amount";
  rate?: string;
  amounts?: { currency: string; amount_minor: number }[];
}

/** As on the wire. */
export interface Terms {
  kind: string;
  terms: Rate & {
    tiers?: (Rate & { from_ticket: number })[];
    base?: Rate;
    ticket_types?: (Rate & { ticket_type_id: number })[];
  };
}

/** When a change was made, and the name of who made it. */
export interface Made {
  at: number;
  by: string;
}

export interface StructureRow {
  id: string;
  brandId: string;
  eventId?: string;
  name: string;
  version: number;
  archivedAt?: number;
  /** The newest first. */
  versions: (Terms & Made)[];
}

export interface Choice {
  mode: "default" | "follow_brand" | "none" | "structure";
  structureId?: string;
}

/** A tenant's default or, with a customer, that person's own setting there. */
interface SettingRow {
  id: string;
  tenant: Tenant;
  customerId?: string;
  /** The newest first. Their number is the setting's version. */
  changes: (Choice & Made)[];
}

const seeded = (world: World): Made => ({ at: world.startedAt.getTime() - 500 * DAY, by: "Mara Lindqvist" });

const amounts = (byCurrency: Record<string, number>) =>
  Object.entries(byCurrency).map(([currency, amount_minor]) => ({ currency, amount_minor }));

export const commissionStructures = table<StructureRow>((world) => {
  const structure = (id: string, name: string, kind: string, terms: Terms["terms"], more?: Partial<StructureRow>) => ({
    id,
    brandId: "10",
    name,
    version: 1,
    versions: [{ kind, terms, ...seeded(world) }],
    ...more,
  });
  const tiers = Object.entries({ 1: "5", 11: "7.5", 51: "10" }).map(([from, rate]) => ({ from_ticket: +from, rate }));
  const byType: Terms["terms"] = {
    base: { unit: "percent", rate: "8" },
    ticket_types: [{ ticket_type_id: 202, unit: "amount", amounts: amounts({ GBP: 300 }) }],
  };
  return [
    structure("1", "Street team", "percentage", { rate: "10" }),
    structure("2", "Student ambassadors", "flat_per_ticket", { amounts: amounts({ EUR: 175, GBP: 150 }) }),
    structure("3", "Headline partners", "tiered", { unit: "percent", tiers }),
    structure("4", "Launch season", "percentage", { rate: "20" }, { archivedAt: world.startedAt.getTime() - 90 * DAY }),
    structure("5", "Group organisers", "flat_per_order", { amounts: amounts({ GBP: 400, JPY: 750 }) }),
    structure("6", "By ticket type", "per_ticket_type", byType, { eventId: "101" }),
    structure("7", "Festival reps", "flat_per_ticket", { amounts: amounts({ GBP: 500 }) }, { brandId: "11" }),
  ];
});

export const settingId = ({ scope, id }: Tenant, customerId = "default") => `${scope}/${id}/${customerId}`;

export const commissionSettings = table<SettingRow>((world) => {
  const setting = (scope: Tenant["scope"], id: string, structureId: string, customerId?: string): SettingRow => ({
    id: settingId({ scope, id }, customerId),
    tenant: { scope, id },
    customerId,
    changes: [{ mode: "structure", structureId, ...seeded(world) }],
  });
  return [
    setting("brand", "10", "1"),
    setting("brand", "10", "3", "500001"),
    setting("brand", "10", "2", "500002"),
    setting("brand", "10", "5", "500004"),
    setting("event", "101", "6", "500005"),
    setting("brand", "11", "7"),
  ];
});

export const changesOf = (world: World, tenant: Tenant, customerId?: string) =>
  commissionSettings(world).find(settingId(tenant, customerId))?.changes ?? [];

export function choiceOf(world: World, tenant: Tenant, customerId?: string): Choice {
  const unset = customerId ? "default" : tenant.scope === "event" ? "follow_brand" : "none";
  return changesOf(world, tenant, customerId)[0] ?? { mode: unset };
}

export const brandIdOf = (world: World, { scope, id }: Tenant): string =>
  scope === "brand" ? id : world.events.find(id)!.ownerId;

export const eventsOf = (world: World, { scope, id }: Tenant) =>
  world.events.all((event) => (scope === "brand" ? event.ownerId : event.id) === id);

/** An event's library holds its brand's structures too. */
export const libraryOf = (world: World, tenant: Tenant): StructureRow[] =>
  commissionStructures(world).all(({ brandId, eventId }) =>
    eventId ? tenant.scope === "event" && eventId === tenant.id : brandId === brandIdOf(world, tenant),
  );

/** A brand's team includes those of its single events. */
export function wasOnTeam(world: World, tenant: Tenant, id: string, at: number): boolean {
  const places = [tenant, ...eventsOf(world, tenant).map((event): Tenant => ({ scope: "event", id: event.id }))];
  return places.some((place) =>
    teamOf(world, place.scope, place.id).some(
      ({ userId, enabled, removedAt = 0, absences = [] }) =>
        userId === id && (enabled || at < removedAt) && !absences.some(([from, to]) => from <= at && at < to),
    ),
  );
}

/**
 * The nearest setting counts: the person's at the event, at the brand, the event's default, the brand's. While a
 * collective is paid for what somebody sells, they earn nothing of their own. Nor do those who aren't on the
 * team, though their links still sell.
 */
export function effectiveOf(world: World, tenant: Tenant, customerId?: string, at = +world.now()) {
  const nothing = { mode: "none", structure: undefined };
  if (customerId && collectivePaidFor(world, customerId, tenant, at)) return { source: "collective", ...nothing };
  if (customerId && !wasOnTeam(world, tenant, customerId, at)) return { source: "none", ...nothing };
  const brand: Tenant = { scope: "brand", id: brandIdOf(world, tenant) };
  const tenants = tenant.scope === "event" ? [tenant, brand] : [brand];
  for (const person of customerId ? [customerId, undefined] : [undefined])
    for (const place of tenants) {
      const { mode, structureId } = choiceOf(world, place, person);
      const source = person ? `person_${place.scope}` : place.scope;
      if (mode === "none" || mode === "structure")
        return { source, mode, structure: commissionStructures(world).find(structureId) };
    }
  return { source: "none", ...nothing };
}

/**
 * An event's copy pays its promoters as the event does, by structures of its own. Answers the ids of these by the old
 * ones.
 */
export function copyCommission(world: World, sourceId: string, event: EventRow, typeIds: Map<string, string>) {
  const ids = new Map<string | undefined, string>();
  for (const row of structuredClone(commissionStructures(world).all(({ eventId }) => eventId === sourceId))) {
    for (const { terms } of row.versions)
      terms.ticket_types = terms.ticket_types?.flatMap((rate) => {
        const id = typeIds.get(String(rate.ticket_type_id));
        return id ? { ...rate, ticket_type_id: Number(id) } : [];
      });
    ids.set(row.id, commissionStructures(world).create({ ...row, brandId: event.ownerId, eventId: event.id }).id);
  }
  const tenant: Tenant = { scope: "event", id: event.id };
  const ofSource = ({ tenant: { scope, id } }: SettingRow) => scope === "event" && id === sourceId;
  for (const { customerId, changes } of commissionSettings(world).all(ofSource)) {
    const { structureId, ...change } = changes[0]!;
    const copied = { ...change, structureId: ids.get(structureId) ?? structureId };
    commissionSettings(world).add({ id: settingId(tenant, customerId), tenant, customerId, changes: [copied] });
  }
  return ids;
}
