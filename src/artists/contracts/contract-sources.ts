import { flag, id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { contractsPath } from "../contracts";

/** Somebody whom a contract can be made with. */
const ContractParty = record({
  id,
  /** The kind of contract that they get. */
  kind: text,
  name: text,
  email: optional(text),
  feeCents: optional(number),
  currency: text,
  hasContract: flag,
  /** Where what was agreed isn't what a template usually says. */
  differences: list(record({ templateId: id, title: text, usual: text, agreed: text })),
});
export type ContractParty = Infer<typeof ContractParty>;

const parties = list(ContractParty);

const ContractSources = record({
  offers: parties,
  performers: parties,
  traders: parties,
  suppliers: parties,
  templates: list(record({ id, name: text, kind: text })),
});
export type ContractSources = Infer<typeof ContractSources>;

export const contractSourcesQuery = (eventId: string) => ({
  ...recordQuery({ path: `${contractsPath(eventId)}/sources`, of: ContractSources }),
  // A colleague may add somebody, or make their contract, while one chooses.
  meta: { follows: ["contract", "offer", "talent_booking", "sales_vendor", "organisation"] },
});

/** What one contract can start from, in the order of the choice. */
export const SOURCES = { offer: "offers", performer: "performers", trader: "traders", supplier: "suppliers" } as const;
export type Source = keyof typeof SOURCES;
