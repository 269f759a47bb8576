/*
 * Checks which actions an equipment order allows in each state. A row gives just the fields that
 * matter to it and `parse` fills in the rest. The allowed names are compared as one string, so the
 * order of the keys that `equipmentOrderActions` returns counts too.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { EquipmentOrder, equipmentOrderActions } from "./equipment";

/**
 * Named as the API sends it: `parse` turns `still_out` into `stillOut`.
 */
const out = { id: 1, item_name: "Radio", quantity: 4, still_out: 2 };

test.each([
  ["a request", {}, "approve decline cancel"],
  ["a request that somebody else must agree to", { approval: { status: "pending" } }, "decline cancel"],
  ["a paid request", { invoice: { status: "paid" } }, "approve decline"],
  ["an approved order", { status: "approved", total_cents: 500 }, "cancel handOut raiseInvoice"],
  ["a free one", { status: "approved" }, "cancel handOut"],
  [
    "one with an invoice to send",
    { status: "approved", total_cents: 5, invoice: { status: "draft" } },
    "cancel handOut sendInvoice",
  ],
  [
    "one whose invoice was cancelled",
    { status: "approved", total_cents: 5, invoice: { status: "void" } },
    "cancel handOut raiseInvoice",
  ],
  [
    "one whose invoice is being made",
    { status: "approved", total_cents: 5, invoice_in_progress: true },
    "cancel handOut",
  ],
  ["what is out", { status: "approved", handed_out_at: "2026-07-01 10:00:00", lines: [out] }, "takeBack"],
  ["what is back", { status: "approved", handed_out_at: "2026-07-01 10:00:00", lines: [{ ...out, still_out: 0 }] }, ""],
  ["a declined order", { status: "declined", total_cents: 500 }, ""],
])("%s allows: %s", (_, given, allowed) => {
  // A row without a status becomes "requested" here, through the fallback in `EquipmentOrder`; the
  // first three rows rely on that.
  const actions = Object.entries(equipmentOrderActions(parse(EquipmentOrder, { id: 1, ...given })));
  expect(actions.flatMap(([name, isAllowed]) => (isAllowed ? [name] : [])).join(" ")).toBe(allowed);
});
