/*
 * Asks for a brand's address in one of two ways, chosen by showZipField in the surrounding form's
 * values. While that is unset, a search box looks up places; picking one, or choosing to type by
 * hand, patches the form and sets the flag, which swaps in separate fields. Nothing here unsets
 * it, so the swap goes one way. Both ways write to the same BrandSetup values, so what the search
 * found can be corrected in the fields.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { COUNTRIES, countryName, findCountry } from "@/kernel/places/countries";
import { placeToAddress, type PlacePrediction } from "@/kernel/places/place";
import { PlacesService } from "@/kernel/places/places-service";
import { Icon } from "@/kit/icons/Icon";
import { Select } from "@/kit/select/Select";
import { useAsyncSearch } from "@/kit/select/useAsyncSearch";
import { TextField } from "@/kit/form/TextField";
import { Field, FieldRow } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { AuthLinkButton } from "../AuthLinkButton";
import type { BrandSetup } from "./brand-setup";
import { fetchStripeCountries } from "./signup";

export function BrandAddressFields({ anchor }: { anchor?: string }) {
  const { t } = useTranslation("auth");
  const countries = usePayoutCountries();
  if (!useForm<BrandSetup>().values.showZipField) return <AddressSearch anchor={anchor} />;
  return (
    <>
      <TextField
        isFirst
        required
        name="address"
        data-walkthrough={anchor}
        label={t("createBrandForm.address")}
        autoComplete="address-line1"
      />
      <FieldRow>
        <TextField name="city" label={t("createBrandForm.city")} autoComplete="address-level2" />
        <TextField required name="zip" label={t("createBrandForm.zip")} autoComplete="postal-code" />
      </FieldRow>
      <SelectField
        required
        isSearchable
        name="countryCode"
        label={t("createAccountPage.countryLabel")}
        {...countries}
      />
    </>
  );
}

/**
 * A code that findCountry doesn't know becomes an empty array, which flatMap drops from the list.
 */
function usePayoutCountries() {
  const { i18n } = useTranslation();
  const { data, isPending } = useQuery({ queryKey: ["signup", "countries"], queryFn: () => fetchStripeCountries() });
  // Without the platform's list every country is offered, and the platform says which it can't pay out to.
  const countries = data?.flatMap(({ code }) => findCountry(code) ?? []) ?? COUNTRIES;
  // The value is the lower-case code, so "NL" is stored as "nl". Sorting goes by the translated
  // label, so the order depends on the language on screen.
  const options = countries
    .map((country) => ({ value: country.cca2.toLowerCase(), label: countryName(country, i18n.language) }))
    .toSorted((one, other) => one.label.localeCompare(other.label, i18n.language));
  return { options, isLoading: isPending };
}

function AddressSearch({ anchor }: { anchor?: string }) {
  const { t } = useTranslation("auth");
  const form = useForm<BrandSetup>();
  // The initialiser runs once per mount, so searching and reading the details share one service
  // across renders.
  const [places] = useState(() => new PlacesService());
  const search = useAsyncSearch({
    searchFn: (text) => places.searchPlaces(text),
    transformFn: ({ placeId, description }: PlacePrediction) => ({ value: placeId, label: description }),
  });

  // The flag comes after the found values and so is set in each case. An empty object only opens
  // the fields and adds no values of its own.
  const finish = (found: Partial<BrandSetup>) => void form.patch({ ...found, showZipField: true });

  async function pick({ value, label }: { value: string; label: string }): Promise<void> {
    // A failed lookup is not reported. It counts as no place, and the label of the picked option
    // becomes the address, with the rest left to be filled in by hand.
    const place = await places.getPlaceDetails(value).catch(() => undefined);
    if (!place) return finish({ address: label });
    const { streetNumber, street, city, state, postalCode, country } = placeToAddress(place, {
      useCountryShortName: true,
    });
    // Number "12" and street "Main Street" give "12 Main Street". An empty number leaves a leading
    // space, which trim removes; with both empty the label is used.
    return finish({
      address: `${streetNumber} ${street}`.trim() || label,
      city,
      state,
      zip: postalCode,
      countryCode: country,
    });
  }

  // The value stays null because a pick replaces the whole search with the separate fields. Local
  // filtering is off, so the options appear as the place search returned them.
  return (
    <div className="tw:relative" data-walkthrough={anchor}>
      <Field<string> required name="address" label={t("createBrandForm.address")} hint={search.error}>
        {(field) => (
          <Select
            isSearchable
            keepsTyped
            id={field.id}
            name="address"
            icon={<Icon name="input-search" />}
            placeholder={t("createBrandForm.addressPlaceholder")}
            noOptionsMessage={t("createBrandForm.noAddresses")}
            filterOptions={false}
            minSearchLength={3}
            inputValue={search.searchValue}
            options={search.options}
            isLoading={search.isLoading}
            value={null}
            onSearchChange={(text) => {
              search.setSearchValue(text);
              // The menu empties its search when it closes; what was typed is the start of an address by hand.
              if (text) field.set(text);
            }}
            onChange={(option) => option && void pick(option)}
          />
        )}
      </Field>
      <AuthLinkButton className="tw:absolute tw:top-0 tw:right-0 tw:text-sm" onClick={() => finish({})}>
        {t("createBrandForm.enterByHand")}
      </AuthLinkButton>
    </div>
  );
}
