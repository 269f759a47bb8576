import { sentences } from "@/kit/values/sentences";
import { useSectionLabels } from "@/workspace/useSectionLabels";

type Text = string | null | undefined;

const CLOCK = { hour: "2-digit", minute: "2-digit" } as const;

/** What became of a block of meeting times. */
export interface AddedTimes {
  added: number;
  /** Those that were there already. */
  kept: number;
  overlapping?: number;
}

/** The texts about meetings and live Q&A, with times by the clocks at the event. */
export function useNetworkingLabels(timezone?: string) {
  const labels = useSectionLabels("eventNetworking");
  const { t, format } = labels;

  // On the device's clock where the zone is none.
  const write = (moment: Text, fields: Intl.DateTimeFormatOptions) =>
    format.moment(moment, {
      ...fields,
      timeZone: timezone || undefined,
      fallback: format.moment(moment, { ...fields, fallback: "" }),
    });
  const timeLabel = (moment: Text) => write(moment, CLOCK);

  return {
    ...labels,
    timeLabel,
    dayOf: (moment: Text) => write(moment, { weekday: "long", day: "numeric", month: "long" }),
    whenLabel: (start: Text, end: Text) =>
      start
        ? t("time.when", {
            day: write(start, { weekday: "short", day: "numeric", month: "short" }),
            from: timeLabel(start),
            to: timeLabel(end),
          })
        : t("time.noTime"),
    countLabel: (count: number) => format.number(count),
    timesAddedText({ added, kept, overlapping = 0 }: AddedTimes): string {
      const outcome =
        added > 0 ? t("times.added", { count: added }) : kept > 0 ? t("times.keptAll", { count: kept }) : "";
      return sentences(outcome, overlapping > 0 && t("times.overlapping", { count: overlapping }));
    },
  };
}
