/*
 * Exports an event's worked hours as a CSV file that is made in the background. `startFile`
 * returns a row with the status "making", and a timer later turns the same row into "ready" or
 * "failed". Callers therefore ask again with `fileFor` or `latestFile`, show the row with
 * `showFile`, and fetch the content with `takeFile` once it is there.
 */
import { Refusal } from "../../answers.ts";
import { DAY, SECOND } from "../../clock.ts";
import { csvFile } from "../../files.ts";
import { table } from "../../table.ts";
import { toIso } from "../../times.ts";
import type { UserRow, World } from "../../world.ts";
import { isInView, linesAt, narrowed, type LineFilters } from "./lines.ts";

interface FileRow {
  id: string;
  eventId: string;
  status: "making" | "ready" | "failed";
  file?: File;
  /**
   * It is set for a failed export too, so that one can see how far over the limit it was.
   */
  row_count: number;
  error_code: string | null;
  filters: LineFilters;
  readyAt?: Date;
  /** Who took it, and when. */
  downloads: { userId: string; at: string }[];
}

const files = table<FileRow>();
const MOST_ROWS = 20_000;

/**
 * Files that are still being made or have failed have no `readyAt`, and so don't expire. At
 * exactly seven days a file still counts as valid.
 */
const hasExpired = (world: World, { readyAt }: FileRow) => !!readyAt && +world.now() - +readyAt > 7 * DAY;

export function showFile(world: World, row: FileRow) {
  const { id, status, row_count, error_code, filters, file } = row;
  const expired = hasExpired(world, row);
  const can_download = status === "ready" && !expired;
  return { id, status, row_count, error_code, filters, file_name: file?.name ?? null, expired, can_download };
}

export const latestFile = (world: World, eventId: string): FileRow | undefined =>
  files(world)
    .all((row) => row.eventId === eventId)
    .at(-1);

/**
 * A file of another event gets the same answer as one that doesn't exist.
 */
export function fileFor(world: World, eventId: string, id: string): FileRow {
  const row = files(world).find(id);
  if (row?.eventId !== eventId) throw new Refusal(404, "This file doesn't exist any more");
  return row;
}

/**
 * Hours with two decimals: 50 minutes are 0.8333 hours, which becomes 0.83.
 */
const hours = (minutes: number) => Math.round((minutes / 60) * 100) / 100;

export function startFile(world: World, eventId: string, filters: LineFilters): FileRow {
  const row = files(world).create({
    eventId,
    status: "making",
    row_count: 0,
    error_code: null,
    filters,
    downloads: [],
  });
  // The lines are read when the timer fires, not when the export is asked for, so changes made in
  // between are in the file.
  world.clock.after(3 * SECOND, () => {
    const lines = narrowed(linesAt(world, eventId), filters).filter(isInView(filters));
    row.row_count = lines.length;
    if (lines.length > MOST_ROWS) return void Object.assign(row, { status: "failed", error_code: "export_too_large" });
    // The cells must stay in the order of the headings below, since nothing but their position
    // links them.
    const cells = lines.map((line) => [
      line.person_name,
      line.organisation?.name,
      line.department,
      line.role,
      line.starts_at,
      line.ends_at,
      line.checked_in_at,
      line.checked_out_at,
      hours(line.scheduled_minutes),
      hours(line.total_minutes),
      line.state,
    ]);
    const headings = "Name,Outside team,Team,Role,Starts,Ends,Checked in,Checked out,Planned hours,Hours,State";
    row.file = csvFile(`hours-${filters.day || eventId}.csv`, [headings.split(","), ...cells]);
    // The status changes after the file is in place, so a row that says "ready" has something to
    // download.
    Object.assign(row, { status: "ready", readyAt: world.now() });
  });
  return row;
}

/** Each download is noted. */
export async function takeFile(world: World, row: FileRow, user: UserRow) {
  // Expiry comes first, because an expired row still holds its file and would pass the next check.
  if (hasExpired(world, row)) throw new Refusal(410, "This file has expired", { code: "file_expired" });
  if (!row.file) throw new Refusal(409, "This file isn't ready", { code: "file_not_ready" });
  row.downloads.push({ userId: user.id, at: toIso(world.now()) });
  return { file_name: row.file.name, csv: await row.file.text() };
}
