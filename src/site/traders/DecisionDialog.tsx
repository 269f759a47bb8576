/*
 * Lets an organiser approve or decline a trader and, if wanted, send an email with the decision.
 * The dialog first loads the trader setup, because the email's starting text may come from the
 * event's own templates. It remembers the status the trader had on opening and compares it with
 * the live one, so that a change made meanwhile is shown as a warning and can block the decision.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { FormDialog } from "@/kernel/form/FormDialog";
import { notifySuccess } from "@/kernel/store/notices";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { TextAreaField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { EventOffNotice } from "@/workspace/EventOffNotice";
import { useWorkspace } from "@/workspace/useWorkspace";
import { traderSetupQuery } from "../trader-setup";
import { isTrading, traderIncome, type Trader } from "../traders";
import { useTraderActions, type Decision } from "./useTraderActions";
import { useVendorLabels } from "../useTraderLabels";
import { OUTCOMES } from "./decisions";

interface DecisionDialogProps {
  trader: Trader;
  decision: Decision["decision"];
  onClose: () => void;
}

/** Accepts or refuses an application, with the email that says so. */
export function DecisionDialog({ trader, decision, onClose }: DecisionDialogProps) {
  const { t, format } = useVendorLabels();
  const { eventId, eventName } = useWorkspace();
  const { decide } = useTraderActions(eventId);
  const setup = useQuery(traderSetupQuery(eventId));
  // Kept without a setter, so it holds the status from the first render while `trader.status` goes
  // on changing with fresh data.
  const [statusAtFirst] = useState(trader.status);
  // By a colleague, or by this dialog where the answer was lost.
  const isDone = trader.status === OUTCOMES[decision];
  const names = { name: trader.contactName || trader.businessName, event: eventName };
  // Amounts of zero or null are dropped, so the warning lists just currencies in which money came
  // in: 5000 in EUR and 0 in GBP leave the EUR entry alone.
  const paid = traderIncome(trader).flatMap(({ paidCents: amount, currency }) => (amount ? { amount, currency } : []));
  // Undefined when the setup failed to load. A missing or empty subject or body then falls back to
  // the usual text, each on its own, so a template with just a subject keeps the usual body.
  const own = setup.data?.settings.emailTemplates[decision];
  // Judged by the status on opening. With the live status, a successful decline would turn this
  // false and change the wording while the dialog is still up.
  const hadPlace = isTrading({ status: statusAtFirst });
  // Whoever has been told of their place isn't thanked for applying.
  const letter =
    decision === "decline" && hadPlace
      ? { subject: t("decision.usual.approve.subject", names), message: t("decision.placeLost", names) }
      : {
          subject: own?.subject || t(`decision.usual.${decision}.subject`, names),
          message: own?.body || t(`decision.usual.${decision}.body`, names),
        };

  // The form takes its letter as initial values, so it waits until the templates are there. A
  // failed load doesn't hold up the decision: the dialog then opens with the usual texts.
  if (!setup.data && !setup.isError) return <LoadState of={setup}>{() => null}</LoadState>;
  return (
    <FormDialog
      title={t(`decision.titles.${decision}`, { name: trader.businessName })}
      submitLabel={t(`decision.${decision}`)}
      tone={decision === "decline" ? "danger" : undefined}
      isSubmitDisabled={isDone || (isTrading(trader) && trader.status !== statusAtFirst)}
      initialValues={{
        notify: !!trader.email,
        ...letter,
      }}
      restsOn={trader.status}
      onSubmit={async ({ notify, ...email }) => {
        // Without notification the email is undefined rather than an empty letter, so subject and
        // message are left out of the decision altogether.
        await decide({ trader, decision, email: notify ? email : undefined });
        notifySuccess(t(`decision.done.${decision}`, { name: trader.businessName }));
      }}
      onClose={onClose}
    >
      {({ values, isSubmitting }) => (
        <>
          {decision === "approve" && <EventOffNotice />}
          {trader.status !== statusAtFirst && !isSubmitting && (
            <Callout iconName="warning">
              {isDone ? t(`decision.done.${decision}`, { name: trader.businessName }) : t("errors.version_conflict")}
              <span>
                <StatusBadge status={trader.status} texts="eventVendors:status" />
              </span>
            </Callout>
          )}
          {decision === "decline" && paid.length > 0 && (
            <Callout iconName="warning">{t("decision.hasPaid", { amount: format.moneyList(paid) })}</Callout>
          )}
          {decision === "decline" && hadPlace && <p>{t("decision.staysValid")}</p>}
          {trader.email ? (
            <>
              <ToggleField name="notify" label={t("decision.notify")} hint={trader.email} />
              {values.notify && (
                <>
                  <TextField name="subject" label={t("decision.subject")} required />
                  <TextAreaField name="message" label={t("decision.message")} required rows={7} />
                </>
              )}
            </>
          ) : (
            <p>{t("decision.noEmail")}</p>
          )}
        </>
      )}
    </FormDialog>
  );
}
