import type { BudgetPlanSection } from "./budget";
import type { BudgetLine } from "./budget-lines";

export interface LineGroup {
  /** Remembers whether it is folded. */
  key: string;
  /** The day, the stage or the section; none for the lines that belong to none. */
  of?: string;
  lines: BudgetLine[];
}

/** A group for each name, then one for the lines that `isLeft` finds, where there are names at all. */
const groupsOf = (
  kind: string,
  names: readonly string[],
  lines: readonly BudgetLine[],
  nameOf: (line: BudgetLine) => string | null | undefined,
  isLeft: (line: BudgetLine) => boolean,
): LineGroup[] => [
  ...names.map((name) => ({ key: `${kind}:${name}`, of: name, lines: lines.filter((line) => nameOf(line) === name) })),
  ...(names.length ? [{ key: `${kind}:unassigned`, lines: lines.filter(isLeft) }] : []),
];

/** Lines on a day that isn't the event's are in no group: they are another edition's. */
export const linesByDay = (lines: readonly BudgetLine[], days: readonly string[]): LineGroup[] =>
  groupsOf(
    "day",
    days,
    lines,
    ({ eventDate }) => eventDate,
    ({ eventDate }) => !eventDate,
  );

export const linesByStage = (lines: readonly BudgetLine[], stages: readonly { id: string }[]): LineGroup[] => {
  const ids = stages.map(({ id }) => id);
  const isElsewhere = ({ stageId }: BudgetLine) => !stageId || !ids.includes(stageId);
  return groupsOf("stage", ids, lines, ({ stageId }) => stageId, isElsewhere);
};

export const linesBySection = (
  lines: readonly BudgetLine[],
  sections: readonly Pick<BudgetPlanSection, "key">[],
): LineGroup[] => {
  const keys = sections.map(({ key }) => key);
  const groups = groupsOf(
    "section",
    keys,
    lines,
    ({ category }) => category,
    ({ category }) => !keys.includes(category),
  );
  return groups.filter(({ of, lines: own }) => of || own.length);
};
