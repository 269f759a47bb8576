type Joined = { isNot: boolean; isAnd: boolean };

/** The test that `FilterConditionBuilder`'s conditions describe. "And" binds closer than "or"; without any, all pass. */
export function conditionsTest<Condition extends Joined, Row>(
  conditions: readonly Condition[],
  holds: (condition: Condition, row: Row) => boolean,
): (row: Row) => boolean {
  const alternatives: Condition[][] = [[]];
  for (const [at, condition] of conditions.entries()) {
    if (at > 0 && !condition.isAnd) alternatives.push([]);
    alternatives.at(-1)?.push(condition);
  }
  return (row) => alternatives.some((all) => all.every((condition) => holds(condition, row) !== condition.isNot));
}
