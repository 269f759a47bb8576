/*
 * Renders one person of the workload as a list item: the name and totals on one side, a bar for
 * each entry of `byDay` on the other. The figures arrive ready in `person`; the row itself only
 * works out each day's share of `limit` and the colour that goes with it. How minutes and days are
 * worded is left to the two functions that the caller passes in.
 */
import { useTranslation } from "react-i18next";
import { Badge } from "@/kit/badges/Badge";
import { Icon } from "@/kit/icons/Icon";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import { ProgressBar } from "@/kit/status/ProgressBar";
import type { PersonWorkload } from "./workload";

interface WorkloadPersonRowProps {
  person: PersonWorkload;
  /** What a person can work in a day, in minutes. */
  limit: number;
  duration: (minutes: number) => string;
  weekday: (day: string) => string;
}

/** How much falls on one person, day by day. */
export function WorkloadPersonRow({ person, limit, duration, weekday }: WorkloadPersonRowProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "workload" });
  // `overloaded` comes with the data and isn't worked out from `limit`, so the badge and the red
  // bars agree only while both rest on the same limit.
  const { name, overloaded, unestimatedTasks, undatedMinutes, shiftCount } = person;
  // A count of 0 gives `false`, which the filter drops. With 2 tasks lacking an estimate and 0
  // undated minutes, one part remains and no separator shows.
  const open = [
    unestimatedTasks > 0 && t("noEstimate", { tasks: unestimatedTasks }),
    undatedMinutes > 0 && t("undated", { time: duration(undatedMinutes) }),
  ].filter(Boolean);
  return (
    <li className="tw:grid tw:gap-x-6 tw:gap-y-3 tw:py-4 tw:md:grid-cols-[minmax(200px,1fr)_2fr]">
      <div className="tw:min-w-0">
        <p className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
          <strong className="tw:font-medium">{name}</strong>
          {overloaded && <Badge size="small" variant="danger" iconName="warning" text={t("overloaded")} />}
        </p>
        <p className="tw:text-sm tw:text-ink-soft">
          {t("totals", { tasks: duration(person.taskMinutes), shifts: duration(person.shiftMinutes) })}
        </p>
        {open.length > 0 && <p className="tw:text-sm tw:text-ink-soft">{open.join(" · ")}</p>}
        {shiftCount > 0 && (
          <p className="tw:flex tw:items-center tw:gap-1 tw:text-sm tw:text-ink-soft">
            <Icon name="clock-2" size={14} />
            {t("shifts", { shifts: shiftCount })}
          </p>
        )}
      </div>
      <ul aria-label={t("byDay", { name })} className="tw:grid tw:min-w-0 tw:grid-cols-7 tw:items-end tw:gap-2">
        {person.byDay.map(({ date, totalMinutes }) => {
          // Serves as tooltip and as the bar's label. With a limit of 240, 300 minutes give 125
          // and the danger tone, while exactly 240 give 100 and stay peach.
          const told = t("dayTotal", { time: duration(totalMinutes) });
          return (
            <li key={date} className="tw:min-w-0">
              <OverlayTrigger tooltip={told}>
                <span className="tw:block">
                  <ProgressBar
                    value={Math.round((totalMinutes / limit) * 100)}
                    tone={totalMinutes > limit ? "danger" : "peach"}
                    hasDotAtZero={false}
                    ariaLabel={told}
                  />
                  <span className="tw:mt-1 tw:block tw:text-center tw:text-xs tw:text-ink-soft">{weekday(date)}</span>
                </span>
              </OverlayTrigger>
            </li>
          );
        })}
      </ul>
    </li>
  );
}
