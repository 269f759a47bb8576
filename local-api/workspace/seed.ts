import type { Seed } from "./collection.ts";
import type { moduleItemFields } from "./module-items.ts";
import type { noteFields } from "./notes.ts";
import type { taskFields } from "./tasks.ts";

export const seedTasks: Seed<typeof taskFields> = () => [];
export const seedNotes: Seed<typeof noteFields> = () => [];
export const seedModuleItems: Seed<typeof moduleItemFields> = () => [];
