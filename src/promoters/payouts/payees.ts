import { pagedQuery } from "@/kernel/cache/queries";
import { textOr } from "@/kernel/api/fallback-fields";
import { amount, flag, id, moment, number, optional, parse, record, text } from "@/kernel/api/record";
import type { Infer } from "@/kernel/api/record";
import type { PagedQuery } from "@/kernel/cache/queries";
import { queryClient } from "@/kernel/cache/query-client";
import { commissionPath, type CommissionTenant } from "../commission-paths";
import { exponent } from "../commission/commission-terms";
import { versionRegister } from "./version-register";

/** What the brand owes one person in one currency. */
export const PromoterPayee = record({
  payeeId: id,
  customerId: id,
  name: text,
  email: text,
  fromMergedAccount: flag,
  currency: text,
  exponent,
  readyMinor: amount,
  waitingMinor: amount,
  openMinor: amount,
  payableMinor: amount,
  inPaymentMinor: amount,
  paidMinor: amount,
  writtenOffMinor: amount,
  billingDetails: textOr("missing"),
  bankDetails: record({
    status: textOr("none"),
    display: text,
    readyAt: moment,
    recipientId: optional(text),
  }),
  openStatement: optional(record({ id, totalMinor: optional(number), commissionMinor: amount })),
  approvedStatements: number,
  lastPaidAt: moment,
});
export type PromoterPayee = Infer<typeof PromoterPayee>;

/** How far into the commission entries and the journal an answer's figures reach. */
const PayeesAsOf = record({ entryId: number, journalEntryId: number });

/** A brand's payees. An answer that reaches less far than one before it, for whichever filter, replaces no figures. */
export function payeesQuery(brand: CommissionTenant): PagedQuery<PromoterPayee> {
  const { key, fetchPage } = pagedQuery({ path: commissionPath(brand, "payees"), of: PromoterPayee });
  return {
    key,
    async fetchPage(request, signal) {
      const page = await fetchPage(request, signal);
      const asOf = parse(optional(PayeesAsOf), page.meta.as_of);
      if (!asOf) return page;
      const register = versionRegister(queryClient);
      const marks = Object.entries({ entry: asOf.entryId, journal: asOf.journalEntryId }).map(
        ([name, mark]) => [`promoters:payouts:${brand.id}:${name}`, mark] as const,
      );
      const isOlder = marks.some(([name, mark]) => mark < (register.seen(name) ?? mark));
      if (isOlder) return queryClient.getQueryData<typeof page>([...key, request]) ?? page;
      for (const [name, mark] of marks) register.accept(name, mark);
      return page;
    },
  };
}

/** The most people that one request makes statements for. */
export const MOST_PEOPLE = 500;

/** Somebody who is owed two currencies is one person. */
export const peopleAmong = (payees: PromoterPayee[]): PromoterPayee[] => [
  ...new Map(payees.map((payee) => [payee.customerId, payee])).values(),
];
