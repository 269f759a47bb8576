/*
 * Describes the contract data that the brand-wide panels read, and holds the queries and the one
 * write that go with it. Each shape is declared once as a record, which the query uses to read the
 * answer and from which the type is inferred. Shapes use camelCase names, while the body of a
 * write is spelled as the API wants it, as in expected_version.
 */
import { apiClient } from "@/kernel/api/api-client";
import { flag, id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery, pagedQuery, recordQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";

const PaymentDue = record({
  key: id,
  payee: text,
  /** "deposit", "balance", "fee", "per_diem", "backline", "other" or "purchase_order". */
  what: text,
  poNumber: text,
  eventId: id,
  eventName: text,
  outstandingCents: number,
  currency: text,
  dueDate: text,
  /** "overdue", "due_soon", "upcoming", "no_date" or "paid". */
  state: text,
});

const PaymentsDue = record({
  items: list(PaymentDue),
  /** They also count what the list leaves out. */
  totals: list(record({ currency: text, outstandingCents: number, overdueCents: number })),
  truncated: flag,
});

/**
 * Read as one record and not by page, so the panel can show more rows without asking again.
 */
export const paymentsDueQuery = (brandId: string) =>
  recordQuery({ path: `brand/${brandId}/payments-due`, of: PaymentsDue });

const BrandContract = record({
  id,
  counterpartyName: text,
  eventId: id,
  eventName: text,
  kind: text,
  feeCents: optional(number),
  currency: text,
  status: text,
});

export const contractsQuery = (brandId: string) =>
  pagedQuery({ path: `brand/${brandId}/contracts`, of: BrandContract });

export const ContractTemplate = record({
  id,
  name: text,
  kind: text,
  clauses: list(record({ key: text, title: text, body: text })),
  version: number,
});
export type ContractTemplate = Infer<typeof ContractTemplate>;

/**
 * Shared by the list and the update, so that both address the same collection.
 */
export const contractTemplatesPath = (brandId: string) => `brand/${brandId}/contract-templates`;

export const contractTemplatesQuery = (brandId: string) =>
  listQuery({ path: contractTemplatesPath(brandId), of: ContractTemplate });

/**
 * Sends the name, without spaces at its ends, and the full list of clauses, along with the version
 * the template had when it was read. The kind is left out of the argument's type, so it can't be
 * changed here.
 */
export const updateTemplate = (
  brandId: string,
  { id: templateId, name, clauses, version }: Omit<ContractTemplate, "kind">,
  attempt: Attempt,
) =>
  apiClient.patch(
    `${contractTemplatesPath(brandId)}/${templateId}`,
    { name: name.trim(), clauses, expected_version: version },
    attempt,
  );

/** Where an event's contracts are made, signed and paid. */
export const eventContractsPath = (eventId: string) => `/event/${eventId}/management/contracts`;
