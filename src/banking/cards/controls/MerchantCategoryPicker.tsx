/*
 * Lets the user choose merchant categories as tiles and add further codes by hand, both kept in
 * one flat list of codes. The list belongs to the caller: `readCodes` splits it for display, and
 * each change is handed back as a complete new list through `onChange`.
 */
import { useTranslation } from "react-i18next";
import { SelectableTile } from "@/kit/inputs/SelectableTile";
import { TagsInput } from "@/kit/inputs/TagsInput";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { CATEGORY_IDS, isCategoryCode, MERCHANT_CATEGORIES, normaliseCodes, readCodes } from "./merchant-categories";
import type { MerchantCategory } from "./merchant-categories";

interface Props {
  codes: string[];
  onChange: (codes: string[]) => void;
  /** The code that is being typed, where a form has to know of it. */
  typed?: string;
  /**
   * Goes together with `typed`: a caller that passes the text must also take its changes.
   */
  onType?: (text: string) => void;
  disabled?: boolean;
  /**
   * Picking a tile then replaces the whole list, codes added by hand included.
   */
  single?: boolean;
}

export function MerchantCategoryPicker({ codes, onChange, typed, onType, disabled = false, single = false }: Props) {
  const { t } = useTranslation("vaultCards");
  // The tags input shows only `others`, so `named` has to be put back in front of the tags on each
  // change, or editing a tag would clear the chosen tiles.
  const { chosen, named, others } = readCodes(codes);

  function toggle(id: MerchantCategory) {
    const own = MERCHANT_CATEGORIES[id];
    // Removes just this category's codes. If it holds A and B and the list is A, B, C, then C
    // remains.
    if (chosen.includes(id)) onChange(codes.filter((code) => !own.includes(code)));
    else onChange(normaliseCodes(single ? own : [...codes, ...own]));
  }

  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <fieldset aria-label={t("controls.categories.title")} className="tw:flex tw:min-w-0 tw:flex-wrap tw:gap-2">
        {CATEGORY_IDS.map((id) => (
          <SelectableTile
            key={id}
            variant="chip"
            selected={chosen.includes(id)}
            disabled={disabled}
            onClick={() => toggle(id)}
          >
            {t(`categories.${id}`)}
          </SelectableTile>
        ))}
      </fieldset>
      <p className="tw:text-sm tw:text-ink-soft">
        {codes.length ? t("controls.categories.chosenHint") : t("controls.categories.anyHint")}
      </p>
      <DisclosurePanel title={t("controls.categories.more")} defaultOpen={others.length > 0}>
        <p className="tw:mt-0 tw:mb-3 tw:text-sm tw:text-ink-soft">{t("controls.categories.moreHint")}</p>
        <TagsInput
          aria-label={t("controls.categories.more")}
          value={others}
          inputValue={typed}
          onInputChange={onType}
          onChange={(tags) => onChange(normaliseCodes([...named, ...tags]))}
          validateTag={(tag) => (isCategoryCode(tag) ? undefined : t("controls.categories.invalidCode"))}
          placeholder={t("controls.categories.codePlaceholder")}
          addButtonLabel={t("controls.categories.addCode")}
          addOnBlur
          disabled={disabled}
        />
      </DisclosurePanel>
    </div>
  );
}
