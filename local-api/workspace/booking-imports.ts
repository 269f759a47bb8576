/*
 * Takes files uploaded for an event and puts them with its artists. An upload is stored at once as
 * processing, and a timer on the world's clock sorts it by file name. What finds no artist waits
 * until somebody assigns it by hand, through the same sorting step. Each file that is placed is
 * also handed to the readers which other modules have registered.
 */
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { artists } from "../artists/artists.ts";
import { SECOND } from "../clock.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor, userFor } from "../rights.ts";
import type { World } from "../world.ts";
import { showRecord } from "./changes.ts";
import { addCollection, amend, enter, workspaceTable, type WorkspaceRow } from "./collection.ts";

interface ImportedFile {
  id: number;
  filename: string;
}
/**
 * Both the starting values and the type of a row. Spreading them doesn't copy the arrays, so
 * sorting puts new arrays in their place and never pushes to these.
 */
const importFields = {
  status: "processing",
  documents: [] as ImportedFile[],
  groups: [] as { name: string; talent_booking_id: number; file_ids: number[] }[],
  resulting_bookings: [] as { id: number; name: string }[],
  unassigned_files: [] as (ImportedFile & { inferred_name: string })[],
};
const KIND = "booking_import";
const imports = workspaceTable(importFields, () => []);
type ImportRow = WorkspaceRow & typeof importFields;

type Reader = (world: World, artist: { id: string; eventId: string; display_name: string }, file: ImportedFile) => void;
/**
 * Belongs to the module and not to a world, so a reader hears of files in every world that uses
 * it, in the order of registration.
 */
const readers: Reader[] = [];
/** Hears of each file once it is with its artist, and makes what it tells of. */
export const readBookingFiles = (read: Reader): void => void readers.push(read);

/**
 * "Juniper Vale - contract.pdf" becomes "junipervalecontractpdf", which contains "junipervale", so
 * spaces, signs and capitals don't hinder a match.
 */
const plain = (name: string) => name.toLowerCase().replaceAll(/[^\p{L}\d]/gu, "");

/** Puts files with their artists, by those that `artistOf` names. */
function sort(world: World, row: ImportRow, artistOf: (file: ImportedFile) => string | undefined): void {
  // Starts from the groups already in the row, so a file assigned later joins its artist's group
  // instead of making a second one.
  const groups = new Map(row.groups.map((group) => [String(group.talent_booking_id), group]));
  // Files placed earlier are skipped. Readers therefore hear of each file once, and assigning a
  // placed file again doesn't move it.
  const placed = new Set(row.groups.flatMap(({ file_ids }) => file_ids));
  for (const file of row.documents.filter(({ id }) => !placed.has(id))) {
    const artist = artists(world).find(artistOf(file));
    if (!artist) continue;
    const group = groups.get(artist.id) ?? { name: artist.display_name, talent_booking_id: +artist.id, file_ids: [] };
    groups.set(artist.id, { ...group, file_ids: [...group.file_ids, file.id] });
    placed.add(file.id);
    // Readers run before the row is amended, so at this moment it still has its old status and
    // groups.
    for (const read of readers) read(world, artist, file);
  }
  const left = row.documents.filter(({ id }) => !placed.has(id));
  // The inferred name is the first piece of the file name: "scan_004.pdf" gives "scan".
  amend(world, KIND, row, {
    status: left.length ? "needs_review" : "completed",
    groups: [...groups.values()],
    resulting_bookings: [...groups.values()].map(({ name, talent_booking_id: id }) => ({ id, name })),
    unassigned_files: left.map((file) => ({ ...file, inferred_name: file.filename.split(/[\s_.-]/)[0]! })),
  });
}

export function addBookingImportRoutes(api: Api): void {
  const { app, world } = api;
  const base = "/api/event/:eventId/booking-imports";

  // Orin reads for a few seconds; a file whose name has an artist's in it is theirs.
  app.post(base, async (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const files = (await c.req.formData()).getAll("files").filter((file) => file instanceof File);
    if (!files.length) throw new Refusal(422, "Choose a file");
    return oncePerRequestKey(c, world, () => {
      // Ids count from 1 within each import, so a file is known by the import and the id together.
      const documents = files.map(({ name }, at) => ({ id: at + 1, filename: name }));
      const row = enter(world, KIND, imports, { ...importFields, eventId, documents }, user);
      // The artists are gathered at upload, before the five seconds pass. If several names fit a
      // file, the first in this list gets it.
      const ofEvent = artists(world).all((artist) => artist.eventId === eventId);
      world.clock.after(5 * SECOND, () =>
        sort(
          world,
          row,
          ({ filename }) => ofEvent.find(({ display_name }) => plain(filename).includes(plain(display_name)))?.id,
        ),
      );
      return c.json({ data: showRecord(world, user, row) }, 201);
    });
  });

  app.post(`${base}/:id/files/:fileId/assign`, async (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const { id, fileId } = c.req.param();
    const row = imports(world).find(id);
    const { talent_booking_id } = await readAttributes<{ talent_booking_id: number }>(c);
    const artist = artists(world).find(talent_booking_id);
    // An import that doesn't exist and one of another event get the same answer, since neither has
    // this event's id.
    if (row?.eventId !== eventId) throw new Refusal(404, "This import is gone");
    if (artist?.eventId !== eventId) throw new Refusal(422, "Choose one of the event's artists");
    sort(world, row, (file) => (String(file.id) === fileId ? artist.id : undefined));
    return c.json({ data: showRecord(world, userFor(c, "signedIn"), row) });
  });

  // Creating is left out because the upload route above does it, from a form.
  addCollection(api, {
    path: "booking-imports",
    kind: KIND,
    table: imports,
    fields: {},
    only: ["list", "read", "remove"],
  });
}
