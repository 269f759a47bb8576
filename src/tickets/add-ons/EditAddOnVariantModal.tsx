import { useTranslation } from "react-i18next";
import { showToast } from "@/kit/popups/toast";
import { TextField } from "@/kit/form/TextField";
import { FormDialog } from "@/kernel/form/FormDialog";
import type { AddOn, AddOnEntry } from "../add-on";
import { changedAttributes, useRequestKey } from "../form/useRowForm";
import { useAddonMutations } from "../inventory-queries";
import { validateVariant } from "./add-on-validation";
import { BLANK_VARIANT, toVariantPayload, toVariantValues, type VariantValues } from "./add-on-values";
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
  const { createAddonMutation: create, updateAddonMutation: update } = useAddonMutations(eventId);
  const requestKeyFor = useRequestKey();
  const initialValues = variant ? toVariantValues(variant) : BLANK_VARIANT;
  const others = group.variants.filter((other) => other.id !== variant?.id);

  async function save(values: VariantValues) {
    const sent = toVariantPayload(values);
    await (variant
      ? update.mutateAsync({ addonId: variant.id, payload: changedAttributes(toVariantPayload(initialValues), sent) })
      : create.mutateAsync({ payload: { ...sent, addOnGroupId: group.id }, requestKey: requestKeyFor(values) }));
    showToast(t("addons.variantSaved"));
  }

  return (
    <FormDialog
      size="sm"
      title={t(variant ? "addons.editVariantTitle" : "addons.addVariant")}
      submitLabel={t("common:save")}
      initialValues={initialValues}
      validate={(values) => validateVariant(values, others, t)}
      onSubmit={save}
      onClose={onClose}
    >
      <TextField name="name" label={t("common:name")} placeholder={t("addons.variantPlaceholder")} required isFirst />
      <StockField />
    </FormDialog>
  );
}
