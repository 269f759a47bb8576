import { rowKey, strategyQuestion } from "./template";
import type { EventTemplate, RowKind, TemplateAnswers } from "./template";

/** What the organiser changed in a template's rows, kept apart from it so that new answers rebuild the rows around it. */
export interface TemplateEdits {
  overrides: Readonly<Record<string, RowOverride>>;
  /** An addition keeps its place, and so its key, when it is removed. */
  additions: readonly RowAddition[];
}

export interface RowOverride {
  name?: string;
  price?: string;
  quantity?: string;
  /** How many sit at a table. */
  seats?: string;
  removed?: boolean;
}

export interface RowAddition extends RowOverride {
  kind: RowKind;
  name: string;
  /** A ticket that was described without a quantity takes this share of the capacity. */
  capacityShare?: number;
}

export const NO_EDITS: TemplateEdits = { overrides: {}, additions: [] };

const ADDED = "added:";
export const additionKey = (position: number): string => `${ADDED}${position}`;

const FIGURES = ["name", "price", "quantity", "seats"] as const;

export function editTemplateRow(
  edits: TemplateEdits,
  key: string,
  change: RowOverride,
  { keepBlank = false } = {},
): TemplateEdits {
  if (key.startsWith(ADDED)) {
    const position = Number(key.slice(ADDED.length));
    const additions = edits.additions.map((addition, i) =>
      i === position ? editAddition(addition, change) : addition,
    );
    return { ...edits, additions };
  }
  const override = { ...edits.overrides[key] };
  for (const field of FIGURES) {
    const value = change[field];
    if (value === undefined) continue;
    if (value === "" && !keepBlank) delete override[field];
    else override[field] = value;
  }
  if (change.removed) override.removed = true;
  else if (change.removed === false) delete override.removed;
  return { ...edits, overrides: withOverride(edits.overrides, key, override) };
}

function editAddition(addition: RowAddition, change: RowOverride): RowAddition {
  const { removed = addition.removed, ...figures } = change;
  const { removed: _, ...next } = addition;
  for (const field of FIGURES) {
    const value = figures[field];
    if (value !== undefined) next[field] = value;
  }
  return removed ? { ...next, removed } : next;
}

function withOverride(overrides: TemplateEdits["overrides"], key: string, override: RowOverride) {
  const { [key]: _, ...others } = overrides;
  return Object.keys(override).length === 0 ? others : { ...others, [key]: override };
}

/** Another ticket structure starts whole: ticket rows that were removed from the old one come back. */
export function clearRemovalsOnStrategyChange(
  template: EventTemplate,
  previous: TemplateAnswers,
  next: TemplateAnswers,
  edits: TemplateEdits,
): TemplateEdits {
  const strategy = strategyQuestion(template);
  if (!strategy || previous[strategy.id] === next[strategy.id]) return edits;
  const rows = [template.tickets, ...strategy.options.map((option) => option.tickets ?? [])].flat();
  return rows.reduce((cleared, row) => {
    const key = rowKey("tickets", row);
    return cleared.overrides[key]?.removed ? editTemplateRow(cleared, key, { removed: false }) : cleared;
  }, edits);
}
