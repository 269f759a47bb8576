/*
 * Keeps a short list of hand-picked periods in browser storage and offers them in a menu beside
 * the period picker. The chosen period itself belongs to the parent: picking a saved one calls
 * `onChange`, and `value` decides whether the save or remove button shows. Storage is the source
 * for the list, and the component's state is a copy that is read again after each change.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { readList } from "@/kernel/api/loose-values";
import { useFormat } from "@/kernel/format/useFormat";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { browserStorage } from "@/kit/browser/stored";
import { isPeriodPreset, periodDays } from "@/kit/date-picker/period";
import { Icon } from "@/kit/icons/Icon";

/**
 * Accepts text that is not a preset's name and from which `periodDays` can read a first day. It
 * guards both the button and the stored list, so a preset can't be saved and damaged entries are
 * dropped on reading.
 */
const isOwnDays = (period: unknown): period is string =>
  typeof period === "string" && !isPeriodPreset(period) && !!periodDays(period).from;

interface SavedPeriodsProps {
  eventId: string;
  value: string;
  onChange: (period: string) => void;
}

/** Days worth coming back to, such as a campaign's week. They are kept in this browser, for each event. */
export function SavedPeriods({ eventId, value, onChange }: SavedPeriodsProps) {
  const { t } = useTranslation("events", { keyPrefix: "traffic.savedDates" });
  const format = useFormat();
  const key = `traffic-periods:${eventId}`;
  const read = () => readList(browserStorage.readJson(key)).filter(isOwnDays);
  // `read` is passed uncalled, so React runs it on the first render and not on later ones. A
  // changed `eventId` alone would not reload the list.
  const [saved, setSaved] = useState(read);
  const isSaved = saved.includes(value);

  // Starts from storage rather than from `saved`, so periods added in another browser tab are
  // kept. The value is taken out before it may be added, which prevents duplicates. With
  // "2024-05-01..2024-05-07" stored, saving "2024-03-04..2024-03-10" puts the March period first,
  // as the sort is by text. Reading back at the end makes the menu show what storage really holds.
  function toggle(): void {
    const others = read().filter((period) => period !== value);
    browserStorage.write(key, JSON.stringify(isSaved ? others : [...others, value].toSorted()));
    setSaved(read());
  }

  return (
    <>
      <RowMenu
        actions={saved.map((period) => {
          const { from, to } = periodDays(period);
          return { label: format.dayRange(from, to), onClick: () => onChange(period) };
        })}
        trigger={
          <Button variant="tertiary" endIcon={<Icon name="caret-down" size={14} />}>
            {t("title")}
          </Button>
        }
      />
      {isOwnDays(value) && (
        <Button variant="ghost" onClick={toggle}>
          {t(isSaved ? "remove" : "save")}
        </Button>
      )}
    </>
  );
}
