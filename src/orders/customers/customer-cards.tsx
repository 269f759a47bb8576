/*
 * Shows one customer's panel as cards: figures per currency, contact details, the brand's note and
 * the sign-up history. The cards draw from details that have already been read, so they hold
 * little state: the currency picked in the figures, and whether the note's form is open. Only the
 * note card writes. Before it saves, it reads the customer again, lays the draft over what it
 * finds and then refreshes whatever is cached under the customer's path.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { queryClient } from "@/kernel/cache/query-client";
import { layOver } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { currencySymbol } from "@/kernel/format/currencies";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { TextAreaField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import { formatPhoneDisplay } from "@/kit/phone/phone-numbers";
import { CurrencySelector } from "@/kit/select/CurrencySelector";
import { customerCurrencies, pickDisplayCurrency, type BrandCustomer, type MoneyMap } from "./brand-customer";
import { customerDetailsQuery, customerPath, saveCustomerNote } from "./customer-details";
import type { CustomerDetails, CustomerRef } from "./customer-details";
import { marketingOf } from "./customer-columns";
import { MultiCurrencyAmount } from "./MultiCurrencyAmount";

export function CustomerStatsCard({
  details,
  displayCurrency,
}: {
  details: CustomerDetails;
  displayCurrency?: string;
}) {
  const { t } = useTranslation("customers", { keyPrefix: "stats" });
  const format = useFormat();
  // orders holds only the pages loaded so far, so the total below prefers orderCount: with 7
  // orders of which 5 are loaded it shows 7. The length of the list is used only when the count is
  // missing; a count of 0 stands.
  const { customer, orders, orderCount } = details;
  const [chosen, setChosen] = useState<string>();
  const currencies = customerCurrencies(customer, orders);
  // The reader's own pick goes before displayCurrency. Until there is a pick, chosen is undefined,
  // so a change of the prop still reaches the card.
  const currency = pickDisplayCurrency(currencies, chosen ?? displayCurrency);
  // The three money rows share this one currency and so switch together; the counts don't depend
  // on it.
  const money = (buckets: MoneyMap) => <MultiCurrencyAmount buckets={buckets} currency={currency} />;
  return (
    <Card
      title={t("title")}
      rightAction={
        currencies.length > 1 && (
          <CurrencySelector
            showCurrencySelector
            variant="dropdown"
            size="compact"
            currencyOptions={currencies.map((code) => ({
              currency: code,
              symbol: currencySymbol(code, format.locale),
            }))}
            value={{ currency }}
            onChange={(option) => setChosen(option.currency)}
          />
        )
      }
    >
      <DefinitionList layout="rows">
        <DefinitionItem label={t("revenueImpactTitle")}>{money(customer.revenueImpactByCurrency)}</DefinitionItem>
        <DefinitionItem label={t("revenueFromOrders")}>{money(customer.revenueByCurrency)}</DefinitionItem>
        <DefinitionItem label={t("totalEvents")}>{format.number(customer.visits)}</DefinitionItem>
        <DefinitionItem label={t("totalOrders")}>{format.number(orderCount ?? orders.length)}</DefinitionItem>
        <DefinitionItem label={t("totalTickets")}>{format.number(customer.tickets)}</DefinitionItem>
        <DefinitionItem label={t("referredRevenue")}>{money(customer.referredRevenueByCurrency)}</DefinitionItem>
        <DefinitionItem label={t("referredTickets")}>{format.number(customer.ticketsReferred)}</DefinitionItem>
        <DefinitionItem label={t("referralLinkClicks")}>{format.number(customer.clicksGenerated)}</DefinitionItem>
      </DefinitionList>
    </Card>
  );
}

export function CustomerContactCard({ customer }: { customer: BrandCustomer }) {
  const { t } = useTranslation("customers");
  // A phone of "-" counts as none. When formatting yields nothing, the trimmed text is shown as it
  // came, so an unusual number isn't lost.
  const phone = customer.phone === "-" ? "" : formatPhoneDisplay(customer.phone) || customer.phone.trim();
  // Blank parts drop out: a city of " " and a country of "Spain" give one line, without an empty
  // one above it.
  const location = [customer.city.trim(), customer.country.trim()].filter(Boolean);
  if (!phone && !location.length) return null;
  return (
    <Card title={t("details.customerDetails")}>
      <DefinitionList layout="rows">
        {phone && <DefinitionItem label={t("contactInfo.phoneNumber")}>{phone}</DefinitionItem>}
        {location.length > 0 && (
          <DefinitionItem label={t("contactInfo.location")}>
            <span className="tw:whitespace-pre-line">{location.join("\n")}</span>
          </DefinitionItem>
        )}
      </DefinitionList>
    </Card>
  );
}

/**
 * The rest of the props, gathered in of, name the customer for the read, the save, the refresh and
 * the place of the draft.
 */
export function CustomerNoteCard({ note, ...of }: CustomerRef & { note: string }) {
  const { t } = useTranslation("customers", { keyPrefix: "notes" });
  const [isEditing, setEditing] = useState(false);
  const save = useWrite({
    // Three versions meet here: own is the draft, saved is what the form holds as the last saved
    // state, and the page read now is what the server has. The staleTime of 0 overrides the
    // query's own, so a fresh cache doesn't stand in for the server. If the read fails, nothing is
    // saved.
    async write({ own, saved }: Record<"own" | "saved", { note: string }>, attempt) {
      // The whole brand shares the one note, so it may have grown since the panel read it.
      const { pages } = await queryClient.fetchInfiniteQuery({ ...customerDetailsQuery(of), staleTime: 0 });
      await saveCustomerNote(of, layOver({ note: pages[0]!.note }, saved, own).note, attempt);
    },
    refreshes: { path: customerPath(of.customerId) },
    // An empty own note means it was removed. Otherwise the note prop, as the card was last given
    // it, tells a first note from a changed one.
    success: (_, { own }) => (own.note ? t(note ? "successUpdated" : "successAdded") : t("successRemoved")),
  });
  // The draft is trimmed on submit, so one of only spaces is sent as empty. The field is required
  // only while there is no note; an existing one may be cleared, which is how it is removed.
  return (
    <Card
      title={t("title")}
      rightAction={
        <Button variant="tertiary" size="sm" onClick={() => setEditing(true)}>
          {t(note ? "editNoteTitle" : "addNote")}
        </Button>
      }
    >
      {note ? (
        <p className="tw:whitespace-pre-wrap tw:wrap-anywhere">{note}</p>
      ) : (
        <p className="tw:text-ink-soft">{t("notePlaceholder")}</p>
      )}
      <FormDialog
        isOpen={isEditing}
        title={t(note ? "editNoteTitle" : "addNoteTitle")}
        draftPlace={`customer-note/${of.customerId}`}
        initialValues={{ note }}
        onSubmit={(draft, { saved }) => save({ own: { note: draft.note.trim() }, saved })}
        onClose={() => setEditing(false)}
      >
        <TextAreaField name="note" label={t("noteLabel")} placeholder={t("notePlaceholder")} required={!note} isFirst />
      </FormDialog>
    </Card>
  );
}

interface SignUpHistoryProps {
  customer: BrandCustomer;
  /**
   * Details can come without consents, so the parent has to settle that case before it draws the
   * card. An empty list is fine and shows the empty text.
   */
  consents: NonNullable<CustomerDetails["consents"]>;
}

export function SignUpHistoryCard({ customer, consents }: SignUpHistoryProps) {
  const { t } = useTranslation("customers", { keyPrefix: "signUpHistory" });
  // marketingOf looks up keys that start with "table.", which t can't reach because its prefix is
  // signUpHistory. Hence a second translator without a prefix.
  const { t: customers } = useTranslation("customers");
  const format = useFormat();
  // The marketing row appears when either opt-in field has any text, so a stored "no" is shown as
  // well, in words. The empty text depends on consents alone and can stand below that row. Rows
  // are keyed by place because two consents may share both source and day.
  return (
    <Card title={t("title")}>
      <DefinitionList layout="rows" className="tw:empty:hidden">
        {(customer.brandOptIn || customer.brandSmsOptIn) && (
          <DefinitionItem label={customers("table.columnMarketing")}>
            {marketingOf(customer, customers, format)}
          </DefinitionItem>
        )}
        {consents.map(({ source, at }, place) => (
          <DefinitionItem key={place} label={source}>
            <span className="tw:whitespace-nowrap">{format.day(at)}</span>
          </DefinitionItem>
        ))}
      </DefinitionList>
      {consents.length === 0 && <p className="tw:text-ink-soft">{t("empty")}</p>}
    </Card>
  );
}
