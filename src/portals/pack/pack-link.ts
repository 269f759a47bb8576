/*
 * Describes what the server answers for a pack and holds the three requests that a pack's link
 * allows: the page, the day sheet of one item, and a file. The records check an answer as it is
 * read, and the types used by the components are inferred from them, so a field is changed in one
 * place. All three requests build on the same token; the sheet also needs an item's id and a day
 * from the page, and a file needs a key from it.
 */
import { linkClient } from "@/kernel/api/api-client";
import { id, list, moment, number, optional, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { holdsSecret } from "@/kernel/cache/query-options";
import { keyOfPath } from "@/kernel/cache/refresh";
import { saveDownload } from "@/kernel/downloads/save-file";
import { useWrite } from "@/kernel/form/useWrite";
import { DaySheet } from "@/people/day-sheet";
import { Organiser } from "../OrganiserMark";
import { linkPath, tokenLinkQuery } from "../token-link";

/**
 * The key finds the file on the server; the filename is only what the download is saved as.
 */
const PackFile = record({ key: id, title: text, filename: text, sizeBytes: number });
export type PackFile = Infer<typeof PackFile>;

const PackedContract = record({
  title: text,
  status: text,
  sentAt: moment,
  /** The key of a file. */
  signedCopy: optional(id),
});
export type PackedContract = Infer<typeof PackedContract>;

/**
 * One shape for every kind of item, so a reader has to go by the kind before using the lists or
 * the texts. Only the file is optional.
 */
const PackItem = record({
  id,
  /** Says which of the others belong to the part. */
  kind: text,
  title: text,
  file: optional(PackFile),
  body: text,
  sheetName: text,
  days: list(text),
  contracts: list(PackedContract),
  files: list(PackFile),
});
export type PackItem = Infer<typeof PackItem>;

const PackPage = record({
  organiser: optional(Organiser),
  event: record({ name: text, date: text, venueName: text }),
  pack: record({ name: text, intro: text }),
  person: record({ name: text }),
  expiresAt: moment,
  items: list(PackItem),
});
export type PackPage = Infer<typeof PackPage>;

export const packLinkQuery = (token: string) =>
  tokenLinkQuery({ kind: "pack", token, of: PackPage, stoppedAs: "stopped" });

/**
 * The day is sent as a parameter and isn't part of the path, so it is added to the key. Without
 * it, two days of one item would share a cached answer.
 */
export function packSheetQuery(token: string, itemId: string, day: string) {
  const path = `${linkPath("pack", token)}/items/${itemId}/day-sheet`;
  return {
    queryKey: [...keyOfPath(path), day],
    // The signal lets the query's cancelling reach the request itself.
    async queryFn({ signal }: { signal: AbortSignal }) {
      const sheet = readAnswer(DaySheet, await linkClient.get(path, { params: { day }, signal }));
      // An answer with an empty dayDate takes the day that was asked for, so the sheet that is
      // drawn has a date.
      return { ...sheet, dayDate: sheet.dayDate || day };
    },
    ...holdsSecret,
  };
}

/** Fetches a file of the pack, and hands it to the device. */
export const useOpenPackFile = (token: string, failure: string) =>
  useWrite({
    failure,
    unclear: failure,
    // Takes just the two fields it needs, as a contract's signed copy has no title or size to
    // give. The key is encoded because a slash in it would otherwise split the path.
    async write({ key, filename }: Pick<PackFile, "key" | "filename">) {
      const path = `${linkPath("pack", token)}/files/${encodeURIComponent(key)}`;
      saveDownload(await linkClient.get<Blob>(path, { responseType: "blob" }), filename);
    },
  });
