/*
 * Shows the form for a new payment link and, once the link exists, its result in the same place. A
 * submitted draft is checked by validatePaymentLinkDraft, whose keys are put into words here, and
 * is then sent through useBankingWrite to createPaymentLink. The link in the answer goes into
 * created, and from then on PaymentLinkCreated is rendered instead of the form. The typed values
 * live in FormDialog; this component keeps just the time it was opened and the link that was made.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { Brand } from "@/kernel/brands/brand";
import { FormDialog } from "@/kernel/form/FormDialog";
import { KeptInMemory } from "@/kernel/form/KeptInMemory";
import { DateField, MultiSelectField, RadioField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { AmountWithCurrencyField } from "../AmountField";
import { BankingEventField } from "../../events/BankingEventField";
import { currenciesForCountry } from "../../currencies";
import { useFxCurrencies } from "../exchange";
import { useBankingWrite } from "../../useBankingWrite";
import {
  buildPaymentLinkBody,
  lastDayAllowed,
  newLinkDraft,
  TITLE_LIMIT,
  validatePaymentLinkDraft,
} from "./link-draft";
import type { PaymentLinkDraft } from "./link-draft";
import { createPaymentLink, linkFailureText, type PaymentLink } from "./payment-link";
import { PaymentLinkCreated } from "./PaymentLinkCreated";

interface Props {
  brand: Brand;
  /**
   * Gets the new link, so that the caller can put its own sending dialog in place of this one.
   */
  onSend: (link: PaymentLink) => void;
  onClose: () => void;
}

export function CreatePaymentLinkDialog({ brand, onSend, onClose }: Props) {
  const { t } = useTranslation("vaultMoney", { keyPrefix: "links.create" });
  // Taken once, so that the date picker's limits and the check in validate use the same moment for
  // as long as the dialog is open. With a new Date in each render, the last allowed day could move
  // on between the choice and the submit.
  const [now] = useState(() => new Date());
  const [created, setCreated] = useState<PaymentLink>();
  // USD is taken only when the country has no currency listed; otherwise the first one listed is
  // the default.
  const [defaultCurrency = "USD"] = currenciesForCountry(brand.country);
  const offered = useFxCurrencies(brand.id).data?.buy;
  // While the currencies load, and when that read fails or lists none, the form still offers the
  // default currency. The length is tested because an empty array is itself truthy.
  const codes = offered?.length ? offered : [defaultCurrency];
  const create = useBankingWrite({
    brandId: brand.id,
    creates: "vpl",
    identity: buildPaymentLinkBody,
    write: (draft: PaymentLinkDraft, attempt) => createPaymentLink(brand.id, draft, attempt),
    failure: linkFailureText(t("errors.failed")),
    onSuccess: setCreated,
  });
  // Stands below the hooks, since an early return above one would change the number of hooks
  // called between renders.
  if (created) return <PaymentLinkCreated link={created} onSend={() => onSend(created)} onClose={onClose} />;

  // Puts the keys into words by field: a title of 101 characters gives titleTooLong, so the text
  // of errors.titleTooLong with 100 as max. The limit is passed with every key, and texts without
  // a placeholder for it ignore it.
  const validate = (draft: PaymentLinkDraft) =>
    Object.fromEntries(
      Object.entries(validatePaymentLinkDraft(draft, now)).map(([name, key]) => [
        name,
        t(`errors.${key}`, { max: TITLE_LIMIT }),
      ]),
    );

  return (
    <FormDialog<PaymentLinkDraft>
      title={t("title")}
      submitLabel={t("submit")}
      initialValues={newLinkDraft(defaultCurrency)}
      draftName={false}
      validate={validate}
      onSubmit={(draft, { keepEditing }) => {
        keepEditing();
        return create(draft);
      }}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <KeptInMemory />
          <TextField
            name="title"
            label={t("titleLabel")}
            hint={t("titleHint")}
            placeholder={t("titlePlaceholder")}
            required
            isFirst
          />
          <RadioField
            name="amountMode"
            label={t("amountLabel")}
            options={[
              { value: "fixed", label: t("amountFixed") },
              { value: "payerChooses", label: t("amountPayerChooses") },
            ]}
          />
          {values.amountMode === "fixed" ? (
            <AmountWithCurrencyField
              name="amount"
              label={t("amountFixedLabel")}
              required
              currencyField={{ name: "currency", label: t("currencyLabel"), codes }}
            />
          ) : (
            <MultiSelectField
              name="supportedCurrencies"
              label={t("currenciesLabel")}
              hint={t("currenciesHint")}
              required
              isDropdownSearchable
              options={codes.map((value) => ({ value, label: value }))}
            />
          )}
          <RadioField
            name="uses"
            label={t("usesLabel")}
            options={(["singleUse", "reusable"] as const).map((value) => ({
              value,
              label: t(value),
              description: t(`${value}Hint`),
            }))}
          />
          <DisclosurePanel title={t("moreOptions")}>
            <div className="tw:flex tw:flex-col tw:gap-4">
              <TextAreaField
                name="description"
                label={t("descriptionLabel")}
                hint={t("descriptionHint")}
                maxLength={500}
              />
              <BankingEventField name="eventId" brandId={brand.id} label={t("eventLabel")} hint={t("eventHint")} />
              <RadioField
                name="expiry"
                label={t("expiryLabel")}
                options={[
                  { value: "never", label: t("expiryNever") },
                  { value: "onDate", label: t("expiryOnDate") },
                ]}
              />
              {values.expiry === "onDate" && (
                <DateField
                  name="expiresOn"
                  label={t("expiryDateLabel")}
                  placeholder={t("expiryPlaceholder")}
                  required
                  minDate={now}
                  maxDate={lastDayAllowed(now)}
                />
              )}
            </div>
          </DisclosurePanel>
        </>
      )}
    </FormDialog>
  );
}
