/*
 * Form fields for a travel search: country, currency, destination and the party that travels. Each
 * wraps the shared Field or SelectField, so the value lives in the surrounding form and is changed
 * through the `set` that Field hands to its child. DestinationSelect alone keeps state of its own,
 * the text being typed, which goes through a delay and a query before it becomes options.
 * PartyField edits one object as a whole and draws a ChildAgeSelect for each child in it.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useLocale } from "@/kernel/format/useLocale";
import { useCountryOptions } from "@/kernel/places/useCountryOptions";
import { useDebouncedValue } from "@/kit/browser/useDebouncedValue";
import { Field, type FieldProps } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";
import { CountStepper } from "@/kit/inputs/CountStepper";
import { Select } from "@/kit/select/Select";
import { CHILD_AGES, type TravelPlace } from "./search-state";
import { travelClient, travelQueryRoot, type TravelType } from "./travel-client";

/**
 * A required country can't be cleared, only exchanged for another.
 */
export function CountrySelect(frame: FieldProps<string>) {
  return <SelectField {...frame} options={useCountryOptions()} isSearchable isClearable={!frame.required} />;
}

/**
 * The optional call covers browsers without `Intl.supportedValuesOf`, which get the short list.
 */
const everyCurrency = () => Intl.supportedValuesOf?.("currency") ?? ["USD", "EUR", "GBP"];

/** Offers the given currencies, or all, with the current one first. */
export function CurrencySelect({ codes, value, ...frame }: FieldProps<string> & { codes: string[]; value: string }) {
  const names = new Intl.DisplayNames(useLocale(), { type: "currency" });
  // The set keeps the first occurrence, so the current value leads and isn't repeated: "EUR" with
  // codes USD and EUR gives EUR, USD. An empty value must be filtered out before the labels are
  // made, because `names.of("")` throws a RangeError.
  const options = [...new Set([value, ...(codes.length ? codes : everyCurrency())])]
    .filter(Boolean)
    .map((code) => ({ value: code, label: `${names.of(code)} (${code})` }));
  return <SelectField {...frame} options={options} isSearchable />;
}

interface DestinationSelectProps extends FieldProps<TravelPlace | null> {
  eventId: string;
  type: TravelType;
  /** Stands for no place: the event's venue. */
  defaultLabel?: string;
}

/**
 * The option value for "no place". It matches no place's id in `onChange`, so choosing it sets the
 * field to null.
 */
const NO_PLACE = "";
/**
 * Shorter texts, counted after trimming, aren't sent to the server.
 */
const MIN_SEARCH = 2;
const labelOf = ({ name, code }: TravelPlace) => (code ? `${name} (${code})` : name);

/** A place that the travel provider knows. */
export function DestinationSelect({ eventId, type, defaultLabel, ...frame }: DestinationSelectProps) {
  const { t } = useTranslation("organisationTravel");
  // The raw text of the search box. The trimmed form is what gets compared and sent, so adding a
  // space at the end starts no new search.
  const [typed, setTyped] = useState("");
  const text = typed.trim();
  // Follows `text` once it has rested for 300 ms, so that not every keystroke becomes a request.
  const term = useDebouncedValue(text, 300);
  const isSearched = text.length >= MIN_SEARCH;
  // True while the delayed term lags behind the box. Between "Par" and "Paris" the query still
  // holds the results for "Par", so it is paused and those results are held back until the two
  // agree.
  const isStillTyped = text !== term;
  // The term is part of the key, so each search has its own cache entry, and returning to one
  // within five minutes uses it without a new request.
  const places = useQuery({
    queryKey: [...travelQueryRoot(eventId, type), "destinations", term],
    // Passing the signal on lets the query library cancel a request whose result is no longer
    // needed.
    queryFn: ({ signal }) => travelClient.destinations(eventId, type, term, signal),
    enabled: isSearched && !isStillTyped,
    staleTime: 5 * 60_000,
    retry: 1,
  });
  // What an earlier text found is not offered: Enter would choose it.
  const found = (isSearched && !isStillTyped && places.data) || [];
  // Tells loading, failure and an empty result apart, in that order. Undefined or false means
  // nothing to report, and the field's own hint is shown instead.
  const hint = !isSearched
    ? undefined
    : isStillTyped || places.isFetching
      ? t("locationLoading")
      : places.isError
        ? t("locationFailed")
        : !found.length && t("locationEmpty");
  return (
    <Field<TravelPlace | null> {...frame} hint={hint || frame.hint}>
      {({ id, value, set, leave }) => {
        // The choice so far comes last: a search begins at what it found.
        const places = [...found.filter((place) => place.id !== value?.id), ...(value ? [value] : [])];
        // Offered only where `defaultLabel` is given. Without it, an empty field matches no option
        // and the select shows its placeholder.
        const none = { value: NO_PLACE, label: defaultLabel ?? "" };
        // The current choice is among the places even if the search didn't find it; otherwise the
        // select would have no label for it.
        const options = [
          ...places.map((place) => ({ value: place.id, label: labelOf(place) })),
          ...(defaultLabel ? [none] : []),
        ];
        // The select's own filtering is off because the server has already matched the text, and a
        // place may be found under a name that its label doesn't contain. `onChange` looks the id
        // up in this render's places, so the form receives the whole place and not just its id.
        return (
          <Select
            id={id}
            options={options}
            isSearchable
            filterOptions={false}
            clearOnEmptySearch={false}
            placeholder={t("locationSearch")}
            noOptionsMessage={t("locationSearch")}
            value={options.find((option) => option.value === (value?.id ?? NO_PLACE)) ?? null}
            onSearchChange={setTyped}
            onChange={(option) => set(places.find((place) => place.id === option?.value) ?? null)}
            onBlur={leave}
          />
        );
      }}
    </Field>
  );
}

interface ChildAgeSelectProps {
  label: string;
  /**
   * Null until an age is chosen, which shows the error.
   */
  value: number | null;
  ages: readonly number[];
  disabled?: boolean;
  onChange: (age: number | null) => void;
}

/**
 * Tests for null and not for falsy values, so an age of 0 counts as chosen.
 */
function ChildAgeSelect({ label, value, ages, disabled, onChange }: ChildAgeSelectProps) {
  const { t } = useTranslation("organisationTravel");
  const options = ages.map((age) => ({ value: age, label: t("guests.ageYears", { count: age }) }));
  return (
    <Select
      label={label}
      options={options}
      value={options.find((option) => option.value === value) ?? null}
      placeholder={t("guests.chooseAge")}
      error={value === null && t("guests.ageRequired")}
      disabled={disabled}
      onChange={(option) => onChange(option?.value ?? null)}
    />
  );
}

interface Party {
  adults: number;
  childrenAges: (number | null)[];
  /**
   * Undefined where the form doesn't ask for infants, which hides the stepper; 0 shows it.
   */
  infants?: number;
}

/** Who sleeps in a room or flies together: the adults, and each child with its age. */
export function PartyField({ name, label }: { name: string; label?: string }) {
  const { t } = useTranslation("organisationTravel");
  return (
    <Field<Party> name={name} label={label}>
      {({ value, set }) => {
        // Each change writes a new object with the other fields copied, so the old value isn't
        // altered. A new number of children keeps the ages already chosen: from [4, 7], three
        // children give [4, 7, null] and one gives [4]. `with` likewise replaces one age in a
        // copy. Children are keyed by position, since they have no id and two may share an age.
        const { adults, childrenAges, infants } = value;
        return (
          <div className="tw:flex tw:flex-col tw:gap-3">
            <div className="tw:grid tw:gap-x-8 tw:gap-y-3 tw:sm:grid-cols-3">
              <CountStepper
                density="compact"
                label={t("adults")}
                value={adults}
                min={1}
                max={9}
                onChange={(count) => set({ ...value, adults: count })}
              />
              <CountStepper
                density="compact"
                label={t("children")}
                value={childrenAges.length}
                max={6}
                onChange={(count) =>
                  set({ ...value, childrenAges: Array.from({ length: count }, (_, at) => childrenAges[at] ?? null) })
                }
              />
              {infants !== undefined && (
                <CountStepper
                  density="compact"
                  label={t("infants")}
                  value={infants}
                  max={adults}
                  onChange={(count) => set({ ...value, infants: count })}
                />
              )}
            </div>
            {childrenAges.length > 0 && (
              <div className="tw:grid tw:gap-3 tw:sm:grid-cols-3">
                {childrenAges.map((age, index) => (
                  <ChildAgeSelect
                    key={index}
                    label={childrenAges.length > 1 ? `${t("childAge")} ${index + 1}` : t("childAge")}
                    value={age}
                    ages={CHILD_AGES}
                    onChange={(next) => set({ ...value, childrenAges: childrenAges.with(index, next) })}
                  />
                ))}
              </div>
            )}
          </div>
        );
      }}
    </Field>
  );
}
