import { whenChanged } from "../../workspace/changes.ts";
import { amend, noText, workspaceTable, type WorkspaceRow } from "../../workspace/collection.ts";
import type { FilingRow } from "../documents.ts";
import { movesWithEvent, whenDayIsRedated } from "../programme.ts";

export const PACK = "document_pack";

export interface PackPart {
  /** "file", "note", "day_sheet", "contract" or "rider". */
  kind: string;
  title?: string | null;
  body?: string | null;
  document_id?: number | null;
  /** "theirs", or whose sheet it is: a "department"'s or a "stage"'s. */
  sheet_scope?: string | null;
  scope_id?: number | null;
  day_date?: string | null;
}

export const packFields = {
  name: "",
  /** "performers", "traders", "suppliers", "crew", "volunteers" or "outside_teams". */
  audience: "crew",
  /** How long each person's link works. */
  link_days: 30,
  intro: noText,
  items: [] as PackPart[],
};

/** What is put together for one kind of contact, and sent to each of them. */
export const documentPacks = workspaceTable(packFields, () => [
  {
    id: "1",
    eventId: "101",
    name: "Crew pack",
    items: [
      { kind: "file", document_id: 3 },
      { kind: "note", title: "Getting in", body: "The stage door is on Quay Street. Ring twice." },
      { kind: "day_sheet", sheet_scope: "theirs" },
    ],
  },
  {
    id: "2",
    eventId: "101",
    name: "Artist pack",
    audience: "performers",
    intro: "Everything for your show in one place. We look forward to having you.",
    items: [
      { kind: "day_sheet", sheet_scope: "theirs" },
      { kind: "contract" },
      { kind: "rider" },
      { kind: "note", title: "Getting in", body: "The stage door is on Quay Street. Ring twice." },
    ],
  },
]);

export type PackRow = WorkspaceRow & typeof packFields;

const withDays = ({ items }: PackRow, moved: (day: string) => string) => ({
  items: items.map((part) => (part.day_date ? { ...part, day_date: moved(part.day_date) } : part)),
});

movesWithEvent(PACK, documentPacks, withDays);
whenDayIsRedated((world, event, from, to, user) => {
  const moved = (day: string) => (day === from ? to : day);
  const hasDay = ({ eventId, items }: PackRow) => eventId === event && items.some((part) => part.day_date === from);
  for (const pack of documentPacks(world).all(hasDay)) amend(world, PACK, pack, withDays(pack, moved), user);
});

/** The newer version of a file takes its place in the packs too. */
whenChanged<FilingRow>("document_subject", (world, { before, after }, user) => {
  const newer = after?.replaced_by_document_id;
  if (!newer || newer === before?.replaced_by_document_id) return;
  const isOlder = (part: PackPart) => part.document_id === after.document_id;
  for (const pack of documentPacks(world).all(({ items }) => items.some(isOlder))) {
    const items = pack.items.map((part) => (isOlder(part) ? { ...part, document_id: newer } : part));
    amend(world, PACK, pack, { items }, user);
  }
});
