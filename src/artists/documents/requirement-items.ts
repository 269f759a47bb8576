/*
 * Turns the facts of the type "requirement" from one document into items still to do, and drops
 * the rest. Nothing in a fact's value is trusted to have the right type: texts fall back to null,
 * a quantity that isn't above 0 to 1, and a category other than hospitality or catering to the
 * technical module.
 */
import type { ExtractedDataPoint } from "@/workspace/field-records";
import type { ModuleItem } from "@/workspace/module-items";
import type { Subject } from "@/workspace/subject";

/**
 * Spaces alone pass as text, so the item is trimmed as well before it counts; its name keeps the
 * spaces around it.
 */
const textIn = (value: unknown) => (typeof value === "string" && value ? value : null);

/** What a document asks for, as items for the lists of those who provide it. */
export const requirementsFromDataPoints = (
  points: readonly Pick<ExtractedDataPoint, "entityType" | "entityValue">[],
  subject: Subject,
  sourceDocumentId: string,
): Omit<ModuleItem, "id" | "version">[] =>
  points.flatMap(({ entityType, entityValue: { item, category, quantity, notes, alternative } }) =>
    entityType === "requirement" && textIn(item)?.trim()
      ? {
          module: category === "hospitality" || category === "catering" ? category : "technical",
          subject,
          name: item as string,
          quantity: typeof quantity === "number" && quantity > 0 ? quantity : 1,
          notes: textIn(notes),
          alternative: textIn(alternative),
          status: "todo",
          sourceDocumentId,
        }
      : [],
  );
