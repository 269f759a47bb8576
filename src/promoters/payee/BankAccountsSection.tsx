/*
 * Shows a payee's bank accounts with the state of each at the brands linked to it, and lets the
 * payee add, change or remove an account. The section holds the state of the dialog and the
 * removal, while the account items only report clicks. Saving and removing both send the version
 * of the details that the section was given, so a write is tied to the data on the page.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { BeneficiaryPayload } from "@/banking/beneficiary-values";
import { BeneficiaryFormDialog } from "@/banking/BeneficiaryForm";
import { useFormat } from "@/kernel/format/useFormat";
import { useLocale } from "@/kernel/format/useLocale";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { parseUtc } from "@/kit/values/parse-utc";
import { payoutDetailsWalkthrough } from "@/kit/walkthrough/definitions/promoters";
import { payoutErrorText } from "../commission/commission-failures";
import { bankCountryName } from "./bank-country";
import { bankFieldPath, defaultCurrencyForCountry, MAX_BANK_ACCOUNTS } from "./payout-details";
import type { PayeeDetails, PayoutBankAccount, PayoutBankAccountBrand } from "./payout-details";
import { loadPayoutBankSchema, refusedFields, removePayoutBankAccount } from "./payout-details-service";
import { savePayoutBankAccount, usePayoutDetailsWrite } from "./payout-details-service";

/**
 * Gives the section, its items and its dialog the same group of texts, so that they use short
 * keys.
 */
const useBankTexts = () => useTranslation("promoterCommission", { keyPrefix: "payoutDetails.bank" }).t;

export function BankAccountsSection({ details }: { details: PayeeDetails }) {
  const t = useBankTexts();
  // Undefined means closed, an empty object means adding, and an object with an account means
  // changing that account. The wrapper is what tells an open dialog without an account from a
  // closed one.
  const [dialog, setDialog] = useState<{ account?: PayoutBankAccount }>();
  // Only the button for adding depends on this, so accounts can still be changed or removed at the
  // limit. The comparison also holds if the list is longer than the limit.
  const isFull = details.bankAccounts.length >= MAX_BANK_ACCOUNTS;
  // start(account) hands the account to these callbacks, and the currency in the question comes
  // from it. The question itself is rendered through remove.dialog at the end of the card, so that
  // element must stay in place for a removal to be confirmed.
  const remove = usePayoutDetailsWrite({
    write: ({ id }: PayoutBankAccount, attempt) => removePayoutBankAccount(id, details.version, attempt),
    confirm: ({ currency }) => ({
      title: t("removeTitle", { currency }),
      message: t("removeBody", { currency }),
      confirmLabel: t("remove"),
      tone: "danger",
    }),
    success: t("removed"),
  });

  return (
    <Card
      title={t("title")}
      subtitle={t("intro")}
      data-walkthrough={payoutDetailsWalkthrough.anchors.payoutBank}
      contentClassName="tw:flex tw:flex-col tw:gap-3"
      rightAction={
        <Button variant="tertiary" startIcon={<Icon name="plus" />} disabled={isFull} onClick={() => setDialog({})}>
          {t("add")}
        </Button>
      }
    >
      {isFull && <Callout>{t("limitReached")}</Callout>}
      {!details.bankAccounts.length && (
        <EmptyState iconName="cash-money" title={t("emptyTitle")} description={t("emptyBody")} />
      )}
      {details.bankAccounts.map((account) => (
        <BankAccountItem
          key={account.id}
          account={account}
          isRemoving={remove.isPending}
          onChange={() => setDialog({ account })}
          onRemove={() => remove.start(account)}
        />
      ))}
      {dialog && <PayoutBankDialog details={details} account={dialog.account} onClose={() => setDialog(undefined)} />}
      {remove.dialog}
    </Card>
  );
}

interface ItemProps {
  account: PayoutBankAccount;
  /**
   * True while a removal is pending anywhere in the section, so the remove buttons of all accounts
   * are disabled together, not just the one that was clicked.
   */
  isRemoving: boolean;
  onChange: () => void;
  onRemove: () => void;
}

/**
 * The help on rejection appears once per account, however many of its brands have rejected it,
 * while each brand's row gives its own reason. An account without brands gets a sentence that
 * names its currency instead of an empty list.
 */
function BankAccountItem({ account, isRemoving, onChange, onRemove }: ItemProps) {
  const t = useBankTexts();
  const locale = useLocale();
  const { currency, bankCountryCode, brands } = account;
  // The fallback text also goes into the section's accessible name, so an account without a
  // display text is still announced with more than its currency.
  const display = account.display || t("noHint");
  return (
    <section
      aria-label={`${currency} ${display}`}
      className="tw:flex tw:flex-col tw:gap-3 tw:rounded-card tw:border tw:border-line tw:p-4"
    >
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-3">
        <Badge text={currency} />
        <div className="tw:min-w-0 tw:grow">
          <div className="tw:font-medium tw:wrap-anywhere">{display}</div>
          {bankCountryCode && (
            <div className="tw:text-sm tw:text-ink-soft">
              {t("bankIn", { country: bankCountryName(bankCountryCode, locale) })}
            </div>
          )}
        </div>
        <div className="tw:flex tw:gap-2">
          <Button variant="tertiary" size="xs" onClick={onChange}>
            {t("change")}
          </Button>
          <Button variant="tertiary" size="xs" disabled={isRemoving} onClick={onRemove}>
            {t("remove")}
          </Button>
        </div>
      </div>
      {brands.some(({ status }) => status === "rejected") && <Callout iconName="warning">{t("rejectedHelp")}</Callout>}
      {brands.length ? (
        <ul className="tw:flex tw:flex-col tw:gap-3">
          {brands.map((brand) => (
            <BankAccountBrandRow key={brand.brandId} brand={brand} />
          ))}
        </ul>
      ) : (
        <p className="tw:text-sm tw:text-ink-soft">{t("noBrands", { currency })}</p>
      )}
    </section>
  );
}

/**
 * One brand's view of the account: its name, an optional note and a status badge. The badge text
 * is looked up by status first and then under "status.other", so a status without a text of its
 * own still gets a label.
 */
function BankAccountBrandRow({ brand: { brandName, status, readyAt, reason } }: { brand: PayoutBankAccountBrand }) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "payoutDetails" });
  const format = useFormat();
  // Date.now is passed as the initialiser and runs once on mount. Later renders compare with the
  // same instant, which keeps rendering free of changing input.
  const [now] = useState(Date.now);
  // A rejection always has a note, with or without a reason. A waiting brand has one only while
  // its ready time lies ahead: a time one hour away is 3,600,000 milliseconds above `now`, so it
  // is shown. In the other cases the value is falsy and the line below the name is left out.
  const note =
    status === "rejected"
      ? t(reason ? "bank.rejectedReason" : "bank.rejectedNoReason", { reason })
      : status === "waiting" &&
        parseUtc(readyAt).getTime() > now &&
        t("bank.readyFrom", { time: format.moment(readyAt) });
  return (
    <li className="tw:flex tw:items-start tw:justify-between tw:gap-3 tw:border-t tw:border-line tw:pt-3">
      <div className="tw:min-w-0 tw:wrap-anywhere">
        {brandName || t("bank.unnamedBrand")}
        {note && <div className="tw:text-sm tw:text-ink-soft">{note}</div>}
      </div>
      <StatusBadge className="tw:shrink-0" status={status} text={t([`status.${status}`, "status.other"])} />
    </li>
  );
}

interface DialogProps {
  /**
   * Supplies the version that is sent with the save, and the billing country as a fallback for the
   * bank's country.
   */
  details: PayeeDetails;
  /** The account that is changed; without one, an account is added. */
  account?: PayoutBankAccount;
  onClose: () => void;
}

/**
 * One dialog serves both adding and changing. The presence of an account decides the title, the
 * introduction, whether the currency is locked and whether an id goes with the save.
 */
function PayoutBankDialog({ details, account, onClose }: DialogProps) {
  const t = useBankTexts();
  // The account's own country comes first and the billing country second; `||` also passes over an
  // empty value. State keeps the first result, so new details that arrive while the form is open
  // don't alter its default country or currency.
  const [country] = useState(account?.bankCountryCode || details.billing?.countryCode);
  const save = usePayoutDetailsWrite({
    // When an account is added the id is undefined, and that is the only sign the service gets
    // here that no existing account is meant.
    write: (form: BeneficiaryPayload, attempt) => savePayoutBankAccount(account?.id, form, details.version, attempt),
    success: t("saved"),
  });
  return (
    <BeneficiaryFormDialog
      formId="payout-bank-account-form"
      kept={{ name: account?.id ?? "new" }}
      title={account ? t("changeTitle", { currency: account.currency }) : t("addTitle")}
      submitLabel={t("save")}
      waitingHint={t("formLoading")}
      footnote={t("securityNote")}
      schemaSource={{ scope: "promoter-payout-details", load: loadPayoutBankSchema, errorMessage: payoutErrorText }}
      hideNickname
      lockCurrency={!!account}
      defaultBankCountry={country}
      defaultAccountCurrency={account?.currency ?? defaultCurrencyForCountry(country)}
      fieldErrorsOf={(failure) => refusedFields(failure, bankFieldPath)}
      submitErrorMessage={payoutErrorText}
      onSubmit={save}
      onClose={onClose}
    >
      <p className="tw:text-ink-soft">{t(account ? "changeIntro" : "addIntro")}</p>
    </BeneficiaryFormDialog>
  );
}
