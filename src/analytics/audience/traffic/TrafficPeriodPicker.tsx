/*
 * Holds the chosen period of a traffic report and draws the control that changes it.
 * `useTrafficPeriod` turns the address value into `days` for a query and `picker` for the control,
 * so both come from the same value and the same idea of today. `UpdatedAt` stands apart and shows
 * when a report was computed.
 */
import { useTranslation } from "react-i18next";
import { dayAt } from "@/kernel/events/event-time";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { asDayText } from "@/kit/date-picker/date-values";
import { isPeriodPreset, periodDays } from "@/kit/date-picker/period";
import { PeriodPicker } from "@/kit/date-picker/PeriodPicker";

const PRESETS = ["allTime", "today", "last7Days", "last30Days", "last90Days"] as const;

/** The period of a traffic report, kept in the address under `name`. Its days are the event's, not the viewer's. */
export function useTrafficPeriod(name = "period") {
  const { timezone } = useOpenEvent();
  const { filters, setFilters } = useListAddress({ filters: { [name]: "allTime" } }).controls;
  // Midnight is written without a zone, so the browser reads it as local time and the date's local
  // fields match the event's day. A bare "2024-05-03" would be read as UTC and turn into 2 May for
  // a viewer in America.
  const today = new Date(`${dayAt(timezone)}T00:00`);
  const value = filters[name]!;
  const { from, to } = periodDays(value, today);
  const onChange = (period: string) => setFilters({ [name]: period });
  return {
    days: { date_from: from, date_to: to },
    picker: { value, onChange, today },
    // Builds a period of the viewer's own, from the given day up to the event's today, such as
    // "2024-05-03..2024-06-10".
    showFrom: (day: string) => onChange(`${day}..${asDayText(today)}`),
  };
}

type TrafficPeriodPickerProps = ReturnType<typeof useTrafficPeriod>["picker"] & { walkthroughId?: string };

export function TrafficPeriodPicker({ walkthroughId, ...picker }: TrafficPeriodPickerProps) {
  const { t } = useTranslation(["trafficCampaigns", "common"]);
  const { value, today } = picker;
  // True for address text that is neither a preset nor a readable range, such as "abc". The line
  // below the picker then tells the viewer that all time is shown.
  const hasNoDays = !isPeriodPreset(value) && !periodDays(value, today).from;
  return (
    <div data-walkthrough={walkthroughId} className="tw:max-sm:w-full">
      <PeriodPicker {...picker} presets={PRESETS} maxDate={today} label={t("period.label")} />
      <output className="tw:mt-1 tw:block tw:text-sm tw:text-ink-soft tw:empty:hidden">
        {hasNoDays && t("period.showing", { period: t("common:datePresets.allTime") })}
      </output>
    </div>
  );
}

/**
 * The `output` element is rendered even without a moment and hidden while empty. It is a live
 * region, so a screen reader can announce the time when it arrives.
 */
export function UpdatedAt({ moment }: { moment?: string }) {
  const { t } = useTranslation("trafficCampaigns");
  const format = useFormat();
  return (
    <output className="tw:text-sm tw:text-ink-faint tw:empty:hidden tw:sm:ml-auto">
      {moment && t("updatedAt", { time: format.moment(moment) })}
    </output>
  );
}
