type Id = string | number;

export interface BudgetItem {
  id: Id;
  sectionId: Id;
  name: string;
  /** The item's name again, so that the sheet reads rows of both kinds alike. */
  sectionName: string;
  type: "expense" | "revenue";
  cost: string;
  /** The event's, unless it says otherwise. */
  costCurrency?: string | null;
  category: string;
  responsibleUsers: string[] | null;
  description?: string | null;
  customerId?: Id | null;
  isApproved?: boolean;
  completedAt?: string | null;
  createdAt?: string;
}

export interface BudgetSection {
  id: Id;
  parentId?: Id | null;
  eventId: Id;
  sectionName: string;
  items: BudgetItem[];
  subsections: BudgetSection[];
  description?: string | null;
  ownerId?: Id | null;
  type?: string;
  completedAt?: string | null;
  createdAt?: string;
}

export type BudgetChange =
  | { addItem: BudgetItem }
  | { changeItem: BudgetItem }
  | { removeItem: Id }
  | { addSection: BudgetSection }
  | { rename: string }
  | "remove";

// The API gives ids now as numbers, now as text.
const isSame = (one: Id, other: Id): boolean => String(one) === String(other);

function changed(section: BudgetSection, change: Exclude<BudgetChange, "remove">): BudgetSection {
  const { items, subsections } = section;
  if ("rename" in change) return { ...section, sectionName: change.rename };
  if ("addSection" in change) return { ...section, subsections: [...subsections, change.addSection] };
  if ("addItem" in change) return { ...section, items: [...items, change.addItem] };
  if ("removeItem" in change) return { ...section, items: items.filter(({ id }) => !isSame(id, change.removeItem)) };
  const { id, name, cost, type, category, responsibleUsers } = change.changeItem;
  const edited = { name, cost, type, category, responsibleUsers };
  return { ...section, items: items.map((item) => (isSame(item.id, id) ? { ...item, ...edited } : item)) };
}

/** A copy of the tree with the change made to one section, wherever it sits. */
export function updateBudgetTree(
  sections: readonly BudgetSection[],
  sectionId: Id,
  change: BudgetChange,
): BudgetSection[] {
  return sections.flatMap((section) => {
    if (isSame(section.id, sectionId)) return change === "remove" ? [] : [changed(section, change)];
    return [{ ...section, subsections: updateBudgetTree(section.subsections, sectionId, change) }];
  });
}
