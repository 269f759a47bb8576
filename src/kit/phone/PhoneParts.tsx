/*
 * Draws a country picker beside a text field and keeps both in one `entry`: the number as it is
 * reported, the text as it is typed, and the country. Typing goes through `readTypedNumber` and
 * picking through `composePhoneNumber`; both end in `change`, which stores the entry and reports
 * it. A new value from outside goes through `entryOf` instead, which splits it into country and
 * text without a report.
 */
import { useContext, useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { beginsWith, searchFor } from "../values/typed-search";
import { Input } from "../inputs/Input";
import type { PhoneInputProps } from "./PhoneInput";
import { Select } from "../select/Select";
import { PhoneCountryContext } from "./phone-country";
import {
  composePhoneNumber,
  countries,
  countriesByCode,
  countryNamed,
  defaultCountry,
  isOneNumber,
  readTypedNumber,
  splitPhoneNumber,
  type Country,
} from "./phone-numbers";

/** Systems without flags draw the two letters that make one up, or two empty boxes. */
function drawsFlags(): boolean {
  // A flag is a pair of letter symbols. Drawn as one picture it is about as wide as a single
  // symbol, say 12 against 10, which is below 15; drawn as two letters it would be near 20.
  // Without a canvas to measure on, flags are assumed.
  const surface = document.createElement("canvas").getContext("2d");
  return !surface || surface.measureText("🇬🇧").width < surface.measureText("🇬").width * 1.5;
}
const hasFlags = drawsFlags();

function optionOf(country: Country) {
  const sign = hasFlags ? country.flag : country.cca2;
  return { ...country, sign, value: country.cca2, label: `${sign} +${country.dial}` };
}

function useCountryOptions(language: string, search: string) {
  // Naming and sorting depend on the language alone, so a keystroke in the search only filters the
  // finished list.
  const all = useMemo(() => {
    const names = new Intl.DisplayNames(language, { type: "region", fallback: "none" });
    return countries
      .map((country) => optionOf({ ...country, name: names.of(country.cca2) ?? country.name }))
      .sort((one, other) => one.name.localeCompare(other.name, language));
  }, [language]);
  // Countries whose name or dial code passes `begins` move to the front. The sort is stable, so
  // both groups stay alphabetical.
  const [isFound, begins] = [searchFor(search), beginsWith(search)];
  const isMeant = ({ name, dial }: (typeof all)[number]) => begins(name) || begins(dial);
  return all
    .filter(({ name, cca2, dial }) => isFound(name, cca2, `+${dial}`))
    .toSorted((one, other) => Number(isMeant(other)) - Number(isMeant(one)));
}

/** The country picker and the number field, with every country's numbering plan behind them. */
export function PhoneParts({
  id,
  value,
  onChange,
  countryAriaLabel,
  startCountry = "",
  autoComplete = "tel",
  ...rest
}: Omit<PhoneInputProps, "className">) {
  const { t, i18n } = useTranslation();
  const [search, setSearch] = useState("");
  const options = useCountryOptions(i18n.language, search);

  const inherited = useContext(PhoneCountryContext);
  const start = countryNamed(startCountry) ?? countryNamed(inherited) ?? defaultCountry(i18n.language);

  /** Without a country, the field is empty and stays at the one to start with, whatever that becomes. */
  function entryOf(number: string, preferred?: Country) {
    // The preferred country decides between those that share a dial code: "+12025550123" stays
    // Canadian if Canada was chosen, and is American otherwise.
    const { country, national } = splitPhoneNumber(number, preferred?.cca2, start);
    return { number, national, country: number ? countriesByCode.get(country) : preferred };
  }
  // The text stays as it is typed, so that the caret never jumps; a value from outside replaces it.
  const given = value ?? "";
  const [entry, setEntry] = useState(() => entryOf(given));
  // Typing "07700 900123" reports "+447700900123". When that comes back as the value it equals
  // `entry.number`, so the typed text is left alone; only a different number replaces it.
  const [lastGiven, setLastGiven] = useState(given);
  if (given !== lastGiven) {
    setLastGiven(given);
    if (given !== entry.number) setEntry(entryOf(given, entry.country));
  }

  // Worked out on every render, so that an entry without a country follows a start country that
  // changes later.
  const country = entry.country ?? start;

  // The number is reported even if it is not possible; the second argument tells the two cases
  // apart.
  function change(next: typeof entry): void {
    setEntry(next);
    onChange(next.number, isOneNumber(next.national, next.number));
  }

  return (
    <>
      <Select
        id={`${id}-country`}
        ariaLabel={countryAriaLabel ?? t("country")}
        size="sm"
        variant="ghost"
        className="tw:min-w-23 tw:shrink-0"
        menuClassName="tw:min-w-72"
        disabled={rest.disabled}
        isDropdownSearchable
        filterOptions={false}
        options={options}
        value={optionOf(country)}
        onSearchChange={setSearch}
        onOpenChange={() => setSearch("")}
        onChange={(chosen) =>
          chosen &&
          change({ country: chosen, national: entry.national, number: composePhoneNumber(chosen, entry.national) })
        }
        renderOption={({ sign, name, dial }) => (
          <>
            <span aria-hidden className="tw:w-6 tw:shrink-0 tw:wrap-normal tw:text-ink-soft">
              {sign}
            </span>
            <span className="tw:min-w-0 tw:flex-1 tw:truncate">{name}</span>
            <span className="tw:text-ink-faint tw:tabular-nums">+{dial}</span>
          </>
        )}
      />
      <span className="tw:h-5 tw:w-px tw:shrink-0 tw:bg-line" />
      <Input
        {...rest}
        id={id}
        type="tel"
        inputMode="tel"
        autoComplete={autoComplete}
        variant="ghost"
        className="tw:min-h-8 tw:pointer-coarse:min-h-10"
        value={entry.national}
        onChange={({ target, nativeEvent }) => {
          // With "+49" typed, the picker moves to Germany and the dial code leaves the text.
          const typed = readTypedNumber(target.value, country);
          // While a Japanese keyboard still puts digits together, any change of them would enter them twice.
          change((nativeEvent as InputEvent).isComposing ? { ...typed, national: target.value } : typed);
        }}
        onBlur={(event) => {
          // On leaving the field, "07700 900123" becomes "7700 900123". The number stays the same,
          // so nothing is reported. A text that holds more than one number is not touched, or its
          // rest would be lost.
          if (isOneNumber(entry.national, entry.number)) setEntry(entryOf(entry.number, country));
          rest.onBlur?.(event);
        }}
      />
    </>
  );
}
