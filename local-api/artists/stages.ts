/*
 * Defines an event's stages, with their seeded rows and the routes to edit them; sessions and the
 * programme refer to these rows.
 */
import type { Api } from "../api.ts";
import { addCollection, noNumber, noText, workspaceTable } from "../workspace/collection.ts";
import { seedStages } from "./seed.ts";

export const stageFields = {
  name: "",
  capacity: 0,
  color: "#bbbff4",
  min_changeover_minutes: noNumber,
  opens_at: noText,
  /** One before the opening is on the next morning. */
  closes_at: noText,
  closed_days: [] as string[],
};

export const stages = workspaceTable(stageFields, seedStages);

export const addStageRoutes = (api: Api) =>
  addCollection(api, {
    path: "stages",
    kind: "stage",
    section: "stages",
    table: stages,
    fields: stageFields,
    // Written as a negation so that NaN fails too; the default of 0 fails as well, so a capacity
    // has to be given.
    check: ({ name, capacity }) => ({
      name: !name.trim() && "Required",
      capacity: !(capacity > 0) && "Must be above 0",
    }),
  });
