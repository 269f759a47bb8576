/*
 * Turns brands into select options and finds them by typed text or by id. `brandSource` holds both
 * lookups, so the picker here and a search field in a form show the same labels.
 */
import { useTranslation } from "react-i18next";
import type { Brand } from "@/kernel/brands/brand";
import { brandKeys, getBrand, getBrands } from "@/kernel/brands/brand-service";
import { SearchSelect, type OptionSource } from "@/kernel/pickers/SearchSelect";

const MOST_OPTIONS = 25;

interface BrandOption {
  value: string;
  label: string;
}

/**
 * Blank names fall through: a brand with id 7, a display name of spaces and no name is labelled
 * "#7".
 */
const toOption = ({ id, displayName, name }: Brand): BrandOption => ({
  value: id,
  label: displayName.trim() || name?.trim() || `#${id}`,
});

async function searchBrandOptions(text: string): Promise<BrandOption[]> {
  // A blank search sends no `search_query`, since spreading an empty string adds nothing.
  const { data } = await getBrands({ compact: 1, ...(text.trim() && { search_query: text.trim() }) });
  return data.slice(0, MOST_OPTIONS).map(toOption);
}

/** For a `SearchField` in a form. */
export const brandSource: OptionSource<BrandOption> = {
  key: [...brandKeys.list, "picker"],
  search: async (text) => ({ options: await searchBrandOptions(text), hasMore: false }),
  find: async (id) => toOption(await getBrand(id)),
};

interface BrandPickerProps {
  /** The chosen brand's id, or "". */
  value: string;
  /**
   * `label` is "" when the id comes without an option.
   */
  onChange: (id: string, label: string) => void;
  disabled?: boolean;
  id?: string;
}

/** Finds one brand by its name. */
export function BrandPicker({ onChange, ...select }: BrandPickerProps) {
  const { t } = useTranslation("marketplace");
  return (
    <SearchSelect<BrandOption>
      {...select}
      source={brandSource}
      placeholder={t("manage.searchBrand")}
      onChange={(id, option) => onChange(id, option?.label ?? "")}
    />
  );
}
