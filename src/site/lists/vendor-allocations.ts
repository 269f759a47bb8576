/*
 * Describes a vendor allocation and the collection that holds it: `VendorAllocation` is the shape
 * that is read, `toBody` the shape that is sent.
 */
import { id, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { textOr } from "@/kernel/api/fallback-fields";
import { collection } from "@/workspace/collection";

/**
 * The first unit is also the fallback given to `textOr`, so the order matters.
 */
export const ALLOCATION_UNITS = ["kegs", "casks", "cases", "bottles", "cans", "litres", "portions"] as const;

/** How much of a product a vendor brings, or is given. */
const VendorAllocation = record({
  id,
  vendorName: text,
  productName: text,
  unit: textOr(ALLOCATION_UNITS[0]),
  allocatedAmount: number,
  notes: optional(text),
  version: number,
});
export type VendorAllocation = Infer<typeof VendorAllocation>;

export const vendorAllocations = collection({
  path: "vendor-allocations",
  kind: "vendor_allocation",
  of: VendorAllocation,
  // Notes that are missing or only blanks go out as null, since a trimmed blank text is falsy.
  // `id` and `version` are not part of this body.
  toBody: ({ vendorName, productName, unit, allocatedAmount, notes }) => ({
    vendor_name: vendorName.trim(),
    product_name: productName.trim(),
    unit,
    allocated_amount: allocatedAmount,
    notes: notes?.trim() || null,
  }),
  label: "eventManagement:records.vendorAllocation",
  nameOf: ({ vendorName, productName }) => `${vendorName} · ${productName}`,
});
