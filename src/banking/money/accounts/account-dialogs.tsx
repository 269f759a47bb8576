/*
 * Provides the two forms for global accounts: one opens a new account, the other changes an
 * account's nickname. In the first, the country decides the currencies and the currency decides
 * the transfer methods, so each change patches the fields that depend on it. Each form hands its
 * values to a banking write, which sends them and words the outcome.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { FieldRow } from "@/kit/form/Field";
import { RadioField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { compareNames } from "@/kit/values/compare-names";
import { BANKING_CURRENCIES } from "../../currencies";
import { useBankingWrite } from "../../useBankingWrite";
import { currenciesForGlobalAccountCountry, globalAccountCountries, transferMethodsFor } from "./account-countries";
import { countryLabel, createGlobalAccount, renameGlobalAccount } from "./global-account";
import type { AccountDraft, GlobalAccount } from "./global-account";

interface Props {
  brandId: string;
  onClose: () => void;
}

/**
 * Shared by both forms, so a name accepted on opening also fits when it is edited.
 */
const NAME_LIMIT = 50;
/**
 * Currency codes are shown as they are, without a translated name.
 */
const toOption = (value: string) => ({ value, label: value });

/** What follows from a country, or from one of its currencies. */
const choicesFor = (country: string, currency = currenciesForGlobalAccountCountry(country)[0] ?? "") => ({
  currency,
  transferMethod: transferMethodsFor(country, currency)[0] ?? "",
  depositConversionCurrency: "",
});

/**
 * Choosing HK patches the currency to CNY, the first of its local ones, and the method to LOCAL.
 * Changing that currency to AUD moves the method to SWIFT, the one way HK receives it. Without
 * these patches the form could keep a method or currency that the new choice doesn't have.
 */
export function CreateGlobalAccountModal({ brandId, onClose }: Props) {
  const { t } = useTranslation("banking", { keyPrefix: "globalAccounts" });
  const { t: errors } = useTranslation("banking", { keyPrefix: "errors" });
  const create = useBankingWrite({
    brandId,
    // The draft goes over as the form holds it; createGlobalAccount trims the name and turns empty
    // choices into absent ones.
    write: (draft: AccountDraft, attempt) => createGlobalAccount(brandId, draft, attempt),
    success: t("opened"),
    failure: errors("createGlobalAccount"),
  });
  // Sorted by the name that is shown, not by code, so DE stands where the reader's word for
  // Germany belongs.
  const countries = Object.keys(globalAccountCountries)
    .map((value) => ({ value, label: countryLabel(value) }))
    .toSorted((a, b) => compareNames(a.label, b.label));

  // With no country, choicesFor gives empty strings throughout, so the form starts with the
  // currency field disabled and no method choice. The currency becomes required once a country is
  // set. Conversion goes back to none on each change of country or currency: its options leave out
  // the account's own currency, and an earlier pick might now be exactly that one.
  return (
    <FormDialog<AccountDraft>
      size="lg"
      title={t("createModal.title")}
      submitLabel={t("createForm.buttonCreate")}
      initialValues={{ countryCode: "", nickName: "", ...choicesFor("") }}
      onSubmit={create}
      onClose={onClose}
    >
      {({ values: { countryCode, currency }, patch }) => (
        <>
          <FieldRow>
            <SelectField
              name="countryCode"
              label={t("country")}
              required
              isDropdownSearchable
              options={countries}
              onChange={(country) => patch(choicesFor(country))}
            />
            <SelectField
              name="currency"
              label={t("currency")}
              required={!!countryCode}
              disabled={!countryCode}
              options={currenciesForGlobalAccountCountry(countryCode).map(toOption)}
              onChange={(chosen) => patch(choicesFor(countryCode, chosen))}
            />
          </FieldRow>
          {currency && (
            <RadioField
              name="transferMethod"
              label={t("methods")}
              required
              options={transferMethodsFor(countryCode, currency).map((value) => {
                // Both methods need a label and a hint, and the two texts share this key.
                const key = value === "LOCAL" ? "local" : "swift";
                return {
                  value,
                  label: t(`createForm.transferMethod.${key}`),
                  description: t(`createForm.transferMethodHint.${key}`),
                };
              })}
            />
          )}
          <FieldRow>
            <TextField
              name="nickName"
              label={t("editModal.labelNickname")}
              placeholder={t("editModal.placeholderNickname")}
              maxLength={NAME_LIMIT}
            />
            <SelectField
              name="depositConversionCurrency"
              label={t("convertsTo")}
              hint={t("createForm.convertsToHint")}
              isDropdownSearchable
              options={[
                { value: "", label: t("createForm.noConversion") },
                ...BANKING_CURRENCIES.filter((code) => code !== currency).map(toOption),
              ]}
            />
          </FieldRow>
        </>
      )}
    </FormDialog>
  );
}

/**
 * Takes the account as it was in the row. Unlike on opening, the nickname is required here, so the
 * form can't be used to go back to the title made of country and currencies.
 */
export function EditGlobalAccountNicknameModal({ brandId, account, onClose }: Props & { account: GlobalAccount }) {
  const { t } = useTranslation("banking");
  const rename = useBankingWrite({
    brandId,
    // Just the name comes from the form; the account's id comes from the props, so the request
    // concerns the account that the dialog was opened for.
    write: ({ nickName }: { nickName: string }, attempt) => renameGlobalAccount(brandId, account.id, nickName, attempt),
    success: t("globalAccounts.renamed"),
    failure: t("errors.updateGlobalAccount"),
  });
  // The required prop carries the message itself here, not a plain true. The field starts with the
  // present nickname, which is empty for an account that was never named.
  return (
    <FormDialog
      size="sm"
      title={t("globalAccounts.editModal.title")}
      submitLabel={t("globalAccounts.editModal.buttonSave")}
      // The title doesn't say which account it was.
      draftName={false}
      initialValues={{ nickName: account.nickName }}
      onSubmit={rename}
      onClose={onClose}
    >
      <TextField
        name="nickName"
        label={t("globalAccounts.editModal.labelNickname")}
        placeholder={t("globalAccounts.editModal.placeholderNickname")}
        required={t("globalAccounts.editModal.validation.nicknameRequired")}
        maxLength={NAME_LIMIT}
        isFirst
      />
    </FormDialog>
  );
}
