import { FormikProvider, useFormik } from "formik";
import { useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { TextField } from "@/kit/form/TextField";
import { FieldRow } from "@/kit/form/Field";
import { validateVariant } from "./add-on-validation";
import { BLANK_VARIANT, type VariantValues } from "./add-on-values";
import { StockField } from "./StockField";
import { VariantTable } from "./VariantTable";

interface Props {
  /** The variants that the add-on has already. */
  existing: readonly { name: string }[];
  onApply: (variants: VariantValues[]) => void;
  onClose: () => void;
}

/** Collects variants one after another, and hands them over together. */
export function AddVariantsModal({ existing, onApply, onClose }: Props) {
  const { t } = useTranslation("events");
  const [pending, setPending] = useState<VariantValues[]>([]);
  const element = useRef<HTMLFormElement>(null);
  const validate = (variant: VariantValues) => validateVariant(variant, [...existing, ...pending], t);
  const form = useFormik({
    initialValues: BLANK_VARIANT,
    validate,
    onSubmit(variant, { resetForm }) {
      setPending([...pending, variant]);
      resetForm();
      element.current?.querySelector("input")?.focus();
    },
  });

  function apply() {
    // A variant that was typed but not added yet isn't dropped.
    const typed = form.values.name.trim() ? [form.values] : [];
    if (typed.length && Object.keys(validate(form.values)).length) return void form.submitForm();
    onApply([...pending, ...typed]);
    onClose();
  }

  return (
    <BaseModal
      isOpen
      title={t("addons.addVariant")}
      onClose={onClose}
      shouldCloseOnOverlayClick={!pending.length}
      actions={
        <>
          <Button variant="tertiary" onClick={onClose}>
            {t("common:cancel")}
          </Button>
          <Button disabled={!pending.length} onClick={apply}>
            {t("common:apply")}
          </Button>
        </>
      }
    >
      <FormikProvider value={form}>
        <form
          ref={element}
          noValidate
          className="tw:flex tw:flex-col tw:gap-4"
          onSubmit={(event) => {
            event.preventDefault();
            // React hands it on to the form around this dialog, although the page doesn't nest them.
            event.stopPropagation();
            void form.submitForm();
          }}
        >
          <FieldRow>
            <TextField
              name="name"
              label={t("common:name")}
              placeholder={t("addons.variantPlaceholder")}
              required
              isFirst
            />
            <StockField />
          </FieldRow>
          <Button type="submit" variant="tertiary" fitContent startIcon={<Icon name="plus" size={14} />}>
            {t("common:add")}
          </Button>
          <VariantTable variants={pending} onChange={setPending} />
        </form>
      </FormikProvider>
    </BaseModal>
  );
}
