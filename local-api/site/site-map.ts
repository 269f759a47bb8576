/*
 * Serves an event's site map: the map itself, the places drawn on it and the stages, traders and
 * departments a place can be linked to. There is one map row per event, made when first asked for,
 * and reads and writes alike go through `mapOf`. Changes to the map pass through `change`, which
 * checks the version, merges what the route's own function returns and announces the result.
 * Places are a resource of their own, with their own versions, and mark the map as out of date for
 * the public when written. Publishing and taking down clear that mark.
 */
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../answers.ts";
import type { Api } from "../api.ts";
import { stages } from "../artists/stages.ts";
import { storeFile } from "../kernel/uploads.ts";
import { departments } from "../people/departments.ts";
import { addResource } from "../resource.ts";
import { eventFor, userFor } from "../rights.ts";
import { toIso } from "../times.ts";
import { announce } from "../workspace/changes.ts";
import { amend, type WorkspaceRow } from "../workspace/collection.ts";
import { addTile } from "../workspace/tiles.ts";
import { publishMap, takeMapDown } from "./map/attendee-map.ts";
import { moves } from "./map/move-requests.ts";
import { mapPlaceFields, mapPlaces, placesOf, siteMapFields, siteMaps, type MapPlaceRow } from "./map-places.ts";
import { isTrading, traders } from "./traders.ts";

type MapRow = WorkspaceRow & typeof siteMapFields;

/** The width and height that the head of a PNG, JPEG or WebP file tells. */
function sizeOf(bytes: Buffer): { width: number; height: number } | undefined {
  // The signature's first byte is no letter, so the name is read from the second. The header chunk
  // comes first in a PNG, which puts the width at byte 16 and the height at 20.
  if (bytes.toString("latin1", 1, 4) === "PNG")
    return { width: bytes.readUInt32BE(16), height: bytes.readUInt32BE(20) };
  // In a WebP file the tag of the first chunk stands at byte 12, after the RIFF head. This
  // extended form stores each side less one in three bytes, so 639 means 640.
  if (bytes.toString("latin1", 12, 16) === "VP8X")
    return { width: bytes.readUIntLE(24, 3) + 1, height: bytes.readUIntLE(27, 3) + 1 };
  // The lossy form, whose tag ends in a space. Each side has 14 bits; the two above them are a
  // scaling hint and are masked off.
  if (bytes.toString("latin1", 12, 16) === "VP8 ")
    return { width: bytes.readUInt16LE(26) & 0x3fff, height: bytes.readUInt16LE(28) & 0x3fff };
  // The lossless form, with both sides less one packed into 28 bits.
  if (bytes.toString("latin1", 12, 16) === "VP8L") {
    // For 800 × 600 the value is 799 + 599 × 16,384 = 9,814,815, if the bits above are 0. The
    // lower 14 bits give 799 and the next 14 give 599. The masks also drop the sign that `>>` can
    // bring in.
    const packed = bytes.readUInt32LE(21);
    return { width: (packed & 0x3fff) + 1, height: ((packed >> 14) & 0x3fff) + 1 };
  }
  // What is left can only be a JPEG, which begins with these two bytes.
  if (bytes.readUInt16BE(0) !== 0xffd8) return undefined;
  // Goes from segment to segment. The length after the two marker bytes counts itself but not the
  // marker, hence the 2: a segment at byte 2 with length 16 is followed by one at 20. The bound
  // keeps the reads below inside the buffer.
  for (let at = 2; at + 9 < bytes.length; at += 2 + bytes.readUInt16BE(at + 2)) {
    // Frame headers have markers from C0 to CF, except for these three, which lie in the same
    // range but carry no size.
    const isFrame = (bytes[at + 1]! & 0xf0) === 0xc0 && ![0xc4, 0xc8, 0xcc].includes(bytes[at + 1]!);
    // A JPEG gives the height before the width.
    if (isFrame) return { width: bytes.readUInt16BE(at + 7), height: bytes.readUInt16BE(at + 5) };
  }
  return undefined;
}

export function addSiteMapRoutes(api: Api): void {
  const { app, world } = api;
  const path = "/api/event/:eventId/site-map";

  const ofEvent = (eventId: string) => (row: { eventId: string }) => row.eventId === eventId;
  // Even a plain read creates the row if the event has none. The defaults are cloned so that two
  // events don't share a nested object. Callers write straight into the row they get.
  function mapOf(eventId: string): MapRow {
    const at = toIso(world.now());
    const fresh = { ...structuredClone(siteMapFields), eventId, version: 1, created_at: at, updated_at: at };
    return siteMaps(world).all(ofEvent(eventId))[0] ?? siteMaps(world).create(fresh);
  }
  function shown(eventId: string) {
    const { id: _, eventId: __, ...map } = mapOf(eventId);
    // Rows have string ids, while the answers of this API carry numbers.
    const linked = <Row extends WorkspaceRow>(rows: Row[], nameOf: (row: Row) => string) =>
      rows.map((row) => ({ id: Number(row.id), name: nameOf(row), version: row.version }));
    return {
      map,
      items: placesOf(world, eventId).map(({ id, eventId: ___, ...place }) => ({ id: Number(id), ...place })),
      links: {
        stages: linked(stages(world).all(ofEvent(eventId)), ({ name }) => name),
        traders: linked(
          traders(world).all((trader) => trader.eventId === eventId && isTrading(trader)),
          ({ business_name }) => business_name,
        ),
        departments: linked(departments(world).all(ofEvent(eventId)), ({ name }) => name),
      },
    };
  }

  app.get(path, (c) => c.json({ data: shown(eventFor(c, "event.workspace").id) }));

  /** What the request makes of the map, unless somebody else has changed it since. */
  const change =
    (read: (sent: Record<string, unknown>, c: Context) => Promise<Partial<MapRow>> | Partial<MapRow>) =>
    async (c: Context) => {
      const { id } = eventFor(c, "event.edit");
      const isForm = c.req.header("Content-Type")?.startsWith("multipart/");
      const sent = isForm ? await c.req.parseBody() : await readAttributes(c);
      const map = mapOf(id);
      // A request without a version is refused too, since `Number(undefined)` is NaN and equals
      // nothing. The refusal brings the current map along, so that the client can catch up.
      if (Number(sent.expected_version) !== map.version)
        throw new Refusal(409, "Somebody else has changed this", { code: "version_conflict", data: shown(id).map });
      // Copied before the merge, as `map` is changed in place and both sides of the announcement
      // would otherwise be the same.
      const before = { ...map };
      // If `read` refuses, nothing has been merged yet and the version stays. The version comes
      // last, so what `read` returns can't replace it.
      Object.assign(map, await read(sent, c), { version: map.version + 1 });
      announce(world, "site_map", { before, after: map }, userFor(c, "signedIn"));
      return c.json({ data: shown(id).map });
    };
  // Merged in by a new base map, a new plan and a written place. A new scale alone doesn't set it.
  const outdated = { public_out_of_date: true };

  app.patch(
    path,
    change(({ scale, base_map }) => {
      // Without a scale this falls back to 1, which passes the check, so the base map can be sent
      // alone.
      const metres = (scale as MapRow["scale"])?.metres ?? 1;
      // Put as a negation so that NaN is refused as well. 100,000 passes, 0 doesn't.
      refuseFields({ metres: !(metres > 0 && metres <= 100_000) && "Enter a distance up to 100 km" });
      return {
        ...(scale !== undefined && { scale: scale as MapRow["scale"] }),
        ...(base_map !== undefined && { base_map: base_map as object | null, ...outdated }),
      };
    }),
  );
  app.post(
    `${path}/publish`,
    change((_, c) => {
      publishMap(world, c.req.param("eventId")!);
      return { is_published: true, public_out_of_date: false };
    }),
  );
  app.post(
    `${path}/take-down`,
    change((_, c) => {
      takeMapDown(world, c.req.param("eventId")!);
      return { is_published: false, public_out_of_date: false };
    }),
  );
  app.post(
    `${path}/plan`,
    change(async ({ file }, c) => {
      // The bytes decide what counts as a picture, not the file's name or stated type. A text
      // field or a missing file ends up without a size too, and the refusal comes before anything
      // is stored.
      const size = file instanceof File ? sizeOf(Buffer.from(await file.arrayBuffer())) : undefined;
      if (!size) throw new Refusal(422, "This is no picture", { code: "not_a_picture" });
      return { plan: { image_url: new URL(storeFile(world, file as File), c.req.url).href, ...size }, ...outdated };
    }),
  );

  addResource<MapPlaceRow>(api, {
    path: "event/:eventId/site-map/items",
    only: ["create", "change", "remove"],
    table: mapPlaces,
    fields: mapPlaceFields,
    may: "event.edit",
    version: "version",
    show: ({ id, eventId: _, ...place }) => ({ id: Number(id), ...place }),
    // An area with two points is refused, a line with two is accepted.
    check: ({ kind, name, points }) => ({
      name: !name.trim() && "Required",
      points: points.length < { point: 1, line: 2, area: 3 }[kind] && "Too few points",
    }),
    onWritten({ before, after }, { user }) {
      // A new place has no `before` and a removed one no `after`, but one of them is there.
      const { eventId } = (after ?? before)!;
      announce(world, "site_map_item", { before, after }, user);
      // The map's own version stays as it is, so drawing places doesn't turn somebody's waiting
      // change of the map into a conflict.
      Object.assign(mapOf(eventId), outdated);
      // A pitch's name, and whether there is one, shows on the trader.
      for (const id of new Set([before?.sales_vendor_id, after?.sales_vendor_id])) {
        // If a pitch goes from trader 4 to trader 7, both are touched; if the trader stays the
        // same, the set leaves one. No trader becomes 0, which finds no row.
        const trader = traders(world).find(id ?? 0);
        if (trader) amend(world, "sales_vendor", trader, {});
      }
    },
  });

  // Counts the places, and calls for attention for each move request that is still open.
  addTile("site_map", (_, eventId) => ({
    count: placesOf(world, eventId).length,
    needsAttention: moves(world).all((move) => move.eventId === eventId && move.status === "open").length,
  }));
}
