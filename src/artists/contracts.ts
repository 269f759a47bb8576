import { textOr } from "@/kernel/api/fallback-fields";
import {
  field,
  flag,
  id,
  list,
  moment,
  number,
  oneOf,
  optional,
  parse,
  record,
  text,
  type Infer,
} from "@/kernel/api/record";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import type { StatusLooks } from "@/kit/badges/StatusBadge";

export const ContractsContext = record({
  viewer: record({
    canRead: flag,
    canEdit: flag,
    /** May pay through the brand's banking area. */
    canUseVault: flag,
  }),
  vaultAvailable: flag,
  /** The event's. */
  currency: text,
});
export type ContractsContext = Infer<typeof ContractsContext>;

/** What the user may do with the event's contracts, orders and payments. */
export const contractsContextQuery = (eventId: string) =>
  recordQuery({ path: `event/${eventId}/contracts/context`, of: ContractsContext });

const ContractClause = record({ key: text, number: optional(text), title: text, body: text });
export type ContractClause = Infer<typeof ContractClause>;

export const ContractDocument = record({
  title: text,
  organiserName: text,
  counterpartyName: text,
  counterpartyCompany: text,
  eventName: text,
  /** A day, or "". */
  eventDate: text,
  venueName: text,
  clauses: list(ContractClause),
});
export type ContractDocument = Infer<typeof ContractDocument>;

/** Somebody who may sign for the other party. */
const ContractContact = record({ id, name: text, role: text, email: text, isMain: flag });
export type ContractContact = Infer<typeof ContractContact>;

const ContractSignature = record({
  /** "counterparty", or the organiser's side. */
  party: text,
  name: text,
  at: moment,
  viaOrin: flag,
  onBehalfOf: optional(text),
});
export type ContractSignature = Infer<typeof ContractSignature>;

const ContractHistoryEntry = record({
  id,
  createdAt: moment,
  /** "reminder", or else a change of status. */
  kind: text,
  toStatus: text,
  /** "counterparty" when the other party acted. */
  actorKind: text,
  actorName: text,
});

const SentContract = record({
  id,
  kind: textOr("supplier"),
  status: oneOf("", "draft", "sent", "counterparty_signed", "fully_signed", "declined", "voided"),
  counterpartyName: text,
  counterpartyEmail: optional(text),
  /** Who signs for the other party, where they don't sign themselves. */
  signatoryName: optional(text),
  signatoryContactId: optional(id),
  contacts: list(ContractContact),
  feeCents: optional(number),
  currency: text,
  sentAt: moment,
  remindedAt: moment,
  updatedAt: moment,
  voidReason: optional(text),
  talentBookingId: optional(id),
  /** A trader. */
  salesVendorId: optional(id),
  document: optional(ContractDocument),
  documentHtml: text,
  signatures: list(ContractSignature),
  history: list(ContractHistoryEntry),
  version: number,
});

/** A row of the list leaves out what its drawer reads. */
export const Contract = field((value) => {
  const contract = parse(SentContract, value);
  const { status, sentAt } = contract;
  // The server may have another word for what waits for the organiser's signature.
  return { ...contract, status: status || (sentAt ? "counterparty_signed" : "draft") };
});
export type Contract = Infer<typeof Contract>;

export const contractsPath = (eventId: string): string => `event/${eventId}/contracts`;

const meta = { follows: ["contract"] };

export const contractsQuery = (eventId: string) => ({
  ...listQuery({ path: contractsPath(eventId), of: Contract }),
  meta,
});

export const contractQuery = (eventId: string, contractId: string) => ({
  ...recordQuery({ path: `${contractsPath(eventId)}/${encodeURIComponent(contractId)}`, of: Contract }),
  meta,
});

/** In `StatusBadge`: a contract that was sent still waits for a signature. */
export const CONTRACT_LOOKS: StatusLooks = { sent: "orin" };
