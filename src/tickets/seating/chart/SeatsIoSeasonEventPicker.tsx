import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Select } from "@/kit/select/Select";
import { MAIN, type SeasonData } from "./chart-service";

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

export function SeatsIoSeasonEventPicker({ seasonData, preselectedSeatsIoId = MAIN, onEventChange }: PickerProps) {
  const { t } = useTranslation("events");
  const startText = useStartText();
  const options = [{ ...seasonData, id: MAIN }, ...seasonData.season_events].map(({ id, name, eventStartsAt }) => ({
    value: id,
    label: seasonData.showSeatsIoCalendarSelector && eventStartsAt ? `${name} (${startText(eventStartsAt)})` : name,
  }));
  return (
    <Select
      id="SeatsIoEventPicker"
      label={t("seatMap.seasonEvent")}
      className="tw:max-w-md"
      options={options}
      value={options.find(({ value }) => value === preselectedSeatsIoId) ?? options[0]}
      onChange={(option) => option && option.value !== preselectedSeatsIoId && onEventChange(option.value)}
    />
  );
}
