let changedAt = 0;

/** For each change that this page has sent, whatever became of it. */
export const noteChange = (): void => void (changedAt = Date.now());

/**
 * How long an answer counts as fresh. One from before the user's latest change never does: lists of one area show facts
 * of another, which no change can name.
 */
export const freshFor =
  (ms: number) =>
  ({ state }: { state: { dataUpdatedAt: number } }): number =>
    state.dataUpdatedAt < changedAt ? 0 : ms;
