import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { addResource } from "../resource.ts";
import { table } from "../table.ts";
import { isCurrent, venueHolds } from "./holds.ts";

export interface SpaceRow {
  id: string;
  brandId: string;
  name: string;
  kind: string | null;
  capacity: number;
  colour: string | null;
  /** Days at the space begin and end by its clocks. */
  timezone: string;
  version: number;
}

const seeded = { brandId: "10", timezone: "Europe/London", version: 1 };

export const venueSpaces = table<SpaceRow>(() => [
  { id: "1", name: "Main Hall", kind: "hall", capacity: 900, colour: "#2f6f5e", ...seeded },
  { id: "2", name: "Lantern Studio", kind: "room", capacity: 180, colour: "#a2560f", ...seeded },
  { id: "3", name: "Terrace", kind: null, capacity: 0, colour: null, ...seeded },
]);

export function addSpaceRoutes(api: Api): void {
  addResource(api, {
    path: "brand/:brandId/venue-ops/spaces",
    table: venueSpaces,
    may: "brand.manage",
    fields: { name: "", kind: null, capacity: 0, colour: null },
    version: "version",
    check: ({ name }) => ({ name: !name.trim() && "Enter a name for the space." }),
    onCreate: (_, { user }) => ({ timezone: user.timeZone || "Europe/London" }),
    arrange: (rows) => rows,
    onRemove({ id, name }, { world }) {
      const held = venueHolds(world).all((hold) => String(hold.space_id) === id && isCurrent(hold));
      if (held.some(({ status }) => status !== "confirmed"))
        throw new Refusal(422, `${name} still has current holds. Release or confirm them first.`);
    },
  });
}
