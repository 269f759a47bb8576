/*
 * Holds the create and edit dialogs for cardholders, which share one set of fields. The fields
 * decide what is required by whether saved values were passed and whether the identity now differs
 * from them. Creating posts the full set of values, whereas editing first fetches the current
 * record, puts the user's changes onto it and posts only the groups that differ. The conversion
 * between form values and request bodies is left to cardholder-values.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readRecord, readText } from "@/kernel/api/loose-values";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { layOver } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { KeptInMemory } from "@/kernel/form/KeptInMemory";
import { FieldRow } from "@/kit/form/Field";
import { DateField, PhoneField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { BankCountryField } from "../../BankCountryField";
import { bankingPath, fetchForSave } from "../../requests/banking-reads";
import { ConsentChecklist } from "../../opening/ConsentChecklist";
import { bankCountryCode } from "../../currencies";
import { useBankingWrite } from "../../useBankingWrite";
import { FieldGroup } from "../controls/CardControlsEditor";
import { allCardholdersQuery, cardholderPath, type Cardholder } from "./cardholder";
import { cardholderValues, hasNewIdentity, hasPostalAddress, isEmailAddress, isOldEnough } from "./cardholder-values";
import { MINIMUM_AGE, toChange, toCreateBody, type CardholderValues } from "./cardholder-values";

/**
 * Used for both addresses: with the prefix "postal_" the field names match the postal keys of
 * CardholderValues. The state is never required.
 */
function AddressFields({ prefix = "", isRequired }: { prefix?: string; isRequired: boolean }) {
  const { t } = useTranslation("banking");
  // Gives false or the message to show, so one expression both switches the rule on and words it.
  const needed = (what: string) => isRequired && t(`createCardholder.validation.${what}Required`);
  return (
    <FieldRow>
      <TextField
        name={`${prefix}street_address`}
        label={t("common.labelStreetAddress")}
        required={needed("streetAddress")}
        className="tw:sm:col-span-2"
      />
      <TextField name={`${prefix}city`} label={t("common.labelCity")} required={needed("city")} />
      <TextField name={`${prefix}state`} label={t("createCardholder.labelState")} />
      <TextField name={`${prefix}postcode`} label={t("createCardholder.labelPostcode")} required={needed("postcode")} />
      <BankCountryField name={`${prefix}country_code`} label={t("common.labelCountry")} required={needed("country")} />
    </FieldRow>
  );
}

/** `saved` is given for an edit, whose identity is checked only once it has been changed. */
function CardholderFields({ brandId, saved }: { brandId: string; saved?: CardholderValues }) {
  const { t } = useTranslation("banking");
  const { values } = useForm<CardholderValues>();
  // A new cardholder is always checked. An edit is checked once a name, the birth date or the
  // primary address differs from the saved values, and no longer if it is changed back.
  const isChecked = !saved || hasNewIdentity(values, saved);
  const needed = (what: string) => isChecked && t(`createCardholder.validation.${what}Required`);
  // On an edit the email is locked, as toChange never sends it, and the mobile number may be left
  // empty. Typing into any postal field makes the postal address required, since it is sent whole.
  // The consent list appears together with the identity check, because only a new identity carries
  // a consent.
  return (
    <>
      <FieldRow>
        <TextField name="first_name" label={t("common.labelFirstName")} required={needed("firstName")} isFirst />
        <TextField name="last_name" label={t("common.labelLastName")} required={needed("lastName")} />
        <TextField
          name="email"
          type="email"
          label={t("common.labelEmail")}
          disabled={!!saved}
          required={!saved && needed("email")}
          check={(email) => !saved && !isEmailAddress(email) && t("createCardholder.validation.emailInvalid")}
        />
        <PhoneField
          name="mobile_number"
          label={t("cardholderDetails.labelMobileNumber")}
          startCountry={values.country_code}
          required={!saved && needed("mobile")}
        />
        <DateField
          name="date_of_birth"
          label={t("common.labelDateOfBirth")}
          minDate={new Date(1900, 0, 1)}
          required={needed("dob")}
          check={(day) =>
            isChecked && !isOldEnough(day) && t("createCardholder.validation.dobMinAge", { age: MINIMUM_AGE })
          }
        />
      </FieldRow>
      <FieldGroup title={t("cardholderDetails.sectionPrimaryAddress")}>
        <AddressFields isRequired={isChecked} />
      </FieldGroup>
      <DisclosurePanel title={t("cardholderDetails.sectionPostalAddress")} defaultOpen={hasPostalAddress(values)}>
        <AddressFields prefix="postal_" isRequired={hasPostalAddress(values)} />
      </DisclosurePanel>
      {isChecked && <ConsentChecklist brandId={brandId} purpose="cardholder" countryCode={values.country_code} />}
    </>
  );
}

/**
 * onCreated lets a caller go on with the new cardholder's id; it is optional, as the list page
 * doesn't need it.
 */
interface CreateProps {
  onCreated?: (cardholderId: string) => void;
  onClose: () => void;
}

export function CreateCardholderModal({ onCreated, onClose }: CreateProps) {
  const { t } = useTranslation("banking");
  // The brand's country is the starting choice for the address, and through it for the phone field
  // and the consent list.
  const { id: brandId, country } = useOpenBrand();
  const create = useBankingWrite({
    brandId,
    creates: "cardholder",
    // The attempt's id goes into the body as request_id, and the attempt itself also goes to the
    // client.
    write: (values: CardholderValues, attempt) =>
      apiClient.post(
        bankingPath(brandId, "cardholders"),
        { ...toCreateBody(values), request_id: attempt.requestId },
        attempt,
      ),
    success: t("createCardholder.created"),
    failure: t("errors.createCardholder"),
    // The response is read loosely, so a reply without an id still counts as created but doesn't
    // call onCreated.
    onSuccess({ data }) {
      const id = readText(readRecord(readRecord(data).cardholder).cardholder_id);
      if (id) onCreated?.(id);
    },
  });
  return (
    <FormDialog
      id="create-cardholder-form"
      size="lg"
      title={t("createCardholder.modalTitle")}
      initialValues={{ ...cardholderValues(), country_code: bankCountryCode(country) }}
      submitLabel={t("createCardholder.buttonSubmit")}
      draftName={false}
      staysWhileSubmitting
      onSubmit={create}
      onClose={onClose}
    >
      <KeptInMemory name="cardholder" />
      <CardholderFields brandId={brandId} />
    </FormDialog>
  );
}

export function EditCardholderModal({ cardholder, onClose }: { cardholder: Cardholder; onClose: () => void }) {
  const { t } = useTranslation("banking", { keyPrefix: "editCardholder" });
  const brandId = useOpenBrand().id;
  // Serves as the form's starting values and as the baseline that tells CardholderFields whether
  // the identity has changed.
  const saved = cardholderValues(cardholder);
  const save = useBankingWrite({
    brandId,
    // Takes both the submitted values and the ones the form started from, since the difference
    // between them is what the user edited.
    async write(edit: Record<"values" | "saved", CardholderValues>, attempt) {
      // An identity is sent whole, so the edits go onto what the bank has by now.
      const all = await fetchForSave(allCardholdersQuery(brandId));
      // Falls back to the record the dialog was opened with if the fresh list no longer has it.
      const held = all.find(({ cardholderId }) => cardholderId === cardholder.cardholderId) ?? cardholder;
      const now = cardholderValues(held);
      // The comparison is with the bank's present values, not the form's starting ones. If the
      // user changed the city while the postcode was changed elsewhere, the identity goes out with
      // the new city and the newer postcode.
      const change = toChange(layOver(now, edit.saved, edit.values), now);
      return apiClient.post(bankingPath(brandId, `${cardholderPath(cardholder)}/update`), change, attempt);
    },
    success: t("toast.success"),
    failure: t("toast.error"),
  });
  // The in-memory name includes the cardholder's id, so values kept for one person don't turn up
  // in the form of another.
  return (
    <FormDialog
      size="lg"
      title={t("modalTitle")}
      initialValues={saved}
      draftName={false}
      staysWhileSubmitting
      onSubmit={(values, submission) => save({ values, saved: submission.saved })}
      onClose={onClose}
    >
      <KeptInMemory name={`cardholder:${cardholder.cardholderId}`} />
      <CardholderFields brandId={brandId} saved={saved} />
    </FormDialog>
  );
}
