/*
 * Orders statements for a chosen group of payees, narrowed by currency and by events if wanted.
 * The form collects the choices, `create` sends them as one order, and the answer is stored as
 * `request`. From then on the receipt stands in place of the form. The two ways of closing tell
 * the parent whether anything was sent.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { RadioField, SelectField } from "@/kit/form/fields";
import { Part } from "@/kit/layout/Part";
import { labelled } from "@/kit/values/labelled";
import { commissionCreateStatementsWalkthrough } from "@/kit/walkthrough/definitions/promoters";
import { WalkthroughTrigger } from "@/kit/walkthrough/WalkthroughTrigger";
import { parsePayoutFailure, payoutErrorText } from "../commission/commission-failures";
import { COMMISSION, type CommissionTenant } from "../commission-paths";
import { peopleAmong, type PromoterPayee } from "./payees";
import { createStatements, MOST_EVENTS, type StatementOrder, type StatementRequest } from "./statement-requests";
import { StatementEventPicker } from "./StatementEventPicker";
import { StatementReceipt } from "./StatementReceipt";

/**
 * Longer lists are cut: of 7 people, 5 are named and the last line counts the other 2.
 */
const NAMES_SHOWN = 5;
/**
 * Stands for "no currency filter" in the select and becomes null in the order, so it must differ
 * from every currency code offered beside it.
 */
const EVERY_CURRENCY = "all";

interface CreateStatementsDialogProps {
  brand: CommissionTenant;
  payees: PromoterPayee[];
  /**
   * False when the form is closed, true when the receipt is, which exists only after an order was
   * answered.
   */
  onClose: (wasSent: boolean) => void;
  onOpenStatement: (statementId: string) => void;
}

export function CreateStatementsDialog({ brand, payees, onClose, onOpenStatement }: CreateStatementsDialogProps) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "createStatements" });
  const { t: tAll } = useTranslation("promoterCommission");
  // Undefined until the order is answered. Setting it is what switches to the receipt, and nothing
  // here sets it back.
  const [request, setRequest] = useState<StatementRequest>();
  // The names, the count and the ids in the order all come from this list, so the dialog orders
  // for exactly the people it announces.
  const people = peopleAmong(payees);
  // Several payees may share a currency, so duplicates are dropped. A single remaining currency is
  // preselected; with two or more, the form starts at all currencies.
  const currencies = [...new Set(payees.map(({ currency }) => currency))];
  const create = useWrite({
    write: (order: StatementOrder, { key }) => createStatements(brand, order, key),
    onSuccess: (answer) => setRequest(answer),
    refreshes: { path: COMMISSION },
    // Too many requests get a text of this dialog's own; other codes use the shared payout texts.
    failure: (failure) =>
      parsePayoutFailure(failure).code === "rate_limited" ? t("rateLimited") : payoutErrorText(failure),
  });

  // This return has to stay below the hooks, which must run in the same order on every render.
  if (request)
    return <StatementReceipt brand={brand} first={request} onClose={() => onClose(true)} onOpen={onOpenStatement} />;

  return (
    <FormDialog
      title={t("title")}
      size="lg"
      submitLabel={t("submit")}
      draftName={false}
      initialValues={{
        currency: currencies.length === 1 ? currencies[0]! : EVERY_CURRENCY,
        events: "all",
        eventIds: [] as string[],
      }}
      isSubmitDisabled={({ events, eventIds: { length } }) => events === "some" && (!length || length > MOST_EVENTS)}
      onClose={() => onClose(false)}
      onSubmit={async ({ currency, events, eventIds }, { keepEditing }) => {
        // The dialog is to stay open after a successful write, since the receipt then takes the
        // form's place and reports its own closing.
        keepEditing();
        // An empty event list means all events. Picks made before switching back to "all" are
        // therefore dropped here, and submitting is disabled for "some" with nothing picked: that
        // order would otherwise cover every event.
        await create({
          customerIds: people.map(({ customerId }) => customerId),
          currency: currency === EVERY_CURRENCY ? null : currency,
          eventIds: events === "some" ? eventIds : [],
        });
      }}
    >
      {({ values, isSubmitting }) => (
        <>
          <WalkthroughTrigger config={commissionCreateStatementsWalkthrough} />
          <p className="tw:text-ink-soft">{t("intro")}</p>
          <Part
            title={labelled(t("people"), t("peopleCount", { count: people.length }))}
            data-walkthrough="commission-create-people"
          >
            <ul className="tw:list-disc tw:pl-5">
              {people.slice(0, NAMES_SHOWN).map(({ customerId, name }) => (
                <li key={customerId}>{name || tAll("bankDetails.unnamed")}</li>
              ))}
              {people.length > NAMES_SHOWN && <li>{t("andMore", { count: people.length - NAMES_SHOWN })}</li>}
            </ul>
          </Part>
          <SelectField
            name="currency"
            label={t("currencyLabel")}
            disabled={isSubmitting}
            options={[
              { value: EVERY_CURRENCY, label: t("allCurrencies") },
              ...currencies.map((code) => ({ value: code, label: code })),
            ]}
          />
          <div data-walkthrough="commission-create-events" className="tw:flex tw:flex-col tw:gap-3">
            <RadioField
              id="create-statements-events"
              name="events"
              label={t("eventsLabel")}
              disabled={isSubmitting}
              options={[
                { value: "all", label: t("allEvents") },
                { value: "some", label: t("someEvents") },
              ]}
            />
            {values.events === "some" && <StatementEventPicker brand={brand} />}
          </div>
        </>
      )}
    </FormDialog>
  );
}
