/*
 * Form fields that choose a record saved elsewhere, a venue or a concierge widget, and cope with a
 * saved choice that can't be found any more. Widgets are few and loaded at once, so a missing one
 * shows by comparing the value with the list. Venues are searched page by page, so the chosen one
 * is looked up by its id instead. In both cases a failed load offers another try, apart from the
 * warning that the record is gone.
 */
import { skipToken, useQuery, type UseQueryResult } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { conciergeWidgetsQuery } from "@/assistant/concierge-widgets";
import { apiClient } from "@/kernel/api/api-client";
import { failureStatus } from "@/kernel/api/failures";
import { id, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { pagedQuery } from "@/kernel/cache/queries";
import { keyOfPath } from "@/kernel/cache/refresh";
import { SearchField } from "@/kernel/pickers/SearchSelect";
import { Button } from "@/kit/actions/Button";
import { SelectField } from "@/kit/form/fields";
import type { FieldProps } from "@/kit/form/Field";
import { useField } from "@/kit/form/useForm";
import type { SelectOption } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";

/**
 * The number of venues asked for per page of search results.
 */
const PAGE_SIZE = 30;

interface Frame extends Pick<FieldProps<string>, "name" | "label" | "required"> {
  ariaLabel?: string;
}

interface KnownChoiceFieldProps extends Frame {
  options: UseQueryResult<SelectOption[]>;
  /** The choice of none. */
  none?: SelectOption;
  placeholder: string;
  /**
   * Wording for a saved value whose name isn't known, for one that is gone, and for a failed load.
   */
  texts: { chosen: string; unavailable: string; loadError: string };
}

/** Chooses among a few records of the brand, and says when the saved one is gone. */
function KnownChoiceField({ options, none, placeholder, texts, ...frame }: KnownChoiceFieldProps) {
  const { value } = useField<string>(frame.name);
  const known = options.data ?? [];
  const isMissing = !!value && !known.some((option) => option.value === value);
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <SelectField
        {...frame}
        isSearchable
        placeholder={placeholder}
        isLoading={options.isFetching}
        options={[...(none ? [none] : []), ...(isMissing ? [{ value, label: texts.chosen }] : []), ...known]}
      />
      {isMissing && options.isSuccess && <Callout iconName="warning">{texts.unavailable}</Callout>}
      {options.isError && <LoadWarning text={texts.loadError} onRetry={options.refetch} />}
    </div>
  );
}

const Venue = record({ id, name: text, city: text });

/**
 * Gives "Lantern Hall · Bristol", or the name alone where there is no city.
 */
const toOption = (venue: Infer<typeof Venue>) => ({
  value: venue.id,
  label: [venue.name, venue.city].filter(Boolean).join(" · "),
});

/**
 * Bundles the cache key with the two ways to read venues: search gives a page of options, find
 * gives the option for one id.
 */
function venueSource(brandId: string) {
  const path = `brands/${brandId}/venues`;
  const { fetchPage } = pagedQuery({ path, of: Venue });
  // Begins with the key of the venues path, which groups these entries with the other cached data
  // of that path.
  return {
    key: [...keyOfPath(path), "choices"],
    async search(search: string, { page }: { page: number }) {
      // fetchPage wants a signal, but search has none to pass on, so it gets one that is never
      // aborted.
      const { rows, hasMore } = await fetchPage({ page, pageSize: PAGE_SIZE, search }, new AbortController().signal);
      return { options: rows.map(toOption), hasMore };
    },
    find: async (venueId: string) => toOption(readAnswer(Venue, await apiClient.get(`${path}/${venueId}`))),
  };
}

/** Chooses one of the brand's venues, and says when the chosen one is no longer among them. */
export function VenueSearchField({ brandId, ...frame }: Frame & { brandId: string }) {
  const { t } = useTranslation("socialAccounts", { keyPrefix: "settings" });
  const { value } = useField<string>(frame.name);
  // Built anew on each render; the query below stays the same because its key is compared by
  // content.
  const source = venueSource(brandId);
  // As the select looks it up.
  const chosen = useQuery({
    queryKey: [...source.key, "option", value],
    queryFn: value ? () => source.find(value) : skipToken,
  });
  // A 404 means that the venue no longer exists, so trying again would be pointless. Other
  // failures leave that open and get the retry button instead. With either, the select shows the
  // fallback label for the value.
  const isGone = failureStatus(chosen.error) === 404;
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <SearchField
        {...frame}
        isClearable={false}
        placeholder={t("searchVenues")}
        source={source}
        known={chosen.isError ? [{ value, label: t("selectedVenueFallback") }] : []}
      />
      {isGone && <Callout iconName="warning">{t("venueUnavailable")}</Callout>}
      {chosen.isError && !isGone && <LoadWarning text={t("venueLoadError")} onRetry={chosen.refetch} />}
    </div>
  );
}

/**
 * Shared by both kinds of field. The result of onRetry is ignored, as the query itself reports how
 * the new try went.
 */
function LoadWarning({ text: message, onRetry }: { text: string; onRetry: () => unknown }) {
  const { t } = useTranslation();
  return (
    <Callout iconName="warning">
      <p>{message}</p>
      <Button variant="tertiary" size="xs" fitContent onClick={() => void onRetry()}>
        {t("tryAgain")}
      </Button>
    </Callout>
  );
}

/**
 * The empty value is a real choice here, labelled as the default, and so doesn't count as a
 * missing widget.
 */
export function ConciergeField({ brandId, name }: { brandId: string; name: string }) {
  const { t } = useTranslation("socialAccounts", { keyPrefix: "settings.concierge" });
  const { value } = useField<string>(name);
  const read = conciergeWidgetsQuery({ kind: "brand", brandId });
  // Read a second time without select, because the options below no longer carry enabled. Both use
  // the same key and so share one cache entry.
  const widgets = useQuery(read);
  const options = useQuery({
    ...read,
    select: (rows) => rows.map((widget) => ({ value: widget.id, label: widget.name || t("unnamed") })),
  });
  // A widget that is switched off is still in the list, so KnownChoiceField doesn't call it
  // unavailable; it needs this warning of its own. While nothing is loaded the result is undefined
  // and no warning shows.
  const isSwitchedOff = widgets.data?.some(({ id: own, enabled }) => own === value && !enabled);
  const texts = { chosen: t("selectedFallback"), unavailable: t("unavailable"), loadError: t("loadError") };
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <KnownChoiceField
        name={name}
        label={t("label")}
        options={options}
        none={{ value: "", label: t("default") }}
        placeholder={t("search")}
        texts={texts}
      />
      {isSwitchedOff && <Callout iconName="warning">{t("disabled")}</Callout>}
    </div>
  );
}
