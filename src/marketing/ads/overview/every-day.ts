const DAY = 86_400_000;

interface Day {
  key: string;
  spendCents: number | null;
  revenueCents: number | null;
}

/** The platform reports only the days on which something happened; a chart needs the quiet ones between them too. */
export function withEveryDay(reported: Day[]): Day[] {
  return reported.flatMap((day, at) => {
    const from = Date.parse(day.key);
    const quiet = (Date.parse(reported[at + 1]?.key ?? "") - from) / DAY - 1;
    const keyAfter = (days: number) => new Date(from + days * DAY).toISOString().slice(0, 10);
    return [
      day,
      ...Array.from({ length: quiet }, (_, n) => ({ key: keyAfter(n + 1), spendCents: 0, revenueCents: 0 })),
    ];
  });
}
