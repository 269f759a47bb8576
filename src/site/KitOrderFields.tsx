/*
 * Draws the inputs of an equipment order: a quantity for each item on offer, the dates, the place
 * and a note. The values live in the surrounding form, where each quantity is kept under a name
 * that `quantityName` makes from the item's id. Without items, a warning takes the place of the
 * quantities, while the other fields stay.
 */
import { FieldRow } from "@/kit/form/Field";
import { DateField, NumberField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import type { PriceListItem } from "./equipment";
import { quantityName, type NEW_KIT_ORDER } from "./kit-order";
import { useEquipmentLabels } from "./useEquipmentLabels";

/**
 * A quantity is held to the stock first and then to the limit, where null means no limit. With 10
 * available and a limit of 4, an entry of 12 gets the stock message, 6 gets the limit message and
 * 4 passes.
 */
interface KitOrderFieldsProps {
  /** What is on offer. */
  items: Pick<PriceListItem, "id" | "name" | "priceCents" | "currency" | "available" | "limit">[];
}

/** How many of each thing a team needs, when and where. */
export function KitOrderFields({ items }: KitOrderFieldsProps) {
  const { t, format } = useEquipmentLabels();
  // Read from the live form values, so the end date is checked against the start as it now stands.
  // An end on the same day passes, and so does any end while no start is entered.
  const { neededFrom } = useForm<typeof NEW_KIT_ORDER>().values;
  return (
    <>
      {items.length ? (
        <fieldset className="tw:flex tw:flex-col tw:gap-3 tw:border-0">
          <legend className="tw:mb-2 tw:font-medium">{t("drawer.items")}</legend>
          {items.map(({ id, name, priceCents, currency, available, limit }) => (
            <NumberField
              key={id}
              name={`quantities.${quantityName(id)}`}
              label={`${name} · ${priceCents ? format.money(priceCents, currency) : t("offer.free")}`}
              hint={t("newOrder.available", { count: available })}
              check={(quantity) =>
                (quantity > available && t("errors.codes.not_enough_stock_count", { count: available })) ||
                (limit !== null && quantity > limit && t("errors.codes.over_limit_count", { count: limit }))
              }
            />
          ))}
        </fieldset>
      ) : (
        <Callout iconName="warning">{t("priceList.empty")}</Callout>
      )}
      <FieldRow>
        <DateField name="neededFrom" label={t("newOrder.from")} />
        <DateField
          name="neededUntil"
          label={t("newOrder.until")}
          check={(day) => !!day && day < neededFrom && t("newOrder.endsBeforeStart")}
        />
      </FieldRow>
      <TextField name="deliveryLocation" label={t("newOrder.place")} maxLength={200} />
      <TextAreaField name="note" label={t("takeBack.note")} rows={2} maxLength={1000} />
    </>
  );
}
