import { DAY } from "../clock.ts";
import { table } from "../table.ts";
import { toApiDay, toIso } from "../times.ts";
import type { World } from "../world.ts";

export type HoldStatus = "hold" | "challenged" | "confirmed" | "released" | "expired";

export interface HoldEntry {
  id: number;
  /** A status that it came to, "placed", "moved", or "note" for a challenge that it sent. */
  kind: HoldStatus | "placed" | "moved" | "note";
  /** The place in the queue, where it was placed or moved. */
  rank: number | null;
  at: string;
  /** "person", "orin" or "system". */
  actor_kind: string;
  actor_name: string | null;
}

export interface HoldRow {
  id: string;
  brandId: string;
  space_id: number;
  /** Its turn among all holds of the space; the rank on its dates follows from it. */
  turn: number;
  rank: number;
  status: HoldStatus;
  hold_for: string;
  starts_on: string;
  ends_on: string;
  start_time: string | null;
  end_time: string | null;
  contact_name: string | null;
  contact_email: string | null;
  expires_on: string | null;
  event_id: number | null;
  /** Who has challenged it, and until when it must have answered. */
  challenger_id: number | null;
  respond_by: string | null;
  history: HoldEntry[];
  version: number;
}

/** It still stands in the queue. */
export const isCurrent = ({ status }: Pick<HoldRow, "status">): boolean =>
  status === "hold" || status === "challenged" || status === "confirmed";

type Sketch = Pick<HoldRow, "space_id" | "hold_for"> &
  Partial<Omit<HoldRow, "starts_on" | "ends_on" | "expires_on" | "rank">> & {
    /** Days from today. */
    from: number;
    to?: number;
    expires?: number;
    rank?: number;
  };

const sketches: Sketch[] = [
  { space_id: 1, from: 16, hold_for: "Marlow & the Tides", expires: 1, contact_name: "Nadia Brandt" },
  { space_id: 1, from: 16, hold_for: "Harbour Choir", rank: 2 },
  { space_id: 1, from: 16, hold_for: "Quay Street Dental", rank: 3, contact_email: "events@quaydental.example" },
  { space_id: 1, from: 23, hold_for: "The Velvet Foxes", status: "confirmed", event_id: 102, start_time: "20:00" },
  { space_id: 1, from: 23, hold_for: "Bristol Brass", rank: 2 },
  { space_id: 2, from: 12, to: 14, hold_for: "Low Winter Film Club", expires: 9 },
  { space_id: 2, from: 13, hold_for: "Ada Quill", rank: 2 },
  { space_id: 3, from: 18, hold_for: "Okafor wedding", contact_name: "Tobias Okafor", expires: 30 },
  { space_id: 2, from: 5, hold_for: "Night Swim", status: "released" },
  { space_id: 1, from: -68, hold_for: "Harvest Supper", status: "confirmed", event_id: 107 },
  { space_id: 2, from: -3, hold_for: "Cellar Quiz", status: "confirmed", start_time: "19:30" },
  { space_id: 3, from: 2, to: 3, hold_for: "Brightmast party", start_time: "18:00", end_time: "23:00" },
];

function holdsFrom(all: Sketch[], world: World): HoldRow[] {
  const today = +world.startedAt;
  const day = (days: number) => toApiDay(today + days * DAY);
  return all.map(({ from, to = from, expires, ...sketch }, place) => {
    const { rank = 1, status = "hold" } = sketch;
    const entry = {
      rank: null,
      at: toIso(today - 6 * DAY + place),
      actor_kind: "person",
      actor_name: "Mara Lindqvist",
    };
    return {
      id: String(place + 1),
      brandId: "10",
      turn: place + 1,
      start_time: null,
      end_time: null,
      contact_name: null,
      contact_email: null,
      event_id: null,
      challenger_id: null,
      respond_by: null,
      version: 1,
      ...sketch,
      rank,
      status,
      starts_on: day(from),
      ends_on: day(to),
      expires_on: expires === undefined ? null : day(expires),
      history: [
        { ...entry, id: 1, kind: "placed", rank },
        ...(status === "hold" ? [] : [{ ...entry, id: 2, kind: status, at: toIso(today - 3 * DAY) }]),
      ],
    };
  });
}

export const venueHolds = table<HoldRow>((world) => holdsFrom(sketches, world));

/** For benchmarks: a queue on each day of this month, with as many holds in all as asked for. */
export function addManyHolds(world: World, count: number): void {
  const firstDay = 1 - world.startedAt.getUTCDate();
  const many = Array.from({ length: count }, (_, place) => ({
    space_id: 1 + (place % 3),
    from: firstDay + (place % 28),
    hold_for: `Party ${place + 1}`,
    rank: 1 + Math.floor(place / 84),
  }));
  for (const hold of holdsFrom(many, world)) venueHolds(world).create(hold);
}
