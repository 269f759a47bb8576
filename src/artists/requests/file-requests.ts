import { textOr } from "@/kernel/api/fallback-fields";
import {
  field,
  id,
  list,
  moment,
  number,
  oneOf,
  optional,
  parse,
  record,
  text,
  whereSent,
  type Infer,
} from "@/kernel/api/record";
import { collection, toServerBody } from "@/workspace/collection";

const RequestedFile = record({ documentId: id, name: text, addedAt: moment, expiresOn: optional(text) });

const SentTarget = record({
  id,
  requestId: id,
  name: text,
  status: oneOf("", "waiting", "overdue", "received", "accepted", "sent_back"),
  dueAt: optional(text),
  /** Null for a team that couldn't be written to. */
  ...whereSent({ sentAt: optional(text) }),
  remindedAt: optional(text),
  /** Why their file was sent back. */
  reason: optional(text),
  expiresOn: optional(text),
  /** The latest first. */
  files: list(RequestedFile),
});

/** One of the teams that a request goes to. */
const RequestTarget = field((value) => {
  const target = parse(SentTarget, value);
  return { ...target, status: target.status || (target.files.length ? "received" : "waiting") };
});
export type RequestTarget = Infer<typeof RequestTarget>;

const HistoryEntry = record({
  createdAt: moment,
  kind: text,
  actorKind: text,
  actorName: optional(text),
  organisationName: optional(text),
});

export const FileRequest = record({
  id,
  title: text,
  details: text,
  dueAt: optional(text),
  /** How many days before that day the teams are reminded; null for not at all. */
  remindDays: optional(number),
  /** Of an insurance, in whole units of the currency. */
  minimumCover: optional(number),
  currency: text,
  organisationIds: list(id),
  /** "open" or "closed". */
  status: textOr("open"),
  targets: list(RequestTarget),
  history: list(HistoryEntry),
  version: number,
});
export type FileRequest = Infer<typeof FileRequest>;

/** What outside teams are asked to send. */
export const fileRequests = collection({
  path: "file-requests",
  kind: "file_request",
  isAlwaysLive: true,
  of: FileRequest,
  toBody: ({ title, details, dueAt, remindDays, minimumCover, currency, organisationIds }) => ({
    ...toServerBody({ title: title.trim(), details, dueAt, remindDays, minimumCover, currency }),
    organisation_ids: organisationIds.map(Number),
  }),
  label: "eventManagement:records.fileRequest",
  errors: "eventFileRequests",
  nameOf: ({ title }) => title,
});

export const owesFile = ({ status }: Pick<RequestTarget, "status">): boolean =>
  ["waiting", "overdue", "sent_back"].includes(status);
