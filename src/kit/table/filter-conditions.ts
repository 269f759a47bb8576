type Joined = { isNot: boolean; isAnd: boolean; isNested?: boolean };

/** Each condition with those nested below it. */
function groupsOf<Condition extends Joined>(conditions: readonly Condition[]) {
  const groups: [Condition, ...Condition[]][] = [];
  for (const condition of conditions)
    if (condition.isNested && groups.length) groups.at(-1)?.push(condition);
    else groups.push([condition]);
  return groups;
}

/** Cuts a list before each "or". */
function splitAtOr<Part>(parts: Part[], isAnd: (part: Part) => boolean): Part[][] {
  const runs: Part[][] = [[]];
  for (const [at, part] of parts.entries()) {
    if (at > 0 && !isAnd(part)) runs.push([]);
    runs.at(-1)?.push(part);
  }
  return runs;
}

/** The same conditions without brackets: a row passes when all of one list hold. "And" binds closer than "or". */
export const alternativesOf = <Condition extends Joined>(conditions: readonly Condition[]): Condition[][] =>
  splitAtOr(groupsOf(conditions), ([first]) => first.isAnd).flatMap((groups) =>
    groups
      .map((group) => splitAtOr(group, ({ isAnd }) => isAnd))
      .reduce((before, choices) => before.flatMap((all) => choices.map((more) => [...all, ...more])), [[]]),
  );

/** The test that `FilterConditionBuilder`'s conditions describe; without any, all pass. */
export function conditionsTest<Condition extends Joined, Row>(
  conditions: readonly Condition[],
  holds: (condition: Condition, row: Row) => boolean,
): (row: Row) => boolean {
  const alternatives = alternativesOf(conditions);
  return (row) => alternatives.some((all) => all.every((condition) => holds(condition, row) !== condition.isNot));
}

/** Where the first of a group goes, the next one takes its place, so that the rest stay a group of their own. */
export const keepConditions = <Condition extends Joined>(
  conditions: readonly Condition[],
  keeps: (condition: Condition) => boolean,
): Condition[] =>
  groupsOf(conditions).flatMap((group) =>
    group.filter(keeps).map((one, at) => (at ? one : { ...one, isAnd: group[0].isAnd, isNested: undefined })),
  );
