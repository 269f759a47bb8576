/*
 * Describes a trader as the server sends it and makes a collection of it, which ties the record to
 * its path, its kind, its label and the name to show.
 */
import { textOr } from "@/kernel/api/fallback-fields";
import { flag, id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { collection } from "@/workspace/collection";

/**
 * The fee, its currency and the share are optional, so that none given stays distinct from 0. The
 * amount is in cents: 2500 means 25.00.
 */
const SalesVendor = record({
  id,
  vendorName: text,
  vendorKind: textOr("food"),
  status: textOr("applied"),
  boothLabel: optional(text),
  isFeatured: flag,
  products: list(record({ id: text, name: text })),
  /** "no_fee", "flat_fee", "revenue_share", or a fee and a share. */
  boothFeeStructure: textOr("no_fee"),
  boothFeeAmountCents: optional(number),
  boothFeeCurrency: optional(text),
  revenueSharePercent: optional(number),
  contactName: optional(text),
  contactEmail: optional(text),
  contactPhone: optional(text),
  notes: optional(text),
  version: number,
});
export type SalesVendor = Infer<typeof SalesVendor>;

/** The event's traders. */
export const salesVendors = collection({
  path: "sales-vendors",
  kind: "sales_vendor",
  of: SalesVendor,
  label: "eventManagement:records.salesVendor",
  nameOf: ({ vendorName }) => vendorName,
  keeps: ["products"],
});
