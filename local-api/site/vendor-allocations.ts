/*
 * Registers a collection for what vendors are allocated of a product, counted in kegs unless
 * another unit is given, with its table, starting rows and routes.
 */
import type { Api } from "../api.ts";
import { addCollection, noText, workspaceTable } from "../workspace/collection.ts";
import { seedVendorAllocations } from "./seed.ts";

export const vendorAllocationFields = {
  vendor_name: "",
  product_name: "",
  unit: "kegs",
  allocated_amount: 0,
  notes: noText,
};

export const vendorAllocations = workspaceTable(vendorAllocationFields, seedVendorAllocations);

export const addVendorAllocationRoutes = (api: Api) =>
  addCollection(api, {
    path: "vendor-allocations",
    kind: "vendor_allocation",
    section: "allocations",
    table: vendorAllocations,
    fields: vendorAllocationFields,
    // Names made only of spaces are refused like empty ones; the amount has no check here.
    check: ({ vendor_name, product_name }) => ({
      vendor_name: !vendor_name.trim() && "Required",
      product_name: !product_name.trim() && "Required",
    }),
  });
