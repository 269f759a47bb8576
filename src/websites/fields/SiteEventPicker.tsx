import { useTranslation } from "react-i18next";
import { EventService } from "@/kernel/events/event-service";
import { useFormat } from "@/kernel/format/useFormat";
import { notedOptions } from "@/kernel/pickers/noted-options";
import { SearchField, type OptionSource, type SearchOption } from "@/kernel/pickers/SearchSelect";
import { Button } from "@/kit/actions/Button";
import type { FieldProps } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";
import { useField } from "@/kit/form/useForm";
import type { SelectOption } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import type { SiteEvent } from "../sites/site-records";
import { useSiteEvents } from "../events/useSiteEvents";

interface SiteEventPickerProps extends Pick<FieldProps<string>, "name" | "label" | "required"> {
  brandId: string;
  siteId: string;
  placeholder?: string;
}

/** As many chosen events as one read brings. */
const ALL_KNOWN_BELOW = 50;
const PAGE_SIZE = 20;

interface Option extends SearchOption {
  startsAt?: string;
}

const toOption = ({ title, slug, event }: SiteEvent): Option => ({
  value: slug || event.slug,
  label: title || event.name,
  startsAt: event.startsAt,
});

/** One of the events that the site lists, by the last part of its address. */
export function SiteEventPicker({ brandId, siteId, placeholder, ...frame }: SiteEventPickerProps) {
  const { t } = useTranslation("websiteBuilder");
  const events = useSiteEvents(brandId, siteId);
  const { value } = useField<string>(frame.name);
  const format = useFormat();
  const dated = notedOptions<SelectOption & { startsAt?: string }>(({ startsAt }) =>
    format.venueTime(startsAt, { fallback: "" }),
  );
  const listed = events.data?.map(toOption) ?? [];
  const isListed = (slug: string) => listed.some((option) => option.value === slug);
  const known = value && !isListed(value) ? [{ value, label: value }, ...listed] : listed;

  if (events.isError && !events.data)
    return (
      <Callout iconName="warning">
        {t("events.loadError")}
        <Button variant="tertiary" size="xs" onClick={() => void events.refetch()}>
          {t("editor.tryAgain")}
        </Button>
      </Callout>
    );
  if (events.source !== "selected")
    return (
      <SelectField<Option>
        {...frame}
        {...dated}
        isClearable
        isDropdownSearchable
        isLoading={events.isLoading}
        placeholder={placeholder}
        noOptionsMessage={t("editor.sections.noEvents")}
        options={known}
      />
    );

  const source: OptionSource<Option> = {
    key: ["site-events", "picker", brandId, siteId, listed.length],
    async search(text, { offset }) {
      if (!text) return { options: listed, hasMore: false };
      const found = await EventService.listEvents({ brands: brandId, search_query: text, offset, limit: PAGE_SIZE });
      const options = found.events.map(({ slug, displayName, startDate }) => ({
        value: slug ?? "",
        label: displayName,
        startsAt: startDate,
      }));
      return { options, hasMore: offset + options.length < found.pagination.total };
    },
  };
  return (
    <SearchField
      {...frame}
      {...dated}
      hint={t("editor.eventPicker.searchHint")}
      placeholder={placeholder}
      source={source}
      known={known}
      // Visitors see only what the site lists.
      filter={(option) => listed.length >= ALL_KNOWN_BELOW || isListed(option.value)}
    />
  );
}
