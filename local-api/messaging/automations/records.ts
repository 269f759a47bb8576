/*
 * Defines the stored automation and how a recipe becomes one. BLANK_AUTOMATION gives the fields
 * and their types, fromRecipe fills them in, and the table starts with one paused thank-you.
 */
import { table } from "../../table.ts";
import type { Audience } from "../audiences.ts";
import type { Channel } from "../records.ts";
import { recipeOf } from "./recipes.ts";

/**
 * Also the list of fields that the routes accept, so a field added here can be set over the API.
 */
export const BLANK_AUTOMATION = {
  recipe: "",
  name: "",
  status: "paused",
  channel: "email" as Channel,
  event_id: null as string | null,
  series_id: null as string | null,
  offset_minutes: null as number | null,
  threshold_percent: null as number | null,
  audience: { type: "" } as Audience,
  subject: "",
  preheader: "",
  body: "",
  sms_body: "",
  design_document: null as object | null,
  design_id: null as string | null,
};

export type AutomationRow = typeof BLANK_AUTOMATION & {
  id: string;
  brandId: string;
  version: number;
  updatedBy?: string;
};

/** An automation just as its recipe has it. */
export function fromRecipe(key: string): typeof BLANK_AUTOMATION {
  const recipe = recipeOf(key);
  if (!recipe) throw new Error(`There is no recipe ${key}.`);
  // Null, not undefined, for what a recipe leaves out, so that rows compare equal field by field.
  // The audience is the recipe's own object: replace it, don't change it in place.
  const { channel, audience, offset_minutes = null, threshold_percent = null, starter_copy: copy } = recipe;
  return {
    ...BLANK_AUTOMATION,
    ...copy.email,
    ...copy.sms,
    status: "active",
    recipe: key,
    channel,
    audience,
    offset_minutes,
    threshold_percent,
  };
}

export const automations = table<AutomationRow>(() => [
  { ...fromRecipe("thank_you"), id: "1", brandId: "10", version: 1, status: "paused" },
]);
