/*
 * Shows the dialog in which an add-on is created or edited, with its variants when it is new. The
 * form's state comes from `useAddonForm` and goes to the row dialog; the field groups take no
 * values as props but read them through `useForm`, so they must be rendered inside that dialog.
 * The choice for variants steers the rest: it hides the shared stock, decides whether table types
 * are offered and can block creation. Variants are gathered in a second dialog and stay in this
 * form's values until the form is submitted.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FigureTextField } from "@/kernel/form/FigureInput";
import { getRouteConfig } from "@/kernel/frame/white-label";
import { UploadField } from "@/kernel/form/upload-fields";
import { Textarea } from "@/kit/inputs/Textarea";
import { TextField } from "@/kit/form/TextField";
import { Field, FieldRow } from "@/kit/form/Field";
import { useForm } from "@/kit/form/useForm";
import { FieldGroup, FlagField } from "../form/fields";
import { AddRowButton } from "../form/RowButton";
import { RowFormDialog } from "../form/RowFormDialog";
import type { AddOnFormContext, AddOnFormValues, VariantValues } from "./add-on-values";
import { AddOnPrerequisiteSelector } from "./AddOnPrerequisiteSelector";
import { AddVariantsModal } from "./AddVariantsModal";
import { StockField } from "./StockField";
import { useAddonForm, type AddOnFormOptions } from "./useAddonForm";
import { VariantTable } from "./VariantTable";

interface AddOnFormDialogProps extends AddOnFormOptions {
  isOpen: boolean;
}

/**
 * Only an explicit `false` hides the variants; a route without `behavior`, or without this
 * setting, offers them.
 */
const offersVariants = () => getRouteConfig("/event/:id/tickets").behavior?.useAddOnsWithVariants !== false;

/** Creates or edits an add-on. It reloads the list; telling of success is the host's. */
export function AddOnFormDialog({ isOpen, ...options }: AddOnFormDialogProps) {
  // The form is mounted only while the dialog is open, so each opening starts from the options
  // given then. The key does the same when the host goes straight from one add-on to another: a
  // change from id 12 to id 13 makes a new form instead of keeping the typed values of 12.
  return isOpen && <OpenDialog key={`${options.mode} ${options.initialValues?.id}`} {...options} />;
}

function OpenDialog(options: AddOnFormOptions) {
  const { t } = useTranslation("events");
  // `context` holds the ticket and table options and the event id. They aren't form values, so
  // they are handed to the advanced fields as a prop.
  const { form, context } = useAddonForm(options);
  // A new add-on with variants switched on can't be created while its list is empty. One that has
  // an id is exempt, because `VariantsField` then shows no list that could be filled.
  return (
    <RowFormDialog
      form={form}
      title={t(`addons.${options.mode}Title`)}
      createLabel={t("addons.createAddon")}
      isSubmitDisabled={(values) => values.hasVariant && !values.id && !values.variants.length}
      advanced={<AdvancedFields context={context} />}
      onClose={options.onClose}
    >
      <MainFields />
    </RowFormDialog>
  );
}

function MainFields() {
  const { t } = useTranslation("events");
  const { values } = useForm<AddOnFormValues>();
  // With variants each one has its own stock, so the shared stock field goes away. The fields for
  // further currencies are bound by position, as `currencies.0.faceValue`, so each must keep the
  // index of its entry in `values.currencies`; without entries only the main price is shown.
  return (
    <>
      <TextField name="name" label={t("common:name")} placeholder={t("addons.namePlaceholder")} required isFirst />
      <FieldRow>
        <FigureTextField name="price" label={t("common:price")} currency={values.selectedCurrency} required />
        {!values.hasVariant && <StockField isOnSale={!!values.id} />}
        {values.currencies.map(({ currency }, index) => (
          <FigureTextField
            key={currency}
            name={`currencies.${index}.faceValue`}
            label={t("tickets.priceIn", { currency })}
            currency={currency}
          />
        ))}
      </FieldRow>
      {offersVariants() && <VariantsField />}
    </>
  );
}

function VariantsField() {
  const { t } = useTranslation("events");
  const { values, set } = useForm<AddOnFormValues>();
  const [isAdding, setAdding] = useState(false);
  const label = t("addons.enableVariants");

  // Once the add-on exists the switch only shows its state, with the reason why it can't be
  // changed in that direction.
  if (values.id) {
    const reason = t(values.hasVariant ? "addons.variantsCannotBeDisabled" : "addons.variantsCannotBeAvailable");
    return <FlagField name="hasVariant" label={label} description={reason} disabled />;
  }
  // The switch is locked while the list has rows, so all of them must be removed before variants
  // can be turned off again. What the second dialog collects is appended to the list, not put in
  // its place.
  return (
    <FlagField
      name="hasVariant"
      label={label}
      description={values.hasVariant && t("addons.enableVariantsCreationTooltip")}
      disabled={values.variants.length > 0}
    >
      <Field<VariantValues[]> name="variants" className="tw:gap-3">
        {(field) => (
          <>
            <VariantTable variants={field.value} onChange={field.set} />
            <AddRowButton onClick={() => setAdding(true)}>{t("addons.addVariants")}</AddRowButton>
          </>
        )}
      </Field>
      {isAdding && (
        <AddVariantsModal
          existing={values.variants}
          onApply={(added) => set("variants", [...values.variants, ...added])}
          onClose={() => setAdding(false)}
        />
      )}
    </FlagField>
  );
}

function AdvancedFields({ context }: { context: AddOnFormContext }) {
  const { t } = useTranslation("events");
  const { values } = useForm<AddOnFormValues>();
  const { ticketOptions, tableOptions } = context;
  // An add-on without variants can always require table types. One with variants gets them only
  // while its selection already holds one, so that it stays visible and can be taken out. With
  // table option 7, a selection of 3 and 7 shows the tables and a selection of 3 alone doesn't;
  // unticking the last table therefore removes the column.
  const offersTables =
    !values.hasVariant || tableOptions.some(({ value }) => values.prerequisiteTicketTypeIds.includes(value));
  return (
    <>
      <FieldGroup title={t("tickets.groups.texts")}>
        <Field<string> name="description" label={t("common:description")}>
          {({ id, value, set }) => (
            <Textarea
              id={id}
              rows={3}
              value={value}
              placeholder={t("addons.descriptionPlaceholder")}
              onChange={({ target }) => set(target.value)}
            />
          )}
        </Field>
        <UploadField
          name="imageUrl"
          label={t("addons.photoVideo")}
          title={t("addons.uploadPhotoVideo")}
          accept="image/*,video/*"
        />
      </FieldGroup>
      <FieldGroup title={t("addons.rulesTitle")}>
        <FlagField name="active" label={t("common:enabled")} />
        {/* The types of an event that doesn't exist yet have no ids to require. */}
        {(context.eventId || ticketOptions.length > 0) && (
          <FlagField name="ticketTypeNeeded" label={t("addons.limitToCertainTicketTypes")}>
            <Field<string[]> name="prerequisiteTicketTypeIds">
              {({ value, set }) => (
                <AddOnPrerequisiteSelector
                  tickets={ticketOptions}
                  tables={offersTables ? tableOptions : undefined}
                  value={value}
                  onChange={set}
                />
              )}
            </Field>
          </FlagField>
        )}
        <FlagField name="flagLimitToTicketQuantity" label={t("addons.limitToTicketQuantity")} />
        <FieldRow>
          <FigureTextField name="maxQuantity" label={t("addons.maximumQuantityOptional")} />
          <FigureTextField name="limitPerTicket" label={t("addons.limitPerTicketOptional")} />
        </FieldRow>
        <FlagField name="withholdFromResale" label={t("addons.withholdFromResale")} />
      </FieldGroup>
    </>
  );
}
