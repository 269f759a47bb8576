/*
 * Defines what is read of each of Orin's tools and how an event's list of them is queried.
 */
import { trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { id, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";

const OrinTool = record({
  slug: id,
  name: text,
  description: text,
  /** "asks_first" or "reads_only" */
  access: text,
  enabled: trueUnlessDenied,
});
/** Something that Orin can do when she is asked. */
export type OrinTool = Infer<typeof OrinTool>;

/**
 * Exported because ToolRow builds its patch requests on it and refreshes by it.
 */
export const toolsPath = (brandId: string, eventId: string): string => `brand/${brandId}/event/${eventId}/tools`;

export const toolsQuery = (brandId: string, eventId: string) =>
  listQuery({ path: toolsPath(brandId, eventId), of: OrinTool });
