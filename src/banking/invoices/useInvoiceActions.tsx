/*
 * Gives a screen the buttons that suit an invoice and the dialogs that they open. A step's click
 * starts the one shared write, which asks for confirmation, sends the step, refreshes what was
 * read and reports the outcome. Editing bypasses that write and opens a form of its own. The
 * caller has to render the returned dialogs, or the buttons have nowhere to ask or to edit.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { useFormat } from "@/kernel/format/useFormat";
import { useMay } from "@/kernel/roles/useMay";
import { sentences } from "@/kit/values/sentences";
import { formatBankingMoney } from "../money/amounts";
import { billingKeys, billingPath, invoiceQuery, type BankingInvoice } from "./billing";
import { EditInvoiceModal } from "./invoice-dialogs";
import { awaitsPayment, dueDayOf, isDraft, isPastDue } from "./invoice-rules";
import { checkUnchangedAtBank } from "../requests/banking-reads";
import { useBrandWrite } from "../requests/useBrandWrite";

/**
 * The names double as keys of the texts and, but for "delete", as the last part of the request's
 * path, so renaming one changes the call.
 */
type Step = "finalize" | "mark_as_paid" | "void" | "delete";

const isDestructive = (step: Step) => step === "void" || step === "delete";

/** A draft is edited, finalised or deleted; an invoice that waits for its money is marked as paid or voided. */
export function useInvoiceActions(brandId: string, onDeleted?: () => void) {
  const { t } = useTranslation("banking", { keyPrefix: "invoices" });
  const format = useFormat();
  const mayManage = useMay("brand.moveMoney");
  // The invoice whose form is open; undefined closes it.
  const [edited, setEdited] = useState<BankingInvoice>();
  const run = useBrandWrite({
    brandId,
    async write({ invoice, step }: { invoice: BankingInvoice; step: Step }, attempt) {
      const path = billingPath(brandId, "invoices", invoice.id);
      if (step === "delete") return apiClient.delete(path, attempt);
      // Finalising first compares the customer and the total at the bank with those the user has
      // seen. A draft whose total has meanwhile fallen to £280.00 is refused, and the await keeps
      // the post below from being sent.
      if (step === "finalize")
        await checkUnchangedAtBank(invoiceQuery(brandId, invoice.id), invoice, (bill) => [
          bill.billingCustomerId || undefined,
          bill.total ?? undefined,
        ]);
      return apiClient.post(`${path}/${step}`, undefined, attempt);
    },
    refreshes: ({ step }) => ({ queryKey: billingKeys[step === "delete" ? "invoices" : "invoicesRoot"](brandId) }),
    confirm: ({ invoice, step }) => ({
      title: t(`steps.${step}.title`),
      message: sentences(
        t(`steps.${step}.message`, { total: formatBankingMoney(invoice.total) }),
        step === "finalize" &&
          isPastDue(invoice) &&
          t("steps.finalize.pastDue", { date: format.venueDay(dueDayOf(invoice)) }),
      ),
      confirmLabel: t(`steps.${step}.label`),
      tone: isDestructive(step) ? "danger" : undefined,
    }),
    success: (_, { step }) => t(`steps.${step}.done`),
    failure: t("steps.failed"),
    // Runs only after a delete has succeeded, when the caller may still be showing the invoice.
    onSuccess: (_, { step }) => step === "delete" && onDeleted?.(),
  });

  /** The invoice's next step comes first. */
  function actionsOf(invoice: BankingInvoice) {
    const action = (step: Step) => ({
      label: t(`steps.${step}.label`),
      variant: isDestructive(step) ? ("danger" as const) : undefined,
      onClick: () => run.start({ invoice, step }),
    });
    const edit = { label: t("edit"), variant: undefined, onClick: () => setEdited(invoice) };
    // A draft never awaits payment, as that needs a finalised invoice, so the two lists can't mix.
    // A paid or voided invoice gets no actions, nor does a user without the right.
    if (mayManage && isDraft(invoice)) return [action("finalize"), edit, action("delete")];
    return mayManage && awaitsPayment(invoice) ? [action("mark_as_paid"), action("void")] : [];
  }

  const dialogs = (
    <>
      {edited && <EditInvoiceModal brandId={brandId} invoice={edited} onClose={() => setEdited(undefined)} />}
      {run.dialog}
    </>
  );
  return { actionsOf, dialogs };
}
