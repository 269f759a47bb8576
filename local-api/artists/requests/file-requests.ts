// The files that outside teams are asked for, such as their insurance.
import { DAY } from "../../clock.ts";
import { clockAt, seededHour } from "../../events/event-rules.ts";
import { nameOf } from "../../names.ts";
import { SILENT_HOST } from "../../outside/messages.ts";
import { organisations, type OrganisationRow } from "../../people/organisations.ts";
import { workingLinkTo } from "../../people/organisations/page-link.ts";
import { isCancelled } from "../../tickets/inventory.ts";
import { fromApiTime, toApiTime } from "../../times.ts";
import { amend, noNumber, noText, workspaceTable, type WorkspaceRow } from "../../workspace/collection.ts";
import { sendEventEmail } from "../../workspace/email-look.ts";
import type { UserRow, World } from "../../world.ts";
import { readableText, takeDocument } from "../document-files.ts";

interface TargetFile {
  document_id: number;
  name: string;
  url: string;
  added_at: string;
  expires_on: string | null;
}

/** One of the teams that a request goes to. */
export interface Target {
  id: number;
  organisation_id: number;
  /** "waiting", "received", "accepted" or "sent_back". */
  status: string;
  due_at: string | null;
  sent_at: string | null;
  reminded_at: string | null;
  reason: string | null;
  expires_on: string | null;
  files: TargetFile[];
}

interface HistoryEntry {
  id: number;
  created_at: string;
  kind: string;
  /** "user", "contact" or "system". */
  actor_kind: string;
  actor_name: string | null;
  organisation_name: string | null;
}

export const fileRequestFields = {
  title: "",
  details: noText,
  due_at: noText,
  /** How many days before that day those who haven't answered are reminded. */
  remind_days: noNumber,
  /** For an insurance: the least cover, in whole units of the currency. */
  minimum_cover: noNumber,
  currency: noText,
  organisation_ids: [] as number[],
};

const freshTarget = {
  status: "waiting",
  sent_at: null,
  reminded_at: null,
  reason: null,
  expires_on: null,
  files: [],
};

const kept = {
  status: "open",
  targets: [] as Target[],
  history: [] as HistoryEntry[],
};

export type FileRequestRow = WorkspaceRow & typeof fileRequestFields & typeof kept;

export const FILE_REQUEST = "file_request";
export const fileRequests = workspaceTable({ ...fileRequestFields, ...kept }, (world) => {
  const due_at = toApiTime(seededHour(world, "101", 17, -3));
  const sent_at = toApiTime(+world.startedAt - 2 * DAY);
  const entry = { created_at: sent_at, actor_kind: "user", actor_name: "Mara Lindqvist" };
  return [
    {
      id: "1",
      eventId: "101",
      title: "Risk assessment",
      details: "It covers the queue on Quay Street too.",
      due_at,
      organisation_ids: [2, 4],
      history: [
        { ...entry, id: 1, kind: "created", organisation_name: null },
        { ...entry, id: 2, kind: "sent", organisation_name: "Quayside Security" },
        { ...entry, id: 3, kind: "sent", organisation_name: "Harbour Sound & Light" },
      ],
      targets: [
        { ...freshTarget, id: 1, organisation_id: 2, due_at, sent_at },
        { ...freshTarget, id: 2, organisation_id: 4, due_at, sent_at },
      ],
    },
  ];
});

export const nameOfTeam = (world: World, { organisation_id }: Pick<Target, "organisation_id">): string =>
  organisations(world).find(organisation_id)?.name ?? "";

/** What a team is asked for at the moment. */
export const askedOf = (world: World, { id, eventId }: OrganisationRow): { row: FileRequestRow; target: Target }[] =>
  fileRequests(world)
    .all((row) => row.eventId === eventId && row.status === "open")
    .flatMap((row) => {
      const target = row.targets.find(({ organisation_id }) => String(organisation_id) === id);
      return target ? [{ row, target }] : [];
    });

type Actor = { user: UserRow } | { contact: string } | undefined;

/** The history with what has just happened. */
export function noted(world: World, row: FileRequestRow, kind: string, by: Actor, target?: Target): HistoryEntry[] {
  const actor =
    by && "user" in by
      ? { actor_kind: "user", actor_name: nameOf(by.user) }
      : { actor_kind: by ? "contact" : "system", actor_name: by?.contact || null };
  const entry = {
    id: row.history.length + 1,
    created_at: toApiTime(world.now()),
    kind,
    ...actor,
    organisation_name: target ? nameOfTeam(world, target) : null,
  };
  return [...row.history, entry];
}

/** Changes one team's part of a request, and notes it. */
export const changeTarget = (
  world: World,
  row: FileRequestRow,
  target: Target,
  values: Partial<Target>,
  kind: string,
  by: Actor,
): void =>
  amend<FileRequestRow>(
    world,
    FILE_REQUEST,
    row,
    {
      targets: row.targets.map((each) => (each.id === target.id ? { ...each, ...values } : each)),
      history: noted(world, row, kind, by, target),
    },
    by && "user" in by ? by.user : undefined,
  );

/** A late answer reads as such until it comes. */
export const statusOf = (world: World, target: Target): string =>
  target.status === "waiting" && target.due_at && target.due_at < toApiTime(world.now()) ? "overdue" : target.status;

interface Sent {
  file: File;
  expires_on: string | null;
}

/** A new file waits for a look. One that the event's own team adds has had it. */
export async function takeFile(
  world: World,
  row: FileRequestRow,
  target: Target,
  { file, expires_on }: Sent,
  by: Actor,
) {
  const text = await readableText(file);
  const user = by && "user" in by ? by.user : undefined;
  const { id, download_url } = takeDocument(world, { eventId: row.eventId, file, text }, user);
  const added = {
    document_id: Number(id),
    name: file.name,
    url: download_url!,
    added_at: toApiTime(world.now()),
    expires_on,
  };
  const now = row.targets.find((each) => each.id === target.id)!;
  changeTarget(world, row, now, { files: [added, ...now.files], status: "received", reason: null }, "file_added", by);
}

/** False where the team can't be reached, or was archived, as a supplier that is no longer needed. */
export function emailTeam(world: World, row: FileRequestRow, target: Target, subject: string, text: string): boolean {
  const team = organisations(world).find(target.organisation_id);
  const email = team?.contact_email;
  if (!email || team.archived || email.endsWith(SILENT_HOST)) return false;
  const link = { label: "Send the file", path: `/${workingLinkTo(world, team).id}` };
  sendEventEmail(world, row.eventId, { to: email, subject, text, link });
  return true;
}

function whenDue(world: World, { eventId }: FileRequestRow, { due_at }: Target): string {
  const at = due_at && clockAt(world.events.find(eventId)!, new Date(fromApiTime(due_at)));
  return at ? `We need it by ${at.slice(0, 16)}.` : "";
}

/** Sends a team the "request" itself, or a "reminder". */
export function askTeam(world: World, row: FileRequestRow, target: Target, kind: string, by: Actor): boolean {
  const isReminder = kind === "reminder";
  const subject = isReminder ? `Reminder: ${row.title}` : row.title;
  const text = [row.details, whenDue(world, row, target)].filter(Boolean).join("\n\n");
  if (!emailTeam(world, row, target, subject, text)) return false;
  const now = toApiTime(world.now());
  const values = isReminder ? { reminded_at: now } : { sent_at: now };
  changeTarget(world, row, target, values, isReminder ? "reminded" : "sent", by);
  return true;
}

export const stillOwes = ({ status }: Target): boolean => status === "waiting" || status === "sent_back";

/** For a team that was asked for the file by another day. */
export function tellDeadline(world: World, row: FileRequestRow, target: Target): void {
  const due = whenDue(world, row, target);
  if (due && target.sent_at && row.status === "open" && stillOwes(target))
    emailTeam(world, row, target, `New deadline: ${row.title}`, due);
}

/** Reminds a team by the clock, unless it has answered by then, was given another day or has no show to come to. */
export function remindLater(world: World, { id, remind_days }: FileRequestRow, target: Target): void {
  const wait = fromApiTime(target.due_at ?? "") - (remind_days ?? 0) * DAY - +world.now();
  if (remind_days === null || !(wait > 0)) return;
  world.clock.after(wait, () => {
    const row = fileRequests(world).find(id);
    const now = row?.targets.find((each) => each.id === target.id);
    if (row?.status !== "open" || !now || !stillOwes(now) || isCancelled(world.events.find(row.eventId)!)) return;
    if (now.due_at === target.due_at && row.remind_days === remind_days)
      askTeam(world, row, now, "reminder", undefined);
  });
}

/** One for each team of the request; those that it had before keep what they have sent. */
export function targetsFor({ organisation_ids, targets, due_at }: FileRequestRow): Target[] {
  const last = Math.max(0, ...targets.map(({ id }) => id));
  return organisation_ids.map(
    (organisation_id, index) =>
      targets.find((target) => target.organisation_id === organisation_id) ?? {
        ...freshTarget,
        id: last + index + 1,
        organisation_id,
        due_at,
      },
  );
}
