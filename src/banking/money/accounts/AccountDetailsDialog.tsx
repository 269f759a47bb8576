/*
 * Shows one bank account in a modal: the details that someone needs to pay into it, each with a
 * copy control, then its latest transactions. The details come from the account passed in by the
 * opener and need no request, while the transactions are loaded here by the account's id and grow
 * through a show-more button. The letter button starts a write that the opener owns.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Icon } from "@/kit/icons/Icon";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import type { Write } from "@/kernel/form/useWrite";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { CopyValue } from "../../account/CopyValue";
import { providerLabel } from "../../cards/provider-labels";
import { MovementAmount } from "../MovementAmount";
import {
  accountTitle,
  accountTransactionsQuery,
  countryLabel,
  currenciesOf,
  type GlobalAccount,
} from "./global-account";

interface Props {
  brandId: string;
  account: GlobalAccount;
  /**
   * Created by the page and shared with its row menu, so a letter started from the menu for any
   * account also shows here as pending, and closing this dialog doesn't end the write.
   */
  letter: Write<GlobalAccount, void>;
  onClose: () => void;
}

export function AccountDetailsDialog({ brandId, account, letter, onClose }: Props) {
  const { t } = useTranslation("banking", { keyPrefix: "globalAccounts" });
  const format = useFormat();
  // The brand and the account id both go into the query, so another account gets a list of its
  // own. It asks for ten rows at a time.
  const deposits = useShowMore(accountTransactionsQuery(brandId, account.id), { prefix: "deposits", pageSize: 10 });
  // With returnObjects the whole group of labels comes back as an object keyed by code type, not
  // as one string, which is why the cast is needed.
  const routingLabels = t("detailsModal.routing", { returnObjects: true }) as Record<string, string>;
  // Each feature carries its own routing codes, so an account that receives two currencies through
  // one code lists that code twice. Keying by label folds those into one row and keeps the labels
  // unique among the codes, as they also serve as React keys below.
  const routingCodes = new Map(
    account.supportedFeatures
      .flatMap((feature) => feature.routingCodes)
      .map(({ type, value }) => [providerLabel(type, routingLabels, t("detailsModal.routingCode")), value]),
  );
  // The order here is the order on screen. Fields that are empty for this account drop out at the
  // end: one with an IBAN and no account number shows no account number row, not a blank one with
  // a copy control.
  const copyable = [
    { label: t("detailsModal.holder"), value: account.accountName },
    { label: t("detailsModal.bank"), value: account.institution.name },
    { label: t("accountNumber"), value: account.accountNumber, mono: true },
    ...[...routingCodes].map(([label, value]) => ({ label, value, mono: true })),
    { label: t("detailsModal.iban"), value: account.iban, mono: true },
    { label: t("detailsModal.swift"), value: account.swiftCode, mono: true },
  ].filter(({ value }) => value);

  // Country, currency and opening day stand outside the copyable list, so they show as plain text.
  // The conversion row appears just when a conversion currency is set. A transaction without a
  // description gets a dash as its title, so its row still has a heading.
  return (
    <BaseModal
      isOpen
      title={accountTitle(account)}
      onClose={onClose}
      actions={
        <Button
          variant="tertiary"
          startIcon={<Icon name="download" />}
          isLoading={letter.isPending}
          onClick={() => letter.start(account)}
        >
          {t("letter")}
        </Button>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        {account.status === "CLOSED" && <Callout iconName="warning">{t("detailsModal.closed")}</Callout>}
        <DefinitionList layout="rows">
          {copyable.map((detail) => (
            <DefinitionItem key={detail.label} label={detail.label}>
              <CopyValue {...detail} />
            </DefinitionItem>
          ))}
          <DefinitionItem label={t("country")}>{countryLabel(account.countryCode)}</DefinitionItem>
          <DefinitionItem label={t("currency")}>{currenciesOf(account)}</DefinitionItem>
          {account.depositConversionCurrency && (
            <DefinitionItem label={t("convertsTo")}>{account.depositConversionCurrency}</DefinitionItem>
          )}
          <DefinitionItem label={t("detailsModal.opened")}>{format.day(account.createdAt)}</DefinitionItem>
        </DefinitionList>
        <SectionHeader level={3} title={t("transactions.title")} />
        <LoadState
          of={deposits}
          failedTitle={t("transactions.failed")}
          empty={<EmptyState title={t("transactions.empty")} />}
        >
          {(rows) => (
            <RecordList aria-label={t("transactions.title")}>
              {rows.map(({ id, description, postedAt, amount }) => (
                <RecordRow key={id} title={description || "—"} notes={format.moment(postedAt)}>
                  <MovementAmount amount={amount} />
                </RecordRow>
              ))}
            </RecordList>
          )}
        </LoadState>
        <ShowMoreButton of={deposits} />
      </div>
    </BaseModal>
  );
}
