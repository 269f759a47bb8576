import { Form, Formik, type FormikHelpers } from "formik";
import { useId, useState } from "react";
import { useTranslation } from "react-i18next";
import type { Brand } from "@/kernel/brands/brand";
import { useBrands } from "@/kernel/brands/brand-service";
import { fieldErrorsOf } from "@/kernel/api/failures";
import { CREATE_BRAND } from "@/kernel/brands/brand-actions";
import { isStaffUser } from "@/kernel/roles/roles";
import { reportApiError } from "@/kernel/store/notices";
import { useAppSelector } from "@/kernel/store/store";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { TextField } from "@/kit/form/TextField";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { currenciesOf } from "../../form/event-currency";
import { SelectField } from "../../form/fields";
import { useEventFields } from "../../form/useEventFields";
import { messagesOf, missingErrors } from "../../form/validation";
import { CountrySelect } from "../../form/venue/CountrySelect";
import type { DetailsValues } from "../details-values";
import { payoutCodeOf } from "../payout";

/** The brand that owns the event: one that the user runs, or a new one. */
export function BrandField() {
  const { t } = useTranslation("events", { keyPrefix: "onlineEventForm" });
  const { owner } = useOpenEvent();
  const { values, updateField } = useEventFields<DetailsValues>();
  const isStaff = useAppSelector((state) => isStaffUser(state.auth.user));
  const [isCreating, setCreating] = useState(false);
  const others = (useBrands().data ?? []).filter(
    (brand) => brand.id !== owner.id && (isStaff || brand.isOwner || brand.isAdmin),
  );
  // Staff choose among everybody's brands, where names repeat.
  const options = [owner, ...others].map(({ id, displayName }) => ({
    value: id,
    label: isStaff ? `${displayName} (${id})` : displayName,
  }));

  return (
    <div className="tw:flex tw:items-start tw:gap-2">
      <SelectField
        name="owner"
        label={t("brand")}
        placeholder={t("selectBrand")}
        options={options}
        required
        isSearchable={options.length > 8}
        className="tw:grow"
        onChange={(id) => updateField("owner", id)}
      />
      <Button
        variant="tertiary"
        className="tw:mt-6"
        startIcon={<Icon name="plus" size={16} />}
        onClick={() => setCreating(true)}
      >
        {t("createBrand")}
      </Button>
      {isCreating && (
        <NewBrandDialog
          country={values.country}
          onCreated={({ id }) => updateField("owner", id)}
          onClose={() => setCreating(false)}
        />
      )}
    </div>
  );
}

interface NewBrandDialogProps {
  country: string;
  onCreated: (brand: Brand) => void;
  onClose: () => void;
}

function NewBrandDialog({ country, onCreated, onClose }: NewBrandDialogProps) {
  const { t } = useTranslation("events");
  const id = useId();
  const initialValues = { displayName: "", country };

  async function create(values: typeof initialValues, form: FormikHelpers<typeof initialValues>) {
    const place = { country: payoutCodeOf(values.country), currency: currenciesOf(values.country)[0] };
    try {
      onCreated(await CREATE_BRAND({ displayName: values.displayName.trim(), ...place }));
      onClose();
    } catch (failure) {
      const errors = fieldErrorsOf(failure);
      if (errors) form.setErrors(errors);
      else reportApiError(failure);
    }
  }

  return (
    <Formik
      initialValues={initialValues}
      validate={(values) => missingErrors(values, ["displayName", "country"], messagesOf(t))}
      onSubmit={create}
    >
      {({ isSubmitting }) => (
        <BaseModal
          isOpen
          size="sm"
          title={t("details.createBrand")}
          onClose={onClose}
          actions={
            <Button type="submit" form={id} isLoading={isSubmitting}>
              {t("details.createBrand")}
            </Button>
          }
        >
          <Form id={id} className="tw:flex tw:flex-col tw:gap-4">
            <TextField name="displayName" id={`${id}-name`} label={t("details.brandName")} required />
            <CountrySelect id={`${id}-country`} required />
          </Form>
        </BaseModal>
      )}
    </Formik>
  );
}
