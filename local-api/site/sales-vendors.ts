/*
 * Defines the fields of sales vendors, their seeded table and the collection routes that work on
 * it.
 */
import type { Api } from "../api.ts";
import { addCollection, noNumber, noText, workspaceTable } from "../workspace/collection.ts";
import { seedSalesVendors } from "./seed.ts";

/**
 * The table and the routes share this object, so a field added here reaches both.
 */
export const salesVendorFields = {
  vendor_name: "",
  vendor_kind: "food",
  status: "applied",
  booth_label: noText,
  is_featured: false,
  products: [] as { id?: string; name: string }[],
  /** "no_fee", "flat_fee", "revenue_share" or "flat_fee_plus_share". */
  booth_fee_structure: "no_fee",
  booth_fee_amount_cents: noNumber,
  booth_fee_currency: noText,
  revenue_share_percent: noNumber,
  contact_name: noText,
  contact_email: noText,
  contact_phone: noText,
  notes: noText,
};

export const salesVendors = workspaceTable(salesVendorFields, seedSalesVendors);

export const addSalesVendorRoutes = (api: Api) =>
  addCollection(api, {
    path: "sales-vendors",
    kind: "sales_vendor",
    section: "vendors",
    table: salesVendors,
    fields: salesVendorFields,
    // A name of spaces trims to "" and gives "Required"; a name with other characters gives false,
    // which stands for no error.
    check: ({ vendor_name }) => ({ vendor_name: !vendor_name.trim() && "Required" }),
  });
