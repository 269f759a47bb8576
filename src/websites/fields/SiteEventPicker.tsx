/*
 * Lets the user pick an event, storing its slug in the form. The site's listed events are loaded
 * first and become the options; the search answers from them as long as they can be taken as
 * complete, and asks the event service only when the list has reached its limit. Events found that
 * way are marked when the site may not list them, and the filter then hides those.
 */
import { useTranslation } from "react-i18next";
import { useListedEvents } from "@/kernel/events/event-list";
import { EventService } from "@/kernel/events/event-service";
import { useFormat } from "@/kernel/format/useFormat";
import { notedOptions } from "@/kernel/pickers/noted-options";
import { SearchField, type OptionSource, type SearchOption } from "@/kernel/pickers/SearchSelect";
import { Button } from "@/kit/actions/Button";
import type { FieldProps } from "@/kit/form/Field";
import { useField } from "@/kit/form/useForm";
import type { SelectOption } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { searchFor } from "@/kit/values/typed-search";
import { MOST_EVENTS } from "../sites/site-queries";
import type { SiteEvent } from "../sites/site-records";
import { mayBeListed, useSiteEvents } from "../events/useSiteEvents";

interface SiteEventPickerProps extends Pick<FieldProps<string>, "name" | "label" | "required"> {
  brandId: string;
  siteId: string;
  placeholder?: string;
}

const PAGE_SIZE = 20;

interface Option extends SearchOption {
  startsAt?: string;
  isUnlisted?: boolean;
}

/**
 * The site's own slug and title win over the event's, and an empty one falls back too, hence ||
 * and not ??.
 */
const toOption = ({ title, slug, event }: SiteEvent): Option => ({
  value: slug || event.slug,
  label: title || event.name,
  startsAt: event.startsAt,
});

/** One of the events that the site lists, by the last part of its address. */
export function SiteEventPicker({ brandId, siteId, placeholder, ...frame }: SiteEventPickerProps) {
  const { t } = useTranslation("websiteBuilder");
  const events = useSiteEvents(brandId, siteId);
  const { events: own } = useListedEvents();
  const { value } = useField<string>(frame.name);
  const format = useFormat();
  const dated = notedOptions<SelectOption & { startsAt?: string }>(({ startsAt }) =>
    format.venueTime(startsAt, { fallback: "" }),
  );
  const listed = events.data?.map(toOption) ?? [];
  const label = own.find(({ slug }) => slug === value)?.displayName || value;
  // A chosen event that is not in the list is put in front, so that the field can still show it:
  // by its name if it is among the user's own events, else by the bare slug.
  const known = value && !listed.some((option) => option.value === value) ? [{ value, label }, ...listed] : listed;

  // A failed reload with older data at hand does not end up here; the picker goes on with that
  // data.
  if (events.isError && !events.data)
    return (
      <Callout iconName="warning">
        {t("events.loadError")}
        <Button variant="tertiary" size="xs" onClick={() => void events.refetch()}>
          {t("editor.tryAgain")}
        </Button>
      </Callout>
    );

  // The list is part of the key, so options found with an older list are not reused once it
  // changes.
  const source: OptionSource<Option> = {
    key: ["site-events", "picker", brandId, siteId, events.source, listed],
    async search(text, { page }) {
      const isFound = searchFor(text);
      const atHand = listed.filter(({ label }) => isFound(label));
      // Below the limit nothing can be lacking from the list, so no request is needed.
      if (!text || listed.length < MOST_EVENTS) return { options: atHand, hasMore: false };
      const offset = (page - 1) * PAGE_SIZE;
      const found = await EventService.listEvents({ brands: brandId, search_query: text, offset, limit: PAGE_SIZE });
      const options = found.events.map((event) => ({
        value: event.slug ?? "",
        label: event.displayName,
        startsAt: event.startDate,
        isUnlisted: !mayBeListed(event, events),
      }));
      // Matches at hand are added since they go by the site's own titles. Whether more follows is
      // reckoned from the service's total, not from the visible options: on page 3 the offset is
      // 40, so a total of 61 has more and 60 has not.
      return { options: [...options, ...atHand], hasMore: offset + PAGE_SIZE < found.pagination.total };
    },
  };
  return (
    <SearchField
      {...frame}
      {...dated}
      hint={t("editor.eventPicker.searchHint")}
      placeholder={placeholder}
      noOptionsMessage={listed.length ? undefined : t("editor.sections.noEvents")}
      isLoading={events.isLoading}
      source={source}
      known={known}
      filter={({ isUnlisted }) => !isUnlisted}
    />
  );
}
