/*
 * Builds the PDF letter that confirms one payment, by turning the payment row into labelled facts
 * and handing them to the PDF maker with a file name, a title and a subject.
 */
import { toApiDay } from "../../times.ts";
import { type AccountRow } from "../account.ts";
import { toMoney, type Money } from "../money.ts";
import type { PaymentRow } from "../payment-record.ts";

const written = (money: Money) => `${toMoney(money).amount} ${money.currency}`;

export async function confirmationLetter(account: AccountRow, payment: PaymentRow): Promise<File> {
  // Object.entries keeps the order of these keys, so this is the order in which bankPdf gets the
  // facts.
  const facts = {
    "Paid by": account.businessName,
    "Paid to": `${payment.recipientName}, account ending ${payment.bankHint}`,
    Amount: written(payment),
    "Taken from the balance": written(payment.cost),
    "Fee included": written(payment.fee),
    Reference: payment.reference,
    "Paid on": toApiDay(payment.paidAt ?? payment.createdAt),
    "Payment ID": payment.id,
  };
  const { bankPdf } = await import("../money/bank-pdf.ts");
  const subject = `Payment of ${facts.Amount} to ${payment.recipientName}`;
  return bankPdf(`payment-confirmation-${payment.id}.pdf`, "Payment confirmation", Object.entries(facts), subject);
}
