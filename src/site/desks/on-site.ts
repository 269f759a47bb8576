import { id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { pagedQuery, recordQuery } from "@/kernel/cache/queries";
import { compareNames } from "@/kit/values/compare-names";

/** The site's entrance, or the site as a whole. */
export const SITE = "0";

const GateZone = record({ id, name: optional(text), inside: number });
export type GateZone = Infer<typeof GateZone>;

const OnSiteCounts = record({
  groups: list(record({ key: text, name: text })),
  /** How many of a group are inside a zone now. */
  counts: list(record({ group: text, zoneId: id, inside: number })),
  zones: list(GateZone),
});
type OnSiteCounts = Infer<typeof OnSiteCounts>;

const OnSitePerson = record({
  passId: id,
  personName: text,
  role: optional(text),
  organisation: optional(text),
  since: text,
});
export type OnSitePerson = Infer<typeof OnSitePerson>;

const GateMovement = record({
  id,
  zoneId: id,
  zoneName: optional(text),
  /** "allowed", "refused" or "overridden". */
  result: text,
  direction: text,
  refusalCode: optional(text),
  at: text,
  byName: optional(text),
  /** "desk_link" where somebody scanned with a link, "orin" or a user. */
  actorKind: text,
  overrideReason: optional(text),
});
export type GateMovement = Infer<typeof GateMovement>;

const pathOf = (eventId: string) => `event/${eventId}/on-site`;

export const gateZonesQuery = (eventId: string) => ({
  ...recordQuery({ path: `${pathOf(eventId)}/zones`, of: record({ zones: list(GateZone) }) }),
  meta: { follows: ["zone"] },
});

/** People come and go while it is looked at. */
export const onSiteQuery = (eventId: string) => ({
  ...recordQuery({ path: pathOf(eventId), of: OnSiteCounts }),
  staleTime: 0,
  refetchInterval: 15_000,
});

export const insideQuery = (eventId: string, zoneId: string, group?: string) =>
  pagedQuery({ path: `${pathOf(eventId)}/people`, of: OnSitePerson, params: { zone_id: zoneId, group } });

export const movementsQuery = (eventId: string, passId: string) =>
  pagedQuery({ path: `${pathOf(eventId)}/passes/${passId}/movements`, of: GateMovement });

export interface OnSiteRow {
  key: string;
  /** Null for people without a group that has a name. */
  name: string | null;
  byZone: Record<string, number>;
  /** In the zone where most of the group are. */
  most: number;
}

/** The people inside by group and zone, the largest groups first. The site always has a column. */
export function onSiteTable({ groups, counts, zones }: OnSiteCounts): { rows: OnSiteRow[]; zoneIds: string[] } {
  const names = new Map(groups.map(({ key, name }) => [key, name]));
  const rows = new Map<string, OnSiteRow>();
  for (const { group, zoneId, inside } of counts) {
    const row = rows.get(group) ?? { key: group, name: names.get(group) ?? null, byZone: {}, most: 0 };
    const total = (row.byZone[zoneId] ?? 0) + inside;
    rows.set(group, { ...row, byZone: { ...row.byZone, [zoneId]: total }, most: Math.max(row.most, total) });
  }
  return {
    rows: [...rows.values()].toSorted(
      (one, other) => other.most - one.most || compareNames(one.name ?? "", other.name ?? ""),
    ),
    zoneIds: zones.filter((zone) => zone.id === SITE || zone.inside > 0).map((zone) => zone.id),
  };
}
