import { textOr } from "@/kernel/api/fallback-fields";
import { id, list, number, optional, pageList, record, text, type Infer } from "@/kernel/api/record";

const RequestedFile = record({
  id,
  title: text,
  details: text,
  /** Of an insurance, in whole units of the currency. */
  minimumCover: optional(number),
  currency: text,
  /** "waiting", "overdue", "received", "accepted" or "sent_back". */
  status: textOr("waiting"),
  dueAt: optional(text),
  /** Why the last one was sent back. */
  reason: optional(text),
  files: list(record({ documentId: id, name: text })),
});
export type RequestedFile = Infer<typeof RequestedFile>;

export const FilesData = record({ requests: pageList(RequestedFile) });
export type FilesData = Infer<typeof FilesData>;
