/*
 * Holds an event's settings for its traders, from the application form to contract terms and
 * emails, and finds the tax rate on their fees. Reading the settings creates them with defaults
 * where an event has none, so callers get a row in either case.
 */
import { taxAt } from "../../banking/bulk-invoices.ts";
import { toIso } from "../../times.ts";
import { noNumber, noText, workspaceTable, type WorkspaceRow } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";

export interface Question {
  id: string;
  label: string;
  kind: string;
  required: boolean;
  options: string[];
}

/**
 * The defaults for a new event. They contain arrays and an object, hence the clone in
 * tradeSettingsOf: without it, events would share and change the same ones.
 */
export const settingFields = {
  application_intro: noText,
  application_questions: [] as Question[],
  fee_tax_mode: "event",
  fee_tax_class_id: noNumber,
  contract_terms: noText,
  email_templates: {} as Record<string, { subject: string; body: string }>,
  series_event_ids: [] as number[],
  directory_default_view: "grid",
  directory_intro: noText,
  directory_show_pitch: true,
};
export type SettingsRow = WorkspaceRow & typeof settingFields;

const tradeSettings = workspaceTable(settingFields, () => [
  {
    id: "1",
    eventId: "101",
    application_intro: "We look for food, drink and gifts that people can't get anywhere else on the quay.",
    contract_terms:
      "Trade from your pitch only, from doors until the last act.\n\nTake your waste with you. Gas bottles stand behind the stall, tied up.",
  },
]);

export function tradeSettingsOf(world: World, eventId: string): SettingsRow {
  const at = toIso(world.now());
  const fresh = { ...structuredClone(settingFields), eventId, version: 1, created_at: at, updated_at: at };
  // The fresh row is stored only if the event has none, so a first read also writes.
  return tradeSettings(world).all((row) => row.eventId === eventId)[0] ?? tradeSettings(world).create(fresh);
}

export const TAX_CLASSES = [
  { id: 1, name: "Standard rate, 20%", rate: 20 },
  { id: 2, name: "No tax", rate: 0 },
];

/** In percent. What traders pay holds it already. */
export function feeTaxOf(world: World, eventId: string, currency: string): number {
  const { fee_tax_mode: mode, fee_tax_class_id: classId } = tradeSettingsOf(world, eventId);
  // Only the mode "class" looks at the chosen class: id 1 gives 20, and no class or an unknown one
  // gives 0. Other modes follow the event's own tax, of which the first rate counts.
  if (mode === "class") return TAX_CLASSES.find(({ id }) => id === classId)?.rate ?? 0;
  return taxAt(world, eventId, currency).tax_class?.rates[0]?.rate ?? 0;
}
