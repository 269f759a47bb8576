/*
 * A field for a time of day, typed or picked from a list. The text value is turned into minutes
 * for the field and the list, and both ways of choosing go back through `pick` as text such as
 * "18:30". Typed text that can't be read leaves the value alone and returns a message instead.
 */
import { Clock } from "lucide-react";
import { useTranslation } from "react-i18next";
import { DAY, readTypedTime, timeWriter } from "./date-texts";
import { asClockText } from "./date-values";
import { PickerField, type PickerFieldProps } from "./PickerField";
import { TimeList } from "./TimeList";

interface TimePickerProps extends PickerFieldProps {
  /** "18:30", with or without seconds. */
  value?: string | null;
  /** Receives "18:30", and "" when cleared. */
  onChange: (time: string) => void;
  /** When it starts, for the end of something: "5:00" typed after "09:30" is in the afternoon. */
  start?: string | null;
}

/**
 * Seconds are ignored, as the pattern is open at its end: "18:30:00" is 18 * 60 + 30 = 1110. Empty
 * or unmatched text is null, which is not the same as 0, midnight.
 */
function minutesOf(time: string | null | undefined): number | null {
  const match = /^(\d\d?):(\d\d)/.exec(time ?? "");
  return match && Number(match[1]) * 60 + Number(match[2]);
}

export function TimePicker({ value, onChange, start, placeholder, ...rest }: TimePickerProps) {
  const { t, i18n } = useTranslation();
  const locale = i18n.language;
  const chosen = minutesOf(value);
  const pick = (minutes: number) => onChange(asClockText(minutes));
  const pickTyped = (typed: string) => {
    // The last argument is passed even without a start, since its presence says that the time has
    // no date beside it. "24:00" is read as a whole `DAY`, which the remainder below turns into
    // "00:00".
    const minutes = readTypedTime(typed, chosen, locale, { start: minutesOf(start) });
    if (minutes === null) return t("datePicker.unreadableTime", { typed });
    pick(minutes % DAY);
    return undefined;
  };

  return (
    <PickerField
      {...rest}
      placeholder={placeholder ?? t("datePicker.timePlaceholder")}
      text={chosen === null ? "" : timeWriter(locale)(chosen)}
      icon={<Clock aria-hidden size={16} />}
      popupLabel={t("time")}
      onTyped={pickTyped}
      onClear={() => onChange("")}
    >
      {(close) => (
        <TimeList
          className="tw:h-60 tw:w-32"
          chosen={chosen}
          locale={locale}
          onPick={(minutes) => {
            pick(minutes);
            close();
          }}
        />
      )}
    </PickerField>
  );
}
