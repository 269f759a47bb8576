import { useTranslation } from "react-i18next";
import type { SelectOption } from "@/kit/select/Select";
import type { Event } from "../events/event";
import { EventService, fetchEvent } from "../events/event-service";
import { useFormat } from "../format/useFormat";
import {
  SearchField,
  SearchSelect,
  type OptionSource,
  type SearchFieldProps,
  type SearchSelectProps,
} from "./SearchSelect";

const PAGE_SIZE = 25;

export interface EventOption {
  value: string;
  label: string;
  event: Event;
}

const toOption = (event: Event): EventOption => ({
  value: event.id,
  label: event.displayName || `#${event.id}`,
  event,
});

const eventSource = (brands: string): OptionSource<EventOption> => ({
  key: ["events", "picker", brands],
  async search(text, { offset }) {
    const asked = { brands: brands || undefined, search_query: text || undefined, compact: "event-list" };
    const { events, pagination } = await EventService.listEvents({ ...asked, offset, limit: PAGE_SIZE });
    return { options: events.map(toOption), hasMore: offset + events.length < pagination.total };
  },
  find: async (id) => toOption(await fetchEvent(id)),
});

/** The events of one brand or of several; without it, all that the user may see. */
type OfBrands<Props> = Props extends unknown ? Omit<Props, "source"> & { brandId?: string | readonly string[] } : never;

function useEventSelect(brandId: string | readonly string[] = "") {
  const { t } = useTranslation();
  const format = useFormat();
  return {
    source: eventSource(String(brandId)),
    noOptionsMessage: t("noEventsFoundMatching"),
    // Many events share their name.
    formatOptionLabel: ({ label, event }: SelectOption & { event?: Event }) => (
      <span className="tw:flex tw:min-w-0 tw:items-baseline tw:gap-2">
        <span className="tw:truncate">{label}</span>{" "}
        <span className="tw:shrink-0 tw:text-sm tw:text-ink-soft">
          {format.venueDay(event?.startDate, { fallback: "" })}
        </span>
      </span>
    ),
  };
}

export function EventPicker({ brandId, ...select }: OfBrands<SearchSelectProps<EventOption>>) {
  return <SearchSelect {...useEventSelect(brandId)} {...select} />;
}

export function EventField({ brandId, ...field }: OfBrands<SearchFieldProps<EventOption>>) {
  return <SearchField {...useEventSelect(brandId)} {...field} />;
}
