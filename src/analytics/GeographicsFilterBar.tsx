/*
 * Lets the user choose which events a brand's report covers: first a kind of scope, then the
 * events, venue, series, city or country that belong to it. The choice lives with the caller: each
 * control reports a complete new `ScopeChoice` through `onChange` and shows what comes back in
 * `value`. Events and venues have pickers of their own, while the other three share
 * `ListedPicker`, which takes its options from one query per brand.
 */
import { useQuery } from "@tanstack/react-query";
import { useId, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { EventPicker } from "@/kernel/pickers/EventPicker";
import { SearchSelect } from "@/kernel/pickers/SearchSelect";
import { Select } from "@/kit/select/Select";
import { RefreshFailedAlert } from "@/kit/status/RefreshingSection";
import { scopeOptionsQuery, venueSource } from "./audience/geographics/scope-options";
import { GEOGRAPHICS_SCOPES, type ScopeChoice } from "./geographics-scope";

/**
 * A longer selection is cut to its first 50 events, so 53 become 50. The note already appears at
 * exactly 50, before anything is cut.
 */
const EVENT_LIMIT = 50;

interface GeographicsFilterBarProps {
  brandId: string;
  value: ScopeChoice;
  onChange: (choice: ScopeChoice) => void;
  /** In place of "Show buyers for". */
  scopeLabel?: string;
  walkthroughAnchor?: string;
}

/**
 * Shared by the bar and `ListedPicker`, so that both read their texts under the same prefix.
 */
const useTexts = () => useTranslation("events", { keyPrefix: "geographics.filter" }).t;

const Note = ({ children }: { children: ReactNode }) => (
  <output className="tw:block tw:mt-1.5 tw:text-sm tw:text-ink-soft">{children}</output>
);

/** Narrows a brand's report to some of its events. Its texts are in the `events` catalogue. */
export function GeographicsFilterBar(props: GeographicsFilterBarProps) {
  const { brandId, value, onChange, scopeLabel, walkthroughAnchor } = props;
  const t = useTexts();
  const labelId = useId();
  const { scope } = value;
  const scopes = GEOGRAPHICS_SCOPES.map((each) => ({ value: each, label: t(`scope_${each}`) }));
  // Merges into the present choice, so what was picked under one scope is kept when the scope
  // changes and is there again on the way back. Whoever reads the choice therefore has to go by
  // `scope` and not by which fields are filled.
  const change = (changes: Partial<ScopeChoice>) => onChange({ ...value, ...changes });

  return (
    <div
      data-walkthrough={walkthroughAnchor}
      className="tw:flex tw:min-w-0 tw:flex-wrap tw:items-start tw:gap-2 tw:max-sm:w-full"
    >
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-3 tw:gap-y-1 tw:max-sm:w-full">
        <span id={labelId} className="tw:shrink-0 tw:text-sm tw:text-ink-soft">
          {scopeLabel ?? t("scopeLabel")}
        </span>
        <Select
          ariaLabelledBy={labelId}
          className="tw:min-w-48 tw:grow tw:sm:w-48"
          options={scopes}
          value={scopes.find((option) => option.value === scope)}
          onChange={(option) => option && change({ scope: option.value })}
        />
      </div>
      <div className="tw:w-full tw:min-w-0 tw:empty:hidden tw:sm:w-96">
        {scope === "events" && (
          <>
            <EventPicker
              isMulti
              brandId={brandId}
              ariaLabel={t("scope_events")}
              placeholder={t("chooseEvents")}
              value={value.events}
              onChange={(events: string[]) => change({ events: events.slice(0, EVENT_LIMIT) })}
            />
            {value.events.length >= EVENT_LIMIT && <Note>{t("eventLimitReached", { limit: EVENT_LIMIT })}</Note>}
          </>
        )}
        {scope === "venue" && (
          <SearchSelect
            isClearable
            source={venueSource(brandId)}
            ariaLabel={t("scope_venue")}
            placeholder={t("chooseVenue")}
            value={value.venue}
            onChange={(venue: string) => change({ venue })}
          />
        )}
        {(scope === "series" || scope === "city" || scope === "country") && (
          <ListedPicker {...{ brandId, scope }} value={value[scope]} onChange={(pick) => change({ [scope]: pick })} />
        )}
      </div>
    </div>
  );
}

/**
 * Ties each scope to its list in the loaded options and to its texts. The list names differ from
 * the scopes, as with `city` and `cities`, so a new listed scope needs an entry here and a place
 * in the bar's condition.
 */
const LISTED = {
  series: { list: "series", placeholder: "chooseSeries", none: "noSeries" },
  city: { list: "cities", placeholder: "chooseCity", none: "noCities" },
  country: { list: "countries", placeholder: "chooseCountry", none: "noCountries" },
} as const;

interface ListedPickerProps {
  brandId: string;
  scope: keyof typeof LISTED;
  /**
   * Belongs to one of the listed options. A value that the list doesn't contain shows as no
   * choice, but isn't cleared in the caller's state.
   */
  value: string;
  onChange: (value: string) => void;
}

function ListedPicker({ brandId, scope, value, onChange }: ListedPickerProps) {
  const t = useTexts();
  // Asked for only once a listed scope is chosen, as this component isn't rendered before. The
  // query depends on the brand alone, so series, city and country draw on the same answer.
  const query = useQuery(scopeOptionsQuery(brandId));
  const { list, placeholder, none } = LISTED[scope];
  // Undefined until the options have loaded, which differs from an empty list: only the latter
  // disables the select and shows the note that there is nothing to choose.
  const options = query.data?.scopeOptions[list];
  // The alert replaces the select only when there are no options at all. If a later read fails,
  // the earlier options stay usable.
  if (!options && query.isError) return <RefreshFailedAlert message={t("loadError")} onRetry={query.refetch} />;
  return (
    <>
      <Select
        isDropdownSearchable
        isClearable
        ariaLabel={t(`scope_${scope}`)}
        placeholder={t(placeholder)}
        isLoading={query.isPending}
        disabled={options?.length === 0}
        options={options ?? []}
        value={options?.find((option) => option.value === value) ?? null}
        onChange={(option) => onChange(option?.value ?? "")}
      />
      {options?.length === 0 && <Note>{t(none)}</Note>}
    </>
  );
}
