// Who is repaid, into which account and out of which money.
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { SearchSelect } from "@/kernel/pickers/SearchSelect";
import { Button } from "@/kit/actions/Button";
import { Field, FieldRow } from "@/kit/form/Field";
import { useForm } from "@/kit/form/useForm";
import { Select } from "@/kit/select/Select";
import { bankingEventsQuery, type BankingEvent } from "../../events/banking-event";
import { optionSourceOf } from "../../requests/banking-lists";
import type { CapitalConfig } from "../agreement-service";
import { RecordSelect, type Named } from "../capital-fields";
import type { CapitalProviderDestination } from "../capital-records";
import { CapitalProviderAccountsModal } from "../CapitalProviderAccountsModal";
import { NewDestinationDialog, NewProviderDialog } from "../provider-dialogs";
import { useCapitalProviderDestinations, useCapitalProviders } from "../provider-service";
import { offersDeposits, withCurrency, withRecipientType, withScope, withSource } from "./agreement-draft";
import type { AgreementDraft } from "./agreement-draft";

export interface Parties {
  brandId: string;
  config: CapitalConfig;
  /**
   * Needed for offering "existing" as a recipient type. Its name is also passed to the option
   * labels.
   */
  recipient?: { id: string; name: string };
  /**
   * Fills the draft's currency where neither an event nor a destination supplies one, as with an
   * existing recipient repaid from all events.
   */
  defaultCurrency: string;
}

/**
 * Describes a select whose choice affects other fields of the draft, not just the one called name.
 */
interface ChoiceProps<Value> {
  name: string;
  label: string;
  options: { value: Value; label: string }[];
  disabled?: boolean;
  /** The whole draft after this choice. */
  draftWith: (value: Value) => AgreementDraft;
}

/**
 * Patches the form with the whole draft that draftWith returns, so dependent fields change in the
 * same step as the choice. A cleared option or the value already chosen is ignored, which leaves
 * typed amounts and the consent alone.
 */
function ChoiceField<Value extends string>({ name, label, options, disabled, draftWith }: ChoiceProps<Value>) {
  const { patch } = useForm<AgreementDraft>();
  return (
    <Field<Value> name={name} label={label}>
      {({ id, value }) => (
        <Select
          {...{ id, options, disabled }}
          value={options.find((option) => option.value === value) ?? null}
          onChange={(option) => option && option.value !== value && patch(draftWith(option.value))}
        />
      )}
    </Field>
  );
}

const MoreButton = ({ onClick, children }: { onClick: () => void; children: ReactNode }) => (
  <Button variant="tertiary" size="xs" fitContent onClick={onClick}>
    {children}
  </Button>
);

/**
 * Decides which choices are open for the current draft. Without capitalAllEventsEnabled neither
 * source nor scope is shown, and a new draft stays on one specific event. With deposits as the
 * source the scope is locked, since withSource has set it to all events, and the event field
 * disappears. The destination is asked for only once a provider is chosen and the recipient is to
 * be made from it; its key is the provider's id, so another provider remounts it and drops the old
 * search text and any open dialog.
 */
export function PartyFields({ brandId, config, recipient, defaultCurrency: usual }: Parties) {
  const { t } = useTranslation("banking", { keyPrefix: "capitalRepayment" });
  const { values: draft } = useForm<AgreementDraft>();
  // Builds the label key from the group and the value, for example "source" and "vault_deposits"
  // give "source.vault_deposits". The generic keeps the values as literal types, so draftWith
  // receives the exact union.
  const optionsOf = <Value extends string>(texts: string, ...values: Value[]) =>
    values.map((value) => ({ value, label: t(`${texts}.${value}`, { name: recipient?.name }) }));
  return (
    <>
      {config.capitalAllEventsEnabled && (
        <FieldRow>
          <ChoiceField
            name="repaymentSource"
            label={t("sourceLabel")}
            options={optionsOf("source", "vault_deposits", "airwallex_payments")}
            disabled={!offersDeposits(config)}
            draftWith={(source) => withSource(draft, source, usual)}
          />
          <ChoiceField
            name="eventScope"
            label={t("scopeLabel")}
            options={optionsOf("scope", "all_events", "specific_event")}
            disabled={draft.repaymentSource === "vault_deposits"}
            draftWith={(scope) => withScope(draft, scope, usual)}
          />
        </FieldRow>
      )}
      {draft.eventScope === "specific_event" && <EventChoice brandId={brandId} />}
      {recipient && config.capitalProviderBeneficiaryTemplatesEnabled && (
        <ChoiceField
          name="recipientType"
          label={t("recipientLabel")}
          options={optionsOf("recipientType", "existing", "provider")}
          draftWith={(type) => withRecipientType(draft, type, usual)}
        />
      )}
      <ProviderChoice brandId={brandId} />
      {draft.provider && draft.recipientType === "provider" && (
        <DestinationChoice key={draft.provider.id} brandId={brandId} provider={draft.provider} />
      )}
    </>
  );
}

/**
 * Picking an event also sets the currency of the draft. The patch spreads the result of
 * withCurrency first and puts eventId after it, because that result still holds the previous
 * eventId. With "EUR" in the draft, an event in "eur" is upper-cased, counts as the same currency
 * and keeps the amounts; one in "USD" clears the amounts and the destination.
 */
function EventChoice({ brandId }: { brandId: string }) {
  const { t } = useTranslation("banking", { keyPrefix: "eventField" });
  const format = useFormat();
  const { values, patch } = useForm<AgreementDraft>();
  // The day is given in the event's own time zone, with an empty zone passed as undefined. Empty
  // parts are filtered out before joining: a nameless event with id 42 and no usable date reads
  // "#42", without a dangling dash. The currency travels with the option so that onChange can use
  // it.
  function toOption({ eventId, name, startAt, timezone, currency }: BankingEvent) {
    const day = format.day(startAt, { timeZone: timezone || undefined, fallback: "" });
    return { value: eventId, label: [name || `#${eventId}`, day].filter(Boolean).join(" — "), currency };
  }
  // The key gets "capital" appended where the source is used below, which keeps these entries
  // apart from any stored under the plain key.
  const source = optionSourceOf(bankingEventsQuery(brandId), toOption);
  return (
    <Field<string> name="eventId" label={t("label")} required>
      {({ id, value }) => (
        <SearchSelect
          {...{ id, value }}
          placeholder={t("placeholder")}
          source={{ ...source, key: [...source.key, "capital"] }}
          onChange={(eventId, option) =>
            patch({ ...withCurrency(values, option?.currency.toUpperCase() ?? ""), eventId })
          }
        />
      )}
    </Field>
  );
}

/**
 * An existing provider and one just created go through the same choose, so both have the same
 * effect on the draft.
 */
function ProviderChoice({ brandId }: { brandId: string }) {
  const { t } = useTranslation("banking");
  const { patch } = useForm<AgreementDraft>();
  const [search, setSearch] = useState("");
  const [isCreating, setIsCreating] = useState(false);
  const providers = useCapitalProviders(brandId, search);
  // The destination belongs to the former provider and the consent was given for it, so both are
  // reset. Currency and amounts stay as they are.
  const choose = (provider: Named) => patch({ provider, destination: null, acknowledged: false });
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <Field<Named | null> name="provider" label={t("capitalRepayment.provider.label")} required>
        {({ id, value }) => (
          <RecordSelect
            {...{ id, value }}
            placeholder={t("capitalRepayment.provider.placeholder")}
            list={providers}
            onChange={choose}
            onSearch={setSearch}
          />
        )}
      </Field>
      <MoreButton onClick={() => setIsCreating(true)}>{t("capitalProviderAccounts.newProvider")}</MoreButton>
      {isCreating && (
        <NewProviderDialog
          brandId={brandId}
          success={t("capitalRepayment.provider.toastCreated")}
          failure={t("capitalRepayment.provider.createFailed")}
          onCreated={choose}
          onClose={() => setIsCreating(false)}
        />
      )}
    </div>
  );
}

/**
 * Selects the account of the provider that receives the repayments, and offers its management to
 * those the list reports as able to manage. A destination created here is chosen at once, through
 * the same choose as a picked one.
 */
function DestinationChoice({ brandId, provider }: { brandId: string; provider: Named }) {
  const { t } = useTranslation("banking");
  const { values, patch } = useForm<AgreementDraft>();
  const [search, setSearch] = useState("");
  // Holds the one open dialog, or undefined for none.
  const [dialog, setDialog] = useState<"destination" | "accounts">();
  // Without an event it is the destination that decides the currency.
  const currency = values.eventId ? values.currency : "";
  // With an event chosen, its currency goes into the lookup; otherwise the currency is an empty
  // string here, even if an earlier destination has set one in the draft, so that choice does not
  // narrow the next.
  const list = useCapitalProviderDestinations(brandId, provider.id, currency, search);
  const close = () => setDialog(undefined);
  // destination must come after the spread, because withCurrency sets it to null when the currency
  // changes. Going from "EUR" to an account in "USD" clears both amounts and the consent and then
  // sets the new destination; a first pick, while the draft has no currency, keeps the amounts
  // already typed.
  const choose = (destination: CapitalProviderDestination) =>
    patch({ ...withCurrency(values, destination.accountCurrency), destination });
  // The hint waits for the data, so it does not flash while loading, and is held back during a
  // search, when the list reflects the search text and not the provider as a whole.
  const lacksAccount = !!list.data && !search && !list.routingConfigured;
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <Field<Named | null>
        name="destination"
        label={t("capitalRepayment.destination.label")}
        hint={lacksAccount ? t("capitalRepayment.destination.noAccount") : undefined}
        required
      >
        {({ id, value }) => (
          <RecordSelect
            {...{ id, value, list }}
            placeholder={t("capitalRepayment.destination.placeholder")}
            onChange={choose}
            onSearch={setSearch}
          />
        )}
      </Field>
      {list.canManage && (
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          <MoreButton onClick={() => setDialog("destination")}>
            {t("capitalProviderAccounts.newDestination")}
          </MoreButton>
          <MoreButton onClick={() => setDialog("accounts")}>{t("capitalRepayment.destination.accounts")}</MoreButton>
        </div>
      )}
      {dialog === "destination" && (
        <NewDestinationDialog
          brandId={brandId}
          providerId={provider.id}
          currency={currency || undefined}
          success={t("capitalRepayment.destination.toastCreated")}
          failure={t("capitalRepayment.destination.createFailed")}
          onCreated={choose}
          onClose={close}
        />
      )}
      {dialog === "accounts" && (
        <CapitalProviderAccountsModal brandId={brandId} provider={provider} onComplete={close} onClose={close} />
      )}
    </div>
  );
}
