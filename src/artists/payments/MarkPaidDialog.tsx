/*
 * Records a payment on an amount that is due, guarding against recording it twice. Before the
 * first send it reads the amounts again and stops if the open amount has changed. The send then
 * carries a request key that survives a failed try, so a retry counts as the same request. When
 * something has changed, `tell` explains it, forgets the key and moves `seen` on, and the user
 * goes on editing from the new amount.
 */
import { useQueryClient } from "@tanstack/react-query";
import { useRef, useState } from "react";
import { failureCode } from "@/kernel/api/failures";
import { newRequestKey } from "@/kernel/api/request-key";
import { FormDialog } from "@/kernel/form/FormDialog";
import { MoneyField } from "@/kernel/form/MoneyField";
import { claimFailure } from "@/kernel/form/untold-failures";
import { DateField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { CollapsibleSection } from "@/kit/layout/CollapsibleSection";
import { Callout } from "@/kit/status/Callout";
import { paymentsDueQuery, type Payment, type PaymentDue } from "../payments-due";
import { useContractsLabels } from "../useContractsLabels";
import { usePaymentActions, type PaymentDraft } from "./usePaymentActions";

const METHODS = ["bank_transfer", "vault", "card", "cash", "cheque", "other"];

interface MarkPaidDialogProps {
  eventId: string;
  item: PaymentDue;
  onClose: () => void;
}

/** Records a payment that was made, once: whatever is corrected here, and whoever else records it meanwhile. */
export function MarkPaidDialog({ eventId, item, onClose }: MarkPaidDialogProps) {
  const { t, money, date } = useContractsLabels();
  const client = useQueryClient();
  const { markPaid } = usePaymentActions(eventId);
  // Unset means that nothing has been sent yet for what the user now sees. It stays after a
  // failure with an unknown outcome, and only `tell` clears it. A ref is enough, as nothing on
  // screen depends on it.
  const requestKey = useRef<string>(undefined);
  // Worked out once, so that a later change of `item` doesn't alter the starting values. The
  // Swedish locale writes the local day as YYYY-MM-DD; an ISO string would give the UTC day, which
  // at 00:30 in UTC+2 is still the day before.
  const [opened] = useState<PaymentDraft>(() => ({
    amountCents: item.outstandingCents,
    paidOn: new Date().toLocaleDateString("sv-SE"),
    method: "bank_transfer",
    reference: "",
  }));
  // As the user saw it: after a lost answer the same payment can be sent again, although the item counts it by then.
  const [seen, setSeen] = useState(item);
  const [news, setNews] = useState<string>();
  const { outstandingCents: outstanding, currency } = seen;

  async function readAgain(): Promise<PaymentDue> {
    const { items } = await client.fetchQuery({ ...paymentsDueQuery(eventId), staleTime: 0 });
    // An item that has left the list counts as owing nothing. The limit is then 0, and no amount
    // can be submitted.
    return items.find(({ key }) => key === item.key) ?? { ...item, outstandingCents: 0 };
  }

  /** Says what has changed since the user saw it; another payment is a new wish. */
  function tell(now: PaymentDue): number {
    // Compared by id with the payments in `seen`, so one that the user has already been told about
    // isn't announced again.
    const isNew = ({ id, reversedReason }: Payment) => !reversedReason && !seen.payments.some((one) => one.id === id);
    // With several new ones only the last in the list is named. With none, the amount changed for
    // some other reason and the general conflict text is used.
    const payment = now.payments.findLast(isNew);
    setNews(
      payment
        ? t("payments.alreadyRecorded", {
            amount: money(payment.amountCents, payment.currency),
            date: date(payment.paidOn),
          })
        : t("errors.conflict"),
    );
    // The next submit is a new payment: it reads the amounts again and gets a key of its own.
    requestKey.current = undefined;
    setSeen(now);
    return now.outstandingCents;
  }

  return (
    <FormDialog
      title={t("payments.markPaidTitle", { name: item.payee || t("payments.unnamed") })}
      submitLabel={t("payments.record")}
      cancelLabel={t("actions.cancel")}
      // Kept for later, it might be sent a second time.
      draftName={false}
      initialValues={opened}
      isSubmitDisabled={({ amountCents, paidOn }) =>
        !amountCents || !(amountCents > 0 && amountCents <= outstanding) || !paidOn
      }
      onSubmit={async (draft, { form, keepEditing }) => {
        // Keeps the dialog open and puts the amount still owed into the field. If 50000 was owed
        // and a colleague recorded 30000, the field becomes 20000.
        const goOnFrom = (now: PaymentDue) => {
          keepEditing();
          form.set("amountCents", tell(now));
        };
        // Skipped on a retry: the earlier try may have arrived, and its own payment would then
        // look like somebody else's change.
        if (!requestKey.current) {
          // If this read fails, `seen` stands in. The amounts are then equal and the payment is
          // sent, which leaves the decision to the server.
          const now = await readAgain().catch(() => seen);
          if (now.outstandingCents !== outstanding) return goOnFrom(now);
        }
        // Set before the request goes out and kept if there is one, so each retry sends the same
        // key.
        requestKey.current ??= newRequestKey();
        try {
          await markPaid({ item, draft, requestKey: requestKey.current });
        } catch (failure) {
          // Only these two refusals mean that the user's picture is out of date. Other failures
          // are passed on with the key kept, ready for a retry.
          if (!/^(request_key_reused|more_than_owed)$/.test(failureCode(failure) ?? "")) throw failure;
          claimFailure(failure);
          goOnFrom(await readAgain());
        }
      }}
      onClose={onClose}
    >
      {({ touch }) => (
        <>
          <p>{t("payments.recordOnly", { amount: money(outstanding, currency) })}</p>
          {news && (
            <Callout iconName="warning" role="alert">
              {news}
            </Callout>
          )}
          <MoneyField
            name="amountCents"
            id="payment-amount"
            label={currency ? t("payments.amount", { currency }) : t("payments.amountNoCurrency")}
            currency={currency}
            isFirst
            check={(cents) => cents > outstanding && t("payments.tooMuch")}
            onFocus={() => touch("amountCents")}
          />
          <DateField name="paidOn" id="payment-date" label={t("payments.paidOn")} required />
          <CollapsibleSection title={t("actions.moreDetails")} defaultOpen={false}>
            <div className="tw:flex tw:flex-col tw:gap-4">
              <SelectField
                name="method"
                label={t("payments.method")}
                options={METHODS.map((value) => ({ value, label: t(`payments.methods.${value}`) }))}
              />
              <TextField
                name="reference"
                id="payment-reference"
                label={t("payments.reference")}
                hint={t("payments.referenceHint")}
              />
            </div>
          </CollapsibleSection>
        </>
      )}
    </FormDialog>
  );
}
