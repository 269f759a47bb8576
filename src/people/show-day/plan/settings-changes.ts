/*
 * Compares edited order rules with the stored settings and stages and returns only what needs
 * saving. Both sides pass through rulesOf, so other stage fields never count as a change.
 */
import type { StageRecord } from "@/artists/stages";
import type { OrderSettings } from "../running-order";

type EventRules = Omit<OrderSettings, "version">;
type StageRules = Pick<StageRecord, "minChangeoverMinutes" | "opensAt" | "closesAt" | "closedDays">;

export interface OrderRules extends EventRules {
  version: number;
  stages: StageRecord[];
}

/**
 * Makes the order of closed days irrelevant to the comparison: "b, a" equals "a, b". toSorted
 * copies, so the record's own array stays as it was.
 */
const sorted = (days: string[]) => days.toSorted();
const rulesOf = ({ minChangeoverMinutes, opensAt, closesAt, closedDays }: StageRecord): StageRules => ({
  minChangeoverMinutes,
  opensAt,
  closesAt,
  closedDays: sorted(closedDays),
});

/** What has to be saved: of the event the fields that differ, and of each stage that differs all its rules. */
export function settingsChanges(settings: OrderSettings, stages: StageRecord[], rules: OrderRules) {
  const { minChangeoverMinutes, actTurnaroundMinutes, arrivalBufferMinutes } = rules;
  const input = Object.fromEntries(
    Object.entries({ minChangeoverMinutes, actTurnaroundMinutes, arrivalBufferMinutes }).filter(
      ([name, value]) => settings[name as keyof EventRules] !== value,
    ),
  ) as Partial<EventRules>;
  // With no differing field, settings is undefined rather than an empty input. The version sent is
  // that of the stored settings, not the one in rules.
  return {
    settings: Object.keys(input).length ? { input, version: settings.version } : undefined,
    stages: stages.flatMap((stage) => {
      const edited = rules.stages.find(({ id }) => id === stage.id);
      // Comparing as text works because rulesOf writes its keys in a fixed order. A stage absent
      // from the edited rules is skipped.
      if (!edited || JSON.stringify(rulesOf(edited)) === JSON.stringify(rulesOf(stage))) return [];
      return [{ stage, values: rulesOf(edited) }];
    }),
  };
}
