/*
 * Edits one variant of an existing group, or adds one when no `variant` is given. That one prop
 * decides the title, the starting values, whether a draft is kept under the variant's id and
 * whether the save updates or creates. The form passes its values together with the saved ones to
 * `save`, which sends them and refreshes the event's data.
 */
import { useTranslation } from "react-i18next";
import { asListed } from "@/kernel/form/as-listed";
import { changesOf } from "@/kernel/form/form-values";
import { TextField } from "@/kit/form/TextField";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { AddonsApi } from "../add-on-service";
import { addOnsQuery } from "../inventory-queries";
import type { AddOn, AddOnEntry } from "../add-on";
import { validateVariant } from "./add-on-validation";
import { BLANK_VARIANT, stockBesideSales, toVariantPayload, toVariantValues } from "./add-on-values";
import type { VariantValues } from "./add-on-values";
import { StockField } from "./StockField";

interface Props {
  eventId: string;
  group: AddOnEntry;
  /** Without it the dialog adds one to the group. */
  variant?: AddOn;
  onClose: () => void;
}

export function EditAddOnVariantModal({ eventId, group, variant, onClose }: Props) {
  const { t } = useTranslation("events");
  const initialValues = variant ? toVariantValues(variant) : BLANK_VARIANT;
  // The variant itself is left out, or its unchanged name would clash with itself. For a new one
  // no id matches, so all the group's variants are compared.
  const others = group.variants.filter((other) => other.id !== variant?.id);

  const save = useWrite({
    write({ values, saved }: Record<"values" | "saved", VariantValues>, { key }) {
      const sent = toVariantPayload(values);
      // An update is the difference between two payloads built in the same way: if only the stock
      // went from 10 to 8, the name isn't sent. A new variant is sent whole, with the id of its
      // group and the key of this request.
      return variant
        ? AddonsApi.updateAddon(variant.id, changesOf(toVariantPayload(saved), sent))
        : AddonsApi.createAddon(eventId, { ...sent, addOnGroupId: group.id }, { requestKey: key });
    },
    refreshes: { eventId },
    success: t("addons.variantSaved"),
  });

  // For an existing variant, `now` follows its row in the add-on list, with the listed stock set
  // against the stock that the dialog opened with. A new variant has no row to follow.
  return (
    <FormDialog
      size="sm"
      title={t(variant ? "addons.editVariantTitle" : "addons.addVariant")}
      submitLabel={t("common:save")}
      draftPlace={variant && `add-on/${variant.id}`}
      initialValues={initialValues}
      now={
        variant &&
        asListed(addOnsQuery(eventId), variant, ({ name, stock }) =>
          toVariantValues({ name, stock: stockBesideSales(variant.stock, stock) }),
        )
      }
      validate={(values) => validateVariant(values, others, t)}
      onSubmit={(values, { saved }) => save({ values, saved })}
      onClose={onClose}
    >
      <TextField name="name" label={t("common:name")} placeholder={t("addons.variantPlaceholder")} required isFirst />
      <StockField isOnSale={!!variant} />
    </FormDialog>
  );
}
