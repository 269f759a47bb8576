/*
 * Edits two form values as one control: the text `stock` and the switch `stockUnlimited`. Both
 * come from the surrounding form through `useField`, so nothing is stored here and the field has
 * to be rendered inside such a form. The switch decides whether the number is required, shown and
 * open to typing.
 */
import { useTranslation } from "react-i18next";
import { FigureInput } from "@/kernel/form/FigureInput";
import { FormControl } from "@/kit/form/FormControl";
import { Toggle } from "@/kit/inputs/Toggle";
import { useField } from "@/kit/form/useForm";

/** The `stock` of an add-on or a variant, with its `stockUnlimited`. Once it is on sale, that is what is left of it. */
export function StockField({ isOnSale = false }) {
  const { t } = useTranslation("events");
  const { id, value, error, set, leave } = useField<string>("stock");
  // Switching to unlimited leaves the text in `stock` alone and only hides it, so the earlier
  // number shows again when the switch goes off.
  const unlimited = useField<boolean>("stockUnlimited");
  // The hint tests a text, not a number, so a stock of "0" still says how many are left, while an
  // empty one says nothing.
  return (
    <FormControl
      data-field-name="stock"
      label={t("addons.stock")}
      htmlFor={id}
      required={!unlimited.value}
      hint={isOnSale && !unlimited.value && value && t("addons.left", { stock: value })}
      error={error}
    >
      <div className="tw:flex tw:items-center tw:gap-3">
        <FigureInput
          id={id}
          value={unlimited.value ? "" : value}
          placeholder={unlimited.value ? "∞" : undefined}
          disabled={unlimited.value}
          className="tw:min-w-0 tw:flex-1"
          onChange={set}
          onBlur={leave}
        />
        <Toggle
          checked={unlimited.value}
          onText={t("addons.unlimited")}
          className="tw:shrink-0"
          onChange={(_, isOn) => unlimited.set(isOn)}
        />
      </div>
    </FormControl>
  );
}
