/*
 * Collects the details for requesting a text number and hands them, trimmed, to the caller's
 * `onSubmit`. The sender supplies the countries and the words for prices, and the brand's name is
 * filled in to start with.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { CheckboxField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { isValidEmail } from "@/kit/values/email-address";
import type { SmsSender } from "./sms-sender";
import { useSenderWords } from "./useSenderWords";

/**
 * What leaves the dialog. `businessWebsite` may be an empty string, and the agreement isn't
 * included: it only unlocks the submit button.
 */
export type TextNumberRequest = Record<"country" | "businessName" | "businessWebsite" | "contactEmail", string>;

interface Props {
  sender: SmsSender;
  brandName: string;
  /**
   * The promise is passed on to `FormDialog` as the result of its own `onSubmit`.
   */
  onSubmit: (request: TextNumberRequest) => Promise<unknown>;
  onClose: () => void;
}

export function TextNumberRequestDialog({ sender, brandName, onSubmit, onClose }: Props) {
  const { t } = useTranslation("messaging", { keyPrefix: "sms" });
  const { prices, countryName } = useSenderWords(sender);
  // "US" steps in only when the list is empty, so the select has at least one option. With ["CA",
  // "US"] the form starts on "CA" and offers both.
  const [first = "US", ...others] = sender.supportedCountries;
  // The button's check trims as the submit does, so a name of spaces keeps it disabled and " Acme
  // " goes out as "Acme". The website isn't checked there. The registration note follows the
  // country currently selected, not the one the form began with.
  return (
    <FormDialog
      title={t("requestTitle")}
      initialValues={{
        country: first,
        businessName: brandName,
        businessWebsite: "",
        contactEmail: "",
        isAgreed: false,
      }}
      submitLabel={t("requestConfirm")}
      isSubmitDisabled={({ isAgreed, businessName, contactEmail }) =>
        !isAgreed || !businessName.trim() || !isValidEmail(contactEmail.trim())
      }
      onSubmit={({ country, businessName, businessWebsite, contactEmail }) =>
        onSubmit({
          country,
          businessName: businessName.trim(),
          businessWebsite: businessWebsite.trim(),
          contactEmail: contactEmail.trim(),
        })
      }
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <SelectField
            name="country"
            label={t("country")}
            options={[first, ...others].map((value) => ({ value, label: countryName(value) }))}
          />
          {sender.registrationCountries.includes(values.country) && (
            <Callout iconName="clock-2">{t("registrationNote")}</Callout>
          )}
          <TextField
            name="businessName"
            label={t("businessName")}
            hint={t("businessNameHint")}
            maxLength={160}
            required
          />
          <TextField name="businessWebsite" label={t("website")} placeholder="https://" maxLength={255} />
          <TextField
            name="contactEmail"
            type="email"
            label={t("contactEmail")}
            hint={t("contactEmailHint")}
            required
            check={(email) => !isValidEmail(email.trim()) && t("emailInvalid")}
          />
          <p className="tw:font-medium">{t("pricing", prices)}</p>
          <CheckboxField name="isAgreed" label={t("agree")} />
        </>
      )}
    </FormDialog>
  );
}
