/*
 * A search field for choosing one of a brand's events. Options come from the paged events query,
 * and `find` builds one from an id alone. Both routes give the same kind of option, whose start
 * time is shown as its note.
 */
import { useTranslation } from "react-i18next";
import { fetchEvent } from "@/kernel/events/event-service";
import { getFormat } from "@/kernel/format/useFormat";
import { notedOptions } from "@/kernel/pickers/noted-options";
import { SearchField, type SearchFieldProps, type SearchOption } from "@/kernel/pickers/SearchSelect";
import type { SelectOption } from "@/kit/select/Select";
import { bankingEventsQuery, type BankingEvent } from "./banking-event";
import { optionSourceOf } from "../requests/banking-lists";

interface Option extends SearchOption {
  start?: string;
  endAt?: string;
}

/**
 * An unnamed event reads "#" and its id. The end stands in for a missing start, and an empty
 * timezone is passed as undefined so that it counts as not given.
 */
const toOption = ({ eventId, name, startAt, endAt, timezone }: BankingEvent): Option => ({
  value: eventId,
  label: name || `#${eventId}`,
  start: getFormat().moment(startAt || endAt, { timeZone: timezone || undefined, fallback: "" }),
  endAt,
});

/**
 * Leaves `endAt` out, so whoever receives the chosen option must cope without it.
 */
async function find(eventId: string): Promise<Option> {
  const { displayName, startDate } = await fetchEvent(eventId);
  return {
    value: eventId,
    label: displayName || `#${eventId}`,
    start: getFormat().venueTime(startDate, { fallback: "" }),
  };
}

/**
 * `source` is withheld because the field builds it from the brand. The remaining props are spread
 * last and can replace the label or placeholder.
 */
type Props = Omit<SearchFieldProps<Option>, "source" | "isMulti"> & { brandId: string };

/** The id of the event that money is linked to, or "". */
export function BankingEventField({ brandId, ...field }: Props) {
  const { t } = useTranslation(["banking", "common"]);
  return (
    <SearchField<Option>
      label={t("eventField.label")}
      placeholder={t("eventField.placeholder")}
      noOptionsMessage={t("common:noEventsFoundMatching")}
      source={{ ...optionSourceOf(bankingEventsQuery(brandId), toOption), find }}
      {...notedOptions(({ start }: SelectOption & { start?: string }) => start)}
      {...field}
    />
  );
}
