/*
 * Describes stored message templates: the schema their rows are read with, the paged query that
 * lists them for one brand, and the placeholders a body can name. The path is built in one place
 * and the query takes it from there.
 */
import { textOr, texts } from "@/kernel/api/fallback-fields";
import { flag, number, oneOf, optional, record, text, type Infer } from "@/kernel/api/record";
import { pagedQuery } from "@/kernel/cache/queries";
import type { MessageVariable } from "../workflows/flow-describe";

export const TEMPLATE_TYPES = [
  "early_bird",
  "vip",
  "group_discount",
  "last_chance",
  "fomo",
  "influencer",
  "event_update",
] as const;

/** What a message to many fans can name. */
export const MESSAGE_VARIABLES = ["first_name", "username", "event_name", "link"] as const satisfies MessageVariable[];

/** A message that is kept to be sent again. */
export const DmTemplate = record({
  id: number,
  brandId: number,
  platform: textOr("instagram"),
  name: text,
  body: text,
  templateType: oneOf(...TEMPLATE_TYPES),
  variables: texts,
  isActive: flag,
  usageCount: number,
  createdByCustomerId: optional(number),
  createdAt: text,
  updatedAt: text,
});
export type DmTemplate = Infer<typeof DmTemplate>;

export const templatesPath = (brandId: string) => `brand/${brandId}/social/dm-templates`;
export const templatesQuery = (brandId: string) => pagedQuery({ path: templatesPath(brandId), of: DmTemplate });

/**
 * Finds a variable only in its exact form in braces: "Hi {first_name}, see {link} or {city}" gives
 * ["first_name", "link"]. The order is that of MESSAGE_VARIABLES, not of the body, and a variable
 * that is repeated comes back once.
 */
export const variablesIn = (body: string): string[] =>
  MESSAGE_VARIABLES.filter((variable) => body.includes(`{${variable}}`));
