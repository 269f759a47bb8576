import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Select } from "@/kit/select/Select";
import { MAIN, type SeasonData, type SeasonEvent } from "./chart-service";

interface PickerProps {
  seasonData: SeasonData;
  preselectedSeatsIoId?: string;
  onEventChange: (id: string) => void;
}

const START = { day: "numeric", month: "short", year: "numeric", hour: "numeric", minute: "2-digit" } as const;

/** Writes the start of a season or of its day, which is a wall clock's; one that can't be read stays as it is. */
export function useStartText() {
  const format = useFormat();
  return (start: string) => {
    const wallClock = start.replace(" ", "T").replace("Z", "");
    return Number.isNaN(Date.parse(wallClock)) ? start : format.venueTime(wallClock, START);
  };
}

/** "Second night (30 Jan 2027, 19:00)" */
export function useNightName() {
  const startText = useStartText();
  return ({ name, eventStartsAt }: Pick<SeasonEvent, "name" | "eventStartsAt">) =>
    eventStartsAt ? `${name} (${startText(eventStartsAt)})` : name;
}

/** Names what is done with the night that was chosen for it, or with the season for all nights: "Stalls-F-3 · All nights". */
export function useForNight(seasonData: SeasonData | null | undefined, activeId = MAIN) {
  const nightName = useNightName();
  return (what: string, nightId = activeId) => {
    const night = seasonData?.season_events.find(({ id }) => id === nightId);
    // A night that has been deleted since isn't all of them.
    const when = nightId === MAIN ? seasonData?.name : night && nightName(night);
    return [what, when].filter(Boolean).join(" · ");
  };
}

export function SeatsIoSeasonEventPicker({ seasonData, preselectedSeatsIoId = MAIN, onEventChange }: PickerProps) {
  const { t } = useTranslation("events");
  const nightName = useNightName();
  const options = [{ ...seasonData, id: MAIN }, ...seasonData.season_events].map((night) => ({
    value: night.id,
    label: seasonData.showSeatsIoCalendarSelector ? nightName(night) : night.name,
  }));
  return (
    <div className="tw:flex tw:flex-col tw:gap-1">
      <Select
        id="SeatsIoEventPicker"
        label={t("seatMap.seasonEvent")}
        className="tw:max-w-md"
        options={options}
        value={options.find(({ value }) => value === preselectedSeatsIoId) ?? options[0]}
        onChange={(option) => option && option.value !== preselectedSeatsIoId && onEventChange(option.value)}
      />
      {preselectedSeatsIoId === MAIN && <p className="tw:text-sm tw:text-ink-soft">{t("seatMap.everyNight")}</p>}
    </div>
  );
}
