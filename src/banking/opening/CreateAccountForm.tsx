/*
 * Collects the company, its named people and the bank's consent in one form and sends them as a
 * request for an account. The values are kept flat, with the people's names under keys built from
 * `NAMED_PEOPLE`, and `buildBankingAccountRequest` shapes them when they are sent. A refused
 * request either leaves the form open for another try or, for the codes in `NOTICES`, replaces it
 * with a notice. `ConsentChecklist` sits in the same form and follows the country chosen there.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { failureCode } from "@/kernel/api/failures";
import type { Brand } from "@/kernel/brands/brand";
import { CreateBar } from "@/kernel/form/CreateBar";
import { KeptInMemory } from "@/kernel/form/KeptInMemory";
import { Form } from "@/kernel/form/Form";
import { findCountry } from "@/kernel/places/countries";
import { useCountryOptions } from "@/kernel/places/useCountryOptions";
import { useAppSelector } from "@/kernel/store/store";
import { Button } from "@/kit/actions/Button";
import { FieldRow } from "@/kit/form/Field";
import { NumberField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { isValidEmail } from "@/kit/values/email-address";
import { vaultOverviewWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { ConsentChecklist } from "./ConsentChecklist";
import { bankCountryCode } from "../currencies";
import { createBankingAccount } from "../account/useBankingAccount";
import { buildBankingAccountRequest, NAMED_PEOPLE, type AccountValues } from "./account-request";
import { FieldGroup } from "./FieldGroup";
import { OTHER_STRUCTURE } from "./profile";
import { useBrandWrite } from "../requests/useBrandWrite";

/** The refusals that no change to the form mends. */
const NOTICES: Record<string, string | undefined> = {
  USE_FINANCIAL_PROFILE: "createAccount.useFinancialProfile",
  CONSENT_NOT_AVAILABLE: "createAccount.consentNotAvailable",
};

/**
 * The first entry has a special part: it is filled in from the signed-in user, and the "same
 * person" buttons copy from it. Reordering `NAMED_PEOPLE` would move both to someone else.
 */
const [AUTHORISED] = NAMED_PEOPLE;

/** The short way to an account, for a brand without financial profiles. */
export function CreateAccountForm({ brand, onAccountCreated }: { brand: Brand; onAccountCreated?: () => unknown }) {
  const { t } = useTranslation("banking");
  const user = useAppSelector((state) => state.auth.user);
  const countries = useCountryOptions();
  // Holds a translation key, not the text. Once it is set the form is gone, and with it the only
  // way to submit again, so the notice stays until the component is mounted anew.
  const [notice, setNotice] = useState<string>();
  const create = useBrandWrite({
    brandId: brand.id,
    write: (values: AccountValues) => createBankingAccount(brand.id, buildBankingAccountRequest(values)),
    // Also the brand: where it has been given a financial profile meanwhile, the page goes on with that.
    refreshes: { brandId: brand.id },
    success: t("createAccount.toast.success"),
    failure: () => t("createAccount.toast.error"),
    // The parent's callback may return a promise; `void` drops it, so the write doesn't wait for
    // it.
    onSuccess: () => void onAccountCreated?.(),
  });
  async function submit(values: AccountValues) {
    try {
      await create(values);
    } catch (failure) {
      // A code that isn't in `NOTICES`, or a failure without one, gives `undefined`, which keeps
      // the form on screen with what was typed.
      setNotice(NOTICES[failureCode(failure) ?? ""]);
      // Thrown on so that the form learns that the submission failed. Swallowed here, the failure
      // would look like a success to it.
      throw failure;
    }
  }

  // The order of the spreads matters. First each person gets blank names, such as
  // `beneficial_owner_first_name` and `beneficial_owner_last_name`, and then the user's own names
  // overwrite those of the first person. The other way round the blanks would win. `consent`
  // starts as null and is filled by the checklist, whose field has that name by default. The
  // country is looked up first, so one that isn't found starts out blank and has to be chosen.
  const initialValues: AccountValues = {
    email: user?.email ?? "",
    business_name: "",
    business_structure: "",
    country: findCountry(bankCountryCode(brand.country))?.cca2 ?? "",
    city: "",
    ...Object.fromEntries(NAMED_PEOPLE.flatMap((who) => ["first", "last"].map((part) => [`${who}_${part}_name`, ""]))),
    [`${AUTHORISED}_first_name`]: user?.firstName ?? "",
    [`${AUTHORISED}_last_name`]: user?.lastName ?? "",
    ownership_percentage: null,
    consent: null,
  };
  // The last choice can be picked but not sent: the field's check answers it with a message that
  // accounts aren't available for this type of business. Offering it tells such a brand why it
  // can't go on, where a missing option would leave it to pick a wrong one.
  const structures = [
    { value: "COMPANY", label: t("createAccount.businessStructure.company") },
    { value: "PARTNERSHIP", label: t("createAccount.businessStructure.partnership") },
    { value: "SOLE_PROPRIETOR", label: t("createAccount.businessStructure.soleProprietor") },
    { value: OTHER_STRUCTURE, label: t("financialProfile:financialProfile.businessStructures.OTHER_TYPE") },
  ];
  // One text serves both a missing share and one out of range. The share must be above 0 and at
  // most 100, so 0 and 100.5 are refused while 0.5 and 100 pass.
  const outOfRange = t("createAccount.validation.ownershipPercentageRange");

  // The "same person" button copies the names as they are at the click. Later changes to the first
  // person don't follow, and the copied names can still be edited. Only the beneficial owner is
  // asked for a share. The email is checked without the spaces around it, so a pasted address with
  // a trailing space passes. The checklist is given the country from the form's current values and
  // not from the brand, so choosing another country asks for that country's agreements.
  return (
    <Card
      title={t("createAccount.title")}
      subtitle={t("createAccount.subtitle")}
      data-walkthrough={vaultOverviewWalkthrough.anchors.account}
    >
      {notice ? (
        <Callout iconName="warning" role="alert">
          {t(notice)}
        </Callout>
      ) : (
        <Form initialValues={initialValues} onSubmit={submit} draftName={false} className="tw:max-w-3xl">
          {({ values, patch }) => (
            <>
              <KeptInMemory />
              <FieldRow>
                <TextField
                  name="business_name"
                  label={t("createAccount.businessName")}
                  required={t("createAccount.validation.businessNameRequired")}
                />
                <SelectField
                  name="business_structure"
                  label={t("createAccount.structure")}
                  options={structures}
                  required={t("createAccount.validation.businessStructureRequired")}
                  check={(structure) =>
                    structure === OTHER_STRUCTURE &&
                    t("financialProfile:financialProfile.notAvailableForBusinessType.title")
                  }
                />
                <SelectField
                  name="country"
                  label={t("common.labelCountry")}
                  options={countries}
                  isSearchable
                  required={t("createAccount.validation.countryRequired")}
                />
                <TextField name="city" label={t("common.labelCity")} />
                <TextField
                  name="email"
                  type="email"
                  label={t("common.labelEmail")}
                  required={t("createAccount.validation.emailRequired")}
                  check={(email) => !isValidEmail(email.trim()) && t("createAccount.validation.emailInvalid")}
                />
              </FieldRow>
              {NAMED_PEOPLE.map((who) => (
                <FieldGroup
                  key={who}
                  title={t(`createAccount.people.${who}.title`)}
                  hint={t(`createAccount.people.${who}.hint`)}
                  action={
                    who !== AUTHORISED && (
                      <Button
                        variant="tertiary"
                        size="xs"
                        aria-label={t("createAccount.samePersonNamed", {
                          role: t(`createAccount.people.${who}.title`),
                        })}
                        onClick={() =>
                          patch({
                            [`${who}_first_name`]: values[`${AUTHORISED}_first_name`],
                            [`${who}_last_name`]: values[`${AUTHORISED}_last_name`],
                          })
                        }
                      >
                        {t("createAccount.samePerson")}
                      </Button>
                    )
                  }
                >
                  <FieldRow>
                    <TextField
                      name={`${who}_first_name`}
                      label={t("common.labelFirstName")}
                      required={t("createAccount.validation.firstNameRequired")}
                    />
                    <TextField
                      name={`${who}_last_name`}
                      label={t("common.labelLastName")}
                      required={t("createAccount.validation.lastNameRequired")}
                    />
                    {who === "beneficial_owner" && (
                      <NumberField
                        name="ownership_percentage"
                        label={t("createAccount.ownership")}
                        required={outOfRange}
                        check={(share) => (share <= 0 || share > 100) && outOfRange}
                      />
                    )}
                  </FieldRow>
                </FieldGroup>
              ))}
              <ConsentChecklist brandId={brand.id} purpose="account" countryCode={values.country} />
              <CreateBar>{t("createAccount.submit")}</CreateBar>
            </>
          )}
        </Form>
      )}
    </Card>
  );
}
