import type { Seed } from "./collection.ts";
import type { moduleItemFields } from "./module-items.ts";
import type { noteFields } from "./notes.ts";
import type { SetupRow } from "./overview.ts";

export const seedNotes: Seed<typeof noteFields> = () => [];
export const seedModuleItems: Seed<typeof moduleItemFields> = () => [];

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
