/*
 * Gives starting rows for the notes, the module items and the setups of the workspace. The notes
 * and items belong to event 101 and are about one act or about the production as a whole. A call
 * builds its list anew, so two callers don't share a row that one of them may change.
 */
import type { Seed } from "./collection.ts";
import type { moduleItemFields } from "./module-items.ts";
import type { noteFields } from "./notes.ts";
import type { SetupRow } from "./overview.ts";

/**
 * The act goes into subject_id as text: ofAct(2, 4) gives id "2" and subject_id "4". Ids have to
 * differ within one list, while notes and items may use the same ones.
 */
const ofAct = (id: number, act: number) => ({
  id: String(id),
  eventId: "101",
  subject_kind: "artist",
  subject_id: String(act),
});

export const seedNotes: Seed<typeof noteFields> = () => [
  {
    ...ofAct(1, 1),
    module: "technical",
    body: "Their own engineer mixes the front of house. Ours stays on monitors.",
    created_by_customer_id: 21,
    updated_by_customer_id: 21,
  },
  { ...ofAct(2, 4), body: "Sings without a band this time.", created_by_customer_id: 1, updated_by_customer_id: 1 },
  {
    id: "3",
    eventId: "101",
    subject_kind: "production",
    body: "The yard takes one lorry at a time. Everybody books a slot.",
    created_by_customer_id: 21,
    updated_by_customer_id: 21,
  },
];

/**
 * Rows about the production leave out subject_id, as there is no act to name.
 */
export const seedModuleItems: Seed<typeof moduleItemFields> = () => [
  { ...ofAct(1, 1), name: "Bass amplifier, 8 × 10", quantity: 1, status: "done" },
  { ...ofAct(2, 1), name: "Vocal microphone", quantity: 4, alternative: "Any dynamic microphone" },
  { ...ofAct(3, 1), name: "Riser, 2 × 2 m", quantity: 1 },
  { ...ofAct(4, 1), module: "hospitality", name: "Black towel", quantity: 8 },
  { id: "5", eventId: "101", subject_kind: "production", name: "Radio with headset", quantity: 12, status: "done" },
  { id: "6", eventId: "101", subject_kind: "production", name: "Cable ramp, 1 m", quantity: 30 },
];

/** The other events' workspaces are not set up yet. */
export const seedSetups = (): SetupRow[] =>
  ["101", "108"].map((id) => ({
    id,
    onboarding_status: "completed",
    goals: [],
    shown_sections: [],
    hidden_sections: [],
    version: 1,
  }));
