import { HOUR } from "../clock.ts";
import { toApiTime } from "../times.ts";
import type { Seed } from "../workspace/collection.ts";
import type { kitItemFields, kitLoanFields } from "./kit.ts";

const RADIOS = Array.from({ length: 24 }, (_, index) => ({
  name: "Radio",
  tag: `R-${String(index + 1).padStart(3, "0")}`,
  ownership: "hired",
  condition: index === 11 ? "damaged" : "good",
}));

const KIT: Partial<typeof kitItemFields>[] = [
  ...RADIOS,
  { name: "Hi-vis vest", quantity: 60 },
  { name: "Head torch", quantity: 20 },
  { name: "Trestle table", quantity: 30, ownership: "hired" },
  { name: "Extension reel, 25 m", quantity: 12 },
  { name: "Scanner tablet", tag: "TAB-1" },
  { name: "Scanner tablet", tag: "TAB-2" },
  { name: "Yard gate key", tag: "KEY-7" },
  { name: "Pallet truck", tag: "PT-1", ownership: "hired", condition: "not_in_use", notes: "Waits for a new wheel" },
];

export const seedKitItems: Seed<typeof kitItemFields> = () =>
  KIT.map((item, index) => ({ id: String(index + 1), eventId: "101", ...item }));

/** The crew that builds up has the first radios and some vests; one vest has come back. */
export const seedKitLoans: Seed<typeof kitLoanFields> = (world) => {
  const out_at = toApiTime(+world.startedAt - 3 * HOUR);
  const crew = ["Aidan Byrne", "Rosa Lindgren", "Kit Adeyemi", "Paula Wren"];
  return [
    ...crew.map((holder_name, index) => ({
      item_id: index + 1,
      holder_kind: "crew",
      holder_id: index + 1,
      holder_name,
    })),
    { item_id: 25, quantity: 8, returned_quantity: 1, holder_name: "Harbour Haulage" },
  ].map((loan, index) => ({ id: String(index + 1), eventId: "101", out_at, ...loan }));
};
