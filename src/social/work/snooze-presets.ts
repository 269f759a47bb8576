const HOURS_3 = 3 * 3600 * 1000;

/** Nine in the morning on the user's own clock, whatever happens to the clocks in between. */
const morningAfter = (days: number) => (now: Date) =>
  new Date(now.getFullYear(), now.getMonth(), now.getDate() + days, 9);

export const SNOOZE_PRESETS = {
  laterToday: (now: Date) => new Date(now.getTime() + HOURS_3),
  tomorrow: morningAfter(1),
  threeDays: morningAfter(3),
  nextWeek: morningAfter(7),
};
