import { useQuery } from "@tanstack/react-query";
import { toTypedAmount } from "../../money/amounts";
import { bankingKeys } from "../../banking-keys";
import { bankingListQuery } from "../../requests/banking-reads";
import { EventPayee, payeesPath } from "../../event-payees";
import { readPurpose } from "../payment-rules";
import { newRow } from "./batch-draft";

const rowOf = ({ payeeId, name, role, money, beneficiaryId, recipient }: EventPayee) =>
  newRow({
    payeeId,
    beneficiaryId,
    recipient: { ...recipient, name: recipient.name || name },
    amount: toTypedAmount(money),
    currency: money?.currency ?? "",
    purpose: readPurpose(role) ?? "other",
  });

/** A row for each of these payees whom the event still owes, as of now. */
export const usePayeeRows = (brandId: string, eventId: string, payeeIds: readonly string[]) =>
  useQuery({
    ...bankingListQuery({
      key: bankingKeys.eventPayees(brandId, eventId, "to-pay"),
      path: payeesPath(eventId),
      of: EventPayee,
    }),
    select: (payees) =>
      payees.filter(({ payeeId, status }) => payeeIds.includes(payeeId) && status === "open").map(rowOf),
    enabled: payeeIds.length > 0,
    gcTime: 0,
  });
