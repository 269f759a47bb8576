/*
 * Lets a brand's managers list, add and change the spaces of a venue. Removal sets a flag on the
 * row, and the list then leaves that space out.
 */
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { addResource } from "../resource.ts";
import { isPast } from "./hold-queue.ts";
import { venueHolds, type HoldRow } from "./holds.ts";
import { venueSpaces } from "./spaces.ts";

export function addSpaceRoutes(api: Api): void {
  const path = "brand/:brandId/venue-ops/spaces";
  const { rowFor } = addResource(api, {
    path,
    table: venueSpaces,
    may: "brand.manage",
    only: ["list", "create", "change"],
    fields: { name: "", kind: null, capacity: 0, colour: null },
    version: "version",
    check: ({ name }) => ({ name: !name.trim() && "Enter a name for the space." }),
    onCreate: (_, { user }) => ({ timezone: user.timeZone || "Europe/London" }),
    arrange: (rows) => rows.filter(({ isRemoved }) => !isRemoved),
  });

  api.app.delete(`/api/${path}/:id`, async (c) => {
    const space = await rowFor(c, "brand.manage");
    // A confirmed hold, or one that is past, doesn't keep a space from being removed. The hold's
    // space_id is turned into a string because a space's id is one.
    const isHeld = (hold: HoldRow) =>
      String(hold.space_id) === space.id && /^(hold|challenged)$/.test(hold.status) && !isPast(api.world, hold);
    if (venueHolds(api.world).all(isHeld).length)
      throw new Refusal(422, `${space.name} still has current holds. Release or confirm them first.`);
    space.isRemoved = true;
    return c.body(null, 204);
  });
}
