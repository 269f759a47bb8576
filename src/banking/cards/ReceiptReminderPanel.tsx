/*
 * Shows the brand's receipt reminder threshold and lets the owner change it. The loaded settings
 * supply both the sentence on display and the form's starting values, including the version that a
 * save must send back. Anyone else sees the same sentence with a note in place of the form.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { required } from "@/kernel/api/fallback-fields";
import { number, record, text } from "@/kernel/api/record";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { FigureTextField } from "@/kernel/form/FigureInput";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { formatBankingMoney, readMoney } from "../money/amounts";
import { bankingKey } from "../banking-keys";
import { bankingPath, bankingQuery } from "../requests/banking-reads";
import { useBankingWrite } from "../useBankingWrite";

/**
 * The threshold stays text from loading to saving, so the amount is never rounded as a
 * floating-point number on the way.
 */
const CardSettings = record({ threshold: required(text), currency: text, version: number });
/**
 * Accepts 1 to 12 digits, then optionally a point with one or two decimals. "75", "75.5" and
 * "0.50" pass; an empty entry, ".50", "75.", "-5" and "75.505" do not.
 */
const isThreshold = (figure: string) => /^\d{1,12}(\.\d\d?)?$/.test(figure);

export function ReceiptReminderPanel() {
  const { t } = useTranslation("vaultCards", { keyPrefix: "receiptReminder" });
  const { id: brandId, isOwner } = useOpenBrand();
  const settings = useQuery(
    bankingQuery({ key: bankingKey("card-settings")(brandId), path: "card-settings", of: CardSettings }),
  );
  const save = useBankingWrite({
    brandId,
    // Sends the version the form was filled from, not a newer one, so that the server can tell if
    // the settings changed in between. That outcome has its own message under version_conflict.
    write: ({ threshold, version }: { threshold: string; version: number }, attempt) =>
      apiClient.put(bankingPath(brandId, "card-settings"), { threshold, expected_version: version }, attempt),
    success: t("toast.saved"),
    failure: { version_conflict: t("errors.conflict"), 403: t("errors.ownerOnly"), otherwise: t("errors.failed") },
  });
  // The version sits in the initial values without a field, only to reach the save. The button
  // compares numbers, not text, so "50.00" against a stored "50" counts as unchanged and stays
  // disabled. Without a currency, the sentence shows the bare threshold.
  return (
    <Card
      title={t("title")}
      data-walkthrough="vault-cards-receipt-reminder"
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      <LoadState
        of={settings}
        loading={<output className="tw:text-ink-soft">{t("loading")}</output>}
        failedTitle={t("errors.load")}
      >
        {({ threshold, currency, version }) => (
          <>
            <p>{t("body", { amount: currency ? formatBankingMoney(readMoney(threshold, currency)) : threshold })}</p>
            {isOwner ? (
              <Form
                initialValues={{ threshold, version }}
                validate={(values) => ({ threshold: !isThreshold(values.threshold) && t("errors.invalid") })}
                draftName={false}
                onSubmit={save}
              >
                {({ values }) => (
                  <>
                    <FigureTextField
                      name="threshold"
                      label={t("label")}
                      currency={currency}
                      hint={t("hint")}
                      className="tw:max-w-xs"
                      required
                    />
                    <SubmitButton variant="tertiary" disabled={Number(values.threshold) === Number(threshold)}>
                      {t("save")}
                    </SubmitButton>
                  </>
                )}
              </Form>
            ) : (
              <p className="tw:text-sm tw:text-ink-soft">{t("ownerOnly")}</p>
            )}
          </>
        )}
      </LoadState>
    </Card>
  );
}
