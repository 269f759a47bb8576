import { useQuery } from "@tanstack/react-query";
import { id, record, text, type Infer } from "@/kernel/api/record";
import { readMoney, toTypedAmount } from "../../amounts";
import { bankingKeys } from "../../banking-keys";
import { bankingListQuery } from "../../banking-reads";
import { readPurpose } from "../payment-rules";
import { newRow } from "./batch-draft";

const Payee = record({
  payeeId: id,
  status: text,
  name: text,
  role: text,
  amount: text,
  currency: text,
  beneficiaryId: text,
  recipient: record({ name: text, bankHint: text }),
});

const rowOf = ({ payeeId, name, role, amount, currency, beneficiaryId, recipient }: Infer<typeof Payee>) =>
  newRow({
    payeeId,
    beneficiaryId,
    recipient: { ...recipient, name: recipient.name || name },
    amount: toTypedAmount(readMoney(amount, currency)),
    currency,
    purpose: readPurpose(role) ?? "other",
  });

/** A row for each of these payees whom the event still owes, as of now. */
export const usePayeeRows = (brandId: string, eventId: string, payeeIds: readonly string[]) =>
  useQuery({
    ...bankingListQuery({
      key: bankingKeys.eventPayees(brandId, eventId, "to-pay"),
      path: `events/${encodeURIComponent(eventId)}/payees`,
      of: Payee,
    }),
    select: (payees) =>
      payees.filter(({ payeeId, status }) => payeeIds.includes(payeeId) && status === "open").map(rowOf),
    enabled: payeeIds.length > 0,
    gcTime: 0,
  });
