/*
 * Lets the user pick the event's brand and writes its id and name into the wizard's form. Typed
 * text waits in local state, passes a delay and reaches useWizardBrands, whose answer becomes the
 * options. The select's search handler is given to staff alone, so for other users the text stays
 * empty and the request carries no search. A failed request adds a button that sends it again.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { Brand } from "@/kernel/brands/brand";
import { isStaffUser } from "@/kernel/roles/roles";
import { useAppSelector } from "@/kernel/store/store";
import { Button } from "@/kit/actions/Button";
import { FormControl } from "@/kit/form/FormControl";
import { Icon } from "@/kit/icons/Icon";
import { Select } from "@/kit/select/Select";
import { useDebouncedValue } from "@/kit/browser/useDebouncedValue";
import { useWizardFields } from "../wizard-form";
import { homeOf } from "../wizard-values";
import { useWizardBrands } from "./useWizardBrands";

const SEARCH_DELAY_MS = 400;

/** The user's own brands to choose from; the platform's staff search all of them. */
export function BrandField({ className }: { className?: string }) {
  const { t } = useTranslation("events");
  const { values, updateFields, errorOf } = useWizardFields();
  const isSearching = useAppSelector((state) => isStaffUser(state.auth.user));
  const [typed, setTyped] = useState("");
  // Trimmed before the delay, so a space typed at the end neither starts a new request nor empties
  // the options.
  const search = useDebouncedValue(typed.trim(), SEARCH_DELAY_MS);
  const { brands, isFetching, isError, refetch } = useWizardBrands(search);
  // What an earlier text found is not offered: Enter would choose it.
  const isTyping = search !== typed.trim();
  const options = isTyping ? [] : brands.map((brand) => ({ value: brand.id, label: brand.displayName }));
  const { brandId, brandDisplayName } = values;
  // The form's own id and name stand in when the chosen brand is not among the options, as while
  // staff are typing or after a search that doesn't find it.
  const chosen = options.find(({ value }) => value === brandId) ?? { value: brandId, label: brandDisplayName };
  const placeholder = isFetching && !brandId ? "loadingBrands" : isSearching ? "searchBrand" : "selectBrand";

  // Clearing the select passes undefined, which blanks both fields. Once a venue name is set, a
  // change of brand touches nothing but the id and the name.
  const choose = (brand: Brand | undefined) =>
    updateFields({
      brandId: brand?.id ?? "",
      brandDisplayName: brand?.displayName ?? "",
      ...(!values.venueName && homeOf(brand, values.timezone)),
    });

  return (
    <FormControl data-field-name="brandId" error={errorOf("brandId")} className={className}>
      <Select
        ariaLabel={t("wizard.basics.brand")}
        icon={<Icon name="brands" />}
        options={options}
        value={brandId ? chosen : null}
        placeholder={t(`wizard.basics.${placeholder}`)}
        isLoading={isTyping || isFetching}
        isSearchable
        {...(isSearching && {
          filterOptions: false,
          isClearable: true,
          clearOnEmptySearch: true,
          onSearchChange: setTyped,
        })}
        onChange={(option) => choose(brands.find(({ id }) => id === option?.value))}
      />
      {isError && (
        <Button
          variant="transparent"
          size="fit-compact"
          fitContent
          className="tw:text-danger"
          onClick={() => refetch()}
        >
          {t("wizard.basics.brandsFailed")}
        </Button>
      )}
    </FormControl>
  );
}
