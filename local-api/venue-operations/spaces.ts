import { table } from "../table.ts";

interface SpaceRow {
  id: string;
  brandId: string;
  name: string;
  kind: string | null;
  capacity: number;
  colour: string | null;
  /** Days at the space begin and end by its clocks. */
  timezone: string;
  /** Past holds and offers still name it. */
  isRemoved?: true;
  version: number;
}

const seeded = { brandId: "10", timezone: "Europe/London", version: 1 };

export const venueSpaces = table<SpaceRow>(() => [
  { id: "1", name: "Main Hall", kind: "hall", capacity: 900, colour: "#2f6f5e", ...seeded },
  { id: "2", name: "Lantern Studio", kind: "room", capacity: 180, colour: "#a2560f", ...seeded },
  { id: "3", name: "Terrace", kind: null, capacity: 0, colour: null, ...seeded },
]);
