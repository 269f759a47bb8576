// The one map of an event, put together from the drawings that its ticket types are attached to.
import type { MapObject, SeatGroup, SeatMapData } from "../../../src/tickets/seating/renderer/seat-map-data.ts";
import type { EventRow, World } from "../../world.ts";
import { ticketTypes, type TicketTypeRow } from "../inventory.ts";
import { seatMaps } from "../seat-maps.ts";

export interface SectionPlan {
  name: string;
  rows: number;
  seats: number;
}

/** What the creator keeps. A venue's own plan, whose tiers are ticket types' ids, lies above the drawn sections. */
export interface MapDocument {
  sections?: SectionPlan[];
  venue?: SeatMapData & { capacities?: Record<string, number> };
}

export const PITCH = 34;

export const times = <Value>(count: number, make: (index: number) => Value): Value[] =>
  Array.from({ length: count }, (_, index) => make(index));

/** A to Z, then AA, BB and so on. */
export const rowLabelOf = (index: number): string =>
  String.fromCodePoint(65 + (index % 26)).repeat(1 + Math.floor(index / 26));

export type Part = { object: MapObject; group?: SeatGroup };

/** Rows of seats below the point (x, y), centred on it. */
export function sectionOf(id: string, { name, rows, seats }: SectionPlan, tier: string, x: number, y: number): Part {
  const seatAt = (row: number, at: number) => {
    return { id: `${id}-${row + 1}-${at + 1}`, cx: (at - (seats - 1) / 2) * PITCH, cy: row * PITCH };
  };
  const children = times(rows, (row) => ({ children: times(seats, (at) => seatAt(row, at)) }));
  const badges = [{ text: name, x, y: y - 48, width: 40 + name.length * 13, height: 34 }];
  const groups = times(rows, (row) => ({
    label: rowLabelOf(row),
    units: times(seats, (at) => ({ tier, label: String(at + 1) })),
  }));
  return { object: { id, type: "section", deleted: 0, x, y, children, badges }, group: { id, label: name, groups } };
}

export const mapOf = (parts: Part[]): SeatMapData => ({
  seatmap: parts.map(({ object }) => object),
  seatGroups: parts.flatMap(({ group }) => group ?? []),
});

function documentOf(data: string | null): MapDocument {
  try {
    return JSON.parse(data ?? "{}") ?? {};
  } catch {
    return {};
  }
}

interface Layout {
  seatData: SeatMapData;
  /** The ids of the standing areas' places. */
  standing: string[];
  relations: { tierId: string; type: TicketTypeRow }[];
}

const wordsOf = (name: string) =>
  ` ${name
    .toLowerCase()
    .replaceAll(/[^\p{L}\p{N}]+/gu, " ")
    .trim()} `;
const bears = ({ displayName }: TicketTypeRow, section: string) => wordsOf(displayName).includes(wordsOf(section));

/**
 * All sections of one drawing are one tier, which has the drawing's id. A section "Nave" is sold as "Nave" or "Nave pew",
 * and is shared only by types without a section, such as one at a reduced price. So is an area of a venue's own plan,
 * which bears its ticket type's name.
 */
export function layoutOf(world: World, event: EventRow): Layout | undefined {
  const types = ticketTypes(world).all(({ eventId, seatMapId }) => eventId === event.id && !!seatMapId);
  const maps = seatMaps(world)
    .all(({ id }) => types.some(({ seatMapId }) => seatMapId === id))
    .map(({ id, data }) => ({ id, ...documentOf(data) }));
  const ready = maps.find((map) => map.venue);
  const { capacities = {}, ...venue } = ready?.venue ?? { seatmap: [] };
  const sections = maps.flatMap(({ id, sections: plans = [] }) => {
    const sold = types.filter(({ seatMapId }) => seatMapId === id);
    return plans.map((plan, at) => {
      const type =
        sold.find(({ displayName }) => displayName === plan.name) ?? sold.find((each) => bears(each, plan.name));
      return { ...plan, drawing: id, tier: type?.id ?? id, at };
    });
  });
  const hasVenue = venue.seatmap.length > 0;
  if (!hasVenue && !sections.length) return undefined;

  const stage = { id: "stage", type: "stencil", deleted: 0, x: 0, y: 60, width: 400, height: 90 };
  const parts: Part[] = hasVenue ? [] : [{ object: stage }];
  const names = venue.seatGroups?.map(({ label }) => label) ?? [];
  let bottom = hasVenue ? (venue.options?.range_y ?? 0) / 2 : 110;
  for (const { drawing, tier, at, ...plan } of sections) {
    // A seat is known by its name, so no two sections may share one.
    let { name } = plan;
    for (let count = 2; names.includes(name); count++) name = `${plan.name} (${count})`;
    names.push(name);
    parts.push(sectionOf(`${drawing}s${at + 1}`, { ...plan, name }, tier, 0, bottom + 100));
    bottom += 90 + plan.rows * PITCH;
  }
  const drawn = mapOf(parts);
  const range_x = Math.max(venue.options?.range_x ?? 700, ...sections.map(({ seats }) => (seats + 4) * PITCH));
  const extent = hasVenue ? { range_y: 2 * bottom } : { range_y: Math.max(700, bottom + 40), center_y: bottom / 2 };
  const seatGroups = [...(venue.seatGroups ?? []), ...drawn.seatGroups!];
  const tiers = new Set(
    seatGroups.flatMap(({ tier, groups = [] }) => [tier, ...groups.map(({ units }) => units[0]?.tier)]),
  );
  const allAreas = [...tiers]
    .filter(Boolean)
    .map(String)
    .map((tier) => ({ tier, name: ticketTypes(world).find(tier)?.displayName ?? "" }));
  return {
    seatData: {
      ...venue,
      seatmap: [...venue.seatmap, ...drawn.seatmap],
      seatGroups,
      options: { ...venue.options, range_x, ...extent },
    },
    standing: Object.entries(capacities).flatMap(([id, count]) => times(count, (at) => `${id}-${at + 1}`)),
    relations: types.flatMap((type) => {
      const areas =
        type.seatMapId === ready?.id ? allAreas : sections.filter(({ drawing }) => drawing === type.seatMapId);
      const named = areas.filter(({ name }) => bears(type, name));
      const shared = (named.length ? named : areas).map(({ tier }) => tier);
      return [...new Set(tiers.has(type.id) ? [type.id] : shared)].map((tierId) => ({ tierId, type }));
    }),
  };
}
