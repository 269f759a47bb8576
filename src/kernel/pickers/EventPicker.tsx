/*
 * Lets the user choose events through a server search, either as a bare select or as a form field.
 * Both wrappers hand their brand scope to `useEventSelect`, which builds the source and the notes
 * beside the names, and `SearchSelect` or `SearchField` then drives that source.
 */
import { useTranslation } from "react-i18next";
import type { SelectOption } from "@/kit/select/Select";
import type { Event } from "../events/event";
import { isEventCancelled } from "../events/event-time";
import { EventService, fetchEvent } from "../events/event-service";
import { useFormat } from "../format/useFormat";
import { notedOptions } from "./noted-options";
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

/**
 * A failed fetch or an event of another brand gives an empty list, so the menu shows no match
 * instead of an error.
 */
async function optionsById(id: string, brands: string): Promise<EventOption[]> {
  const event = await fetchEvent(id).catch(() => undefined);
  return event && (!brands || brands.split(",").includes(event.owner.id)) ? [toOption(event)] : [];
}

/**
 * Brands and `findsById` belong in the key because both change what a search finds; without them,
 * pickers of different scope would share cached results.
 */
const eventSource = (brands: string, findsById: boolean): OptionSource<EventOption> => ({
  key: ["events", "picker", brands, findsById],
  async search(text, { offset }) {
    if (findsById && /^\d+$/.test(text)) return { options: await optionsById(text, brands), hasMore: false };
    const asked = { brands: brands || undefined, search_query: text || undefined, compact: "event-list" };
    const { events, pagination } = await EventService.listEvents({ ...asked, offset, limit: PAGE_SIZE });
    // With 60 events in total, offset 25 and 25 events give 50 < 60, so more follow; offset 50 and
    // 10 events end it.
    return { options: events.map(toOption), hasMore: offset + events.length < pagination.total };
  },
  find: async (id) => toOption(await fetchEvent(id)),
});

interface Scope {
  /** The events of one brand or of several; without it, all that the user may see. */
  brandId?: string | readonly string[];
  /** Takes a search of digits alone for an event's id. */
  findsById?: boolean;
}
/**
 * The conditional type applies `Omit` to each member of the union separately, which keeps
 * `isMulti`, `value` and `onChange` matched.
 */
type OfBrands<Props> = Props extends unknown ? Omit<Props, "source"> & Scope : never;

/**
 * Several brands become one comma-separated string: ["10", "12"] gives "10,12", and no brand gives
 * "".
 */
function useEventSelect({ brandId = "", findsById = false }: Scope) {
  const { t } = useTranslation();
  const format = useFormat();
  return {
    source: eventSource(String(brandId), findsById),
    noOptionsMessage: t("noEventsFoundMatching"),
    ...notedOptions(({ event }: SelectOption & { event?: Event }) =>
      [format.venueTime(event?.startDate, { fallback: "" }), event && isEventCancelled(event) && t("cancelled")]
        .filter(Boolean)
        .join(" · "),
    ),
  };
}

export function EventPicker({ brandId, findsById, ...select }: OfBrands<SearchSelectProps<EventOption>>) {
  return <SearchSelect {...useEventSelect({ brandId, findsById })} {...select} />;
}

export function EventField({ brandId, findsById, ...field }: OfBrands<SearchFieldProps<EventOption>>) {
  return <SearchField {...useEventSelect({ brandId, findsById })} {...field} />;
}
