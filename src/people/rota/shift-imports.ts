import { apiClient } from "@/kernel/api/api-client";
import { conflictCopyOf } from "@/kernel/api/failures";
import { id, list, number, optional, parse, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { useWrite } from "@/kernel/form/useWrite";
import { useSmallItemsLabels } from "../useSmallItemsLabels";
import { rotaPath } from "./rota";

const ShiftImportRow = record({
  /** Its place in the sheet. */
  line: number,
  problems: list(record({ code: text, message: optional(text) })),
  /** Null where the row has problems. */
  shift: optional(
    record({
      department: optional(text),
      role: optional(text),
      startsAt: text,
      endsAt: text,
      headcountNeeded: number,
      stageName: optional(text),
      zone: optional(text),
      minAge: optional(number),
    }),
  ),
});
export type ShiftImportRow = Infer<typeof ShiftImportRow>;

/** A spreadsheet of shifts that the server has read, until it is added to the rota or discarded. */
const ShiftImport = record({
  id,
  version: number,
  fileName: text,
  createdAt: text,
  columns: list(record({ heading: text, field: optional(text), example: optional(text) })),
  rows: list(ShiftImportRow),
  /** How many shifts it made, once they are on the rota. */
  added: optional(number),
});
export type ShiftImport = Infer<typeof ShiftImport>;

/** What a column can hold. */
export const SHEET_FIELDS = [
  "day",
  "starts_at",
  "ends_at",
  "department",
  "role",
  "headcount_needed",
  "zone",
  "stage_name",
  "min_age",
  "skill",
  "notes",
] as const;

const importsPath = (eventId: string) => `${rotaPath(eventId)}/imports`;

/** Those that somebody began and didn't finish. */
export const importsQuery = (eventId: string) => listQuery({ path: importsPath(eventId), of: ShiftImport });

/** After a conflict, what the server has by now. */
export function latestImport(refusal: unknown): ShiftImport | undefined {
  const copy = conflictCopyOf(refusal);
  return copy ? parse(ShiftImport, copy) : undefined;
}

export function useShiftImportActions(eventId: string) {
  const { t, errorMessage } = useSmallItemsLabels();
  const path = importsPath(eventId);
  const read = async (answer: Promise<{ data: unknown }>) => readAnswer(ShiftImport, await answer);
  const told = { failure: errorMessage };
  return {
    preview: useWrite({
      write: (sheet: { fileName: string; rows: string[][] }, attempt) =>
        read(apiClient.post(path, { file_name: sheet.fileName, rows: sheet.rows }, attempt)),
      refreshes: { path },
      ...told,
    }),
    /** As the server has it: the list may be older than a change of its columns. */
    resume: useWrite({ write: (begun: ShiftImport) => read(apiClient.get(`${path}/${begun.id}`)), ...told }),
    update: useWrite({
      write: ({ current, fields }: { current: ShiftImport; fields: (string | null)[] }) =>
        read(apiClient.patch(`${path}/${current.id}`, { columns: fields, expected_version: current.version })),
      ...told,
    }),
    confirm: useWrite({
      write: (current: ShiftImport, attempt) =>
        read(
          apiClient.post(
            `${path}/${current.id}/confirm`,
            { expected_version: current.version },
            { ...attempt, keyInBody: true },
          ),
        ),
      refreshes: { path: rotaPath(eventId) },
      success: ({ added }) => t("import.added", { count: added ?? 0 }),
      ...told,
    }),
    discard: useWrite({
      write: (current: ShiftImport) => apiClient.delete(`${path}/${current.id}`),
      refreshes: { path },
      ...told,
    }),
  };
}
