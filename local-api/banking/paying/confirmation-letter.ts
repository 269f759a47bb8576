import { PDFDocument } from "pdf-lib";
import { embedFullFont, printable } from "../../orders/pdf-marks.ts";
import { toDay, type AccountRow } from "../account.ts";
import { toMoney, type Money } from "../money.ts";
import type { PaymentRow } from "../payment-record.ts";

const written = (money: Money) => `${toMoney(money).amount} ${money.currency}`;

export async function confirmationLetter(account: AccountRow, payment: PaymentRow): Promise<File> {
  const facts = {
    "Paid by": account.businessName,
    "Paid to": `${payment.recipientName}, account ending ${payment.bankHint}`,
    Amount: written(payment),
    "Taken from the balance": written(payment.cost),
    "Fee included": written(payment.fee),
    Reference: payment.reference,
    "Paid on": toDay(payment.paidAt ?? payment.createdAt),
    "Payment ID": payment.id,
  };
  const pdf = await PDFDocument.create();
  pdf.setTitle(`Payment of ${facts.Amount} to ${payment.recipientName}`);
  const [plain, bold] = await embedFullFont(pdf);
  const page = pdf.addPage();
  page.drawText("Payment confirmation", { x: 56, y: 760, size: 20, font: bold });
  for (const [place, [label, value]] of Object.entries(facts).entries()) {
    const line = { y: 710 - place * 44, size: 11, lineHeight: 13 };
    page.drawText(label, { ...line, x: 56, font: bold });
    page.drawText(printable(value, plain), { ...line, x: 220, maxWidth: 320, font: plain });
  }
  return new File([new Uint8Array(await pdf.save())], `payment-confirmation-${payment.id}.pdf`, {
    type: "application/pdf",
  });
}
