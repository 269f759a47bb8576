// An event's wristbands and badges, each for the holders of some tickets and add-ons or of a pass type.
import { readAttributes, Refusal, toResource } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { addResource } from "../../resource.ts";
import { userFor } from "../../rights.ts";
import { table } from "../../table.ts";
import type { World } from "../../world.ts";

/**
 * Besides being the defaults of a new credential, these keys are the names that a PUT may change.
 */
const fields = {
  code: "",
  /** "wristband" or "badge". */
  type: "badge",
  ticketTypes: [] as string[],
  addons: [] as string[],
  imageURL: "",
  active: true,
};
type Credential = typeof fields & { id: string; eventId: string };

const CODES = ["CREW", "ARTIST", "VOLUNTEER", "PRESS"];

/**
 * An id is the event's id followed by the place in CODES, counted from 1: PRESS of event 101 is
 * "1014". The defaults are cloned so that rows don't share their arrays.
 */
const credentials = table<Credential>(() =>
  ["101", "108"].flatMap((eventId) =>
    CODES.map((code, place) => {
      const type = code === "VOLUNTEER" ? "wristband" : "badge";
      return { ...structuredClone(fields), id: `${eventId}${place + 1}`, eventId, code, type };
    }),
  ),
);

/** `typeIds` and `addOnIds` lead from what the source sells to its copies. */
export function copyCredentials(
  world: World,
  sourceId: string,
  eventId: string,
  { typeIds, addOnIds }: Record<"typeIds" | "addOnIds", Map<string, string>>,
): void {
  for (const row of credentials(world).all((one) => one.eventId === sourceId)) {
    // An id that has no copy in the new event is dropped, so the copied credential never points at
    // a ticket type of the source.
    const ticketTypes = row.ticketTypes.flatMap((id) => typeIds.get(id) ?? []);
    const addons = row.addons.flatMap((id) => addOnIds.get(id) ?? []);
    credentials(world).create({ ...row, eventId, ticketTypes, addons });
  }
}

/** An event's own one like that of an earlier event, made where there is none. */
export function sameCredential(world: World, id: number | null, eventId: string): number | null {
  const earlier = credentials(world).find(id ?? "");
  if (!earlier) return null;
  // Ids differ between events, so the code is what links them: "1011" and "1081" are both CREW.
  const isSame = (row: Credential) => row.eventId === eventId && row.code === earlier.code;
  const own = credentials(world).all(isSame)[0];
  // A newly made one starts without ticket types and add-ons, since the earlier event's ids mean
  // nothing here.
  return Number((own ?? credentials(world).create({ ...earlier, eventId, ticketTypes: [], addons: [] })).id);
}

export function addCredentialRoutes(api: Api): void {
  const { app, world } = api;
  const path = "/api/event/credentials/:id";

  addResource(api, {
    path: "event/:eventId/credentials",
    table: credentials,
    may: "event.edit",
    type: "credentials",
    only: ["list", "create"],
    fields,
    check: ({ code }) => ({ code: !code.trim() && "Required" }),
  });

  app.on(["PUT", "DELETE"], path, async (c) => {
    const row = credentials(world).find(c.req.param("id"));
    if (!row) throw new Refusal(404, "This credential doesn't exist any more");
    // The path names no event, so the row has to be found first and the right is checked for the
    // event it belongs to.
    userFor(c, "event.edit", row.eventId);
    if (c.req.method === "DELETE") {
      credentials(world).remove(row.id);
      return c.body(null, 204);
    }
    const sent = await readAttributes(c);
    // Keeps id and eventId out of reach: a body with code and eventId changes the code alone. A
    // field that isn't sent keeps its value.
    const known = Object.keys(fields).filter((name) => sent[name] !== undefined);
    Object.assign(row, Object.fromEntries(known.map((name) => [name, sent[name]])));
    return c.json({ data: toResource("credentials", row) });
  });
}
