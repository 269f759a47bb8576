import { useQueryClient } from "@tanstack/react-query";
import { useState } from "react";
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

/** Records a payment that was made. Nothing is recorded twice while the dialog is open, whatever is corrected in it. */
export function MarkPaidDialog({ eventId, item, onClose }: MarkPaidDialogProps) {
  const { t, money, date } = useContractsLabels();
  const client = useQueryClient();
  const { markPaid } = usePaymentActions(eventId);
  const [requestKey, setRequestKey] = useState(newRequestKey);
  const [recorded, setRecorded] = useState<Payment>();
  const [opened] = useState<PaymentDraft>(() => ({
    amountCents: item.outstandingCents,
    paidOn: new Date().toLocaleDateString("sv-SE"),
    method: "bank_transfer",
    reference: "",
  }));
  // As the user saw it: after a lost answer the same payment can be sent again, although the item counts it by then.
  const [outstanding, setOutstanding] = useState(item.outstandingCents);
  const { currency } = item;

  /** Shows the payment that was recorded before, and goes on from what is owed since. */
  async function readAgain(): Promise<number> {
    const { items } = await client.fetchQuery({ ...paymentsDueQuery(eventId), staleTime: 0 });
    const now = items.find(({ key }) => key === item.key);
    setRecorded(now?.payments.at(-1));
    setRequestKey(newRequestKey());
    setOutstanding(now?.outstandingCents ?? 0);
    return now?.outstandingCents ?? 0;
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
        try {
          await markPaid({ item, draft, requestKey });
        } catch (failure) {
          if (!/^(request_key_reused|more_than_owed)$/.test(failureCode(failure) ?? "")) throw failure;
          claimFailure(failure);
          keepEditing();
          form.set("amountCents", await readAgain());
        }
      }}
      onClose={onClose}
    >
      {({ touch }) => (
        <>
          <p className="tw:m-0">{t("payments.recordOnly", { amount: money(outstanding, currency) })}</p>
          {recorded && (
            <Callout iconName="warning" role="alert">
              {t("payments.alreadyRecorded", {
                amount: money(recorded.amountCents, recorded.currency),
                date: date(recorded.paidOn),
              })}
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
