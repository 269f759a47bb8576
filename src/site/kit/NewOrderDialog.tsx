import { ShownFailure } from "@/kernel/api/failures";
import { FormDialog } from "@/kernel/form/FormDialog";
import { FieldRow } from "@/kit/form/Field";
import { DateField, NumberField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { organisations } from "@/people/organisations";
import { useCollection } from "@/workspace/useCollection";
import type { PriceListItem } from "../equipment";
import { useEquipmentLabels } from "../useEquipmentLabels";
import { useEquipmentOrderActions } from "../useEquipmentOrderActions";

interface NewOrderDialogProps {
  eventId: string;
  priceList: PriceListItem[];
  onClose: () => void;
}

/** Enters an order that an outside team has placed by phone. */
export function NewOrderDialog({ eventId, priceList, onClose }: NewOrderDialogProps) {
  const { t, format } = useEquipmentLabels();
  const { create } = useEquipmentOrderActions(eventId);
  const teams = useCollection(organisations).rows.filter(({ archived }) => !archived);
  const offered = priceList.filter(({ priceCents }) => priceCents !== null);
  const quantities: Record<string, number | null> = {};
  return (
    <FormDialog
      title={t("newOrder.title")}
      submitLabel={t("newOrder.confirm")}
      initialValues={{
        organisationId: "",
        quantities,
        neededFrom: "",
        neededUntil: "",
        deliveryLocation: "",
        note: "",
      }}
      validate={({ neededFrom, neededUntil }) => ({
        neededUntil: !!neededUntil && neededUntil < neededFrom && t("newOrder.endsBeforeStart"),
      })}
      onSubmit={({ quantities: ordered, ...order }) => {
        const lines = Object.entries(ordered).flatMap(([key, quantity]) =>
          quantity ? { itemId: key.slice(1), quantity } : [],
        );
        if (!lines.length) throw new ShownFailure(t("errors.codes.nothing_ordered"));
        return create({ ...order, lines });
      }}
      onClose={onClose}
    >
      <SelectField
        name="organisationId"
        label={t("newOrder.team")}
        required
        options={teams.map(({ id, name }) => ({ value: id, label: name }))}
      />
      {offered.length ? (
        <fieldset className="tw:m-0 tw:flex tw:flex-col tw:gap-3 tw:border-0 tw:p-0">
          <legend className="tw:mb-2 tw:p-0 tw:font-medium">{t("drawer.items")}</legend>
          {offered.map(({ id, name, priceCents, currency, available, limit }) => (
            <NumberField
              key={id}
              // A bare number would make a list of them.
              name={`quantities.i${id}`}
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
        <DateField name="neededUntil" label={t("newOrder.until")} />
      </FieldRow>
      <TextField name="deliveryLocation" label={t("newOrder.place")} />
      <TextAreaField name="note" label={t("takeBack.note")} rows={2} />
    </FormDialog>
  );
}
