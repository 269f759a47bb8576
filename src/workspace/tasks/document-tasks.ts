/*
 * Derives proposed tasks from what was read in an artist's document. Requirements among its points
 * become tasks to stock or source something; the document's module and name then add fixed
 * follow-up tasks for contracts and riders. Nothing is stored here, the caller gets a plain list.
 */
import type { EmModule } from "../modules";
import type { Subject } from "../subject";

/** What Orin has read in a document. */
export interface ReadDocument {
  id: string;
  name: string;
  module?: EmModule | null;
  subject: Subject;
  points: { type: string; item?: string | null; category?: string | null; quantity?: number | null }[];
}

interface ProposedTask {
  module: EmModule;
  title: string;
  priority: string;
}

/**
 * Cuts from the last dot on: "Rider.v2.pdf" becomes "Rider.v2", and a name without a dot stays
 * whole.
 */
export const documentLabel = ({ name }: Pick<ReadDocument, "name">): string => name.replace(/\.[^.]*$/, "");

/** The work that follows from an artist's document. */
export function tasksInDocument({ name, module, subject, points }: ReadDocument): ProposedTask[] {
  if (subject.type !== "artist") return [];
  const proposed: ProposedTask[] = points
    .filter(({ type, item }) => type === "requirement" && item)
    .map(({ item, category, quantity }) => {
      // The two stocked categories double as module names, so the task's module can be taken
      // straight from `category`; anything else, a missing category included, goes to "technical".
      const isStocked = category === "hospitality" || category === "catering";
      // A quantity of 4 gives "4× "; null, 0 or a negative one gives no prefix.
      const amount = quantity && quantity > 0 ? `${quantity}× ` : "";
      return {
        module: isStocked ? category : "technical",
        title: `${isStocked ? "Stock" : "Source"}: ${amount}${item}`,
        priority: "high",
      };
    });
  // Here the name counts whatever the module is, while the rider rule below looks at the name only
  // if no module is set. A document can meet both and gets the tasks of both.
  if (module === "finance" || /contract|agreement/i.test(name))
    proposed.push(
      { module: "finance", title: "Counter-sign contract and file with brand finance", priority: "urgent" },
      { module: "finance", title: "Schedule deposit transfer per contract terms", priority: "high" },
    );
  if (module === "hospitality" || (!module && /rider/i.test(name)))
    proposed.push({
      module: "travelAndAccommodation",
      title: "Collect passport / dietary forms from artist's tour manager",
      priority: "medium",
    });
  return proposed;
}
