import { getI18n, useTranslation } from "react-i18next";
import { failureCode } from "@/kernel/api/failures";
import { useSectionLabels } from "@/workspace/useSectionLabels";

type Text = string | null | undefined;

/** The texts that everything about traders shares, also on the pages that traders open themselves. */
export function useVendorLabels() {
  const labels = useSectionLabels("eventVendors");
  const { t, format } = labels;
  return {
    ...labels,
    statusLabel: (status: string) => t([`status.${status}`, "status.other"]),
    kindLabel: (kind: string) => t([`kinds.${kind}`, "kinds.other"]),
    /** Nothing for an amount that isn't known. */
    money: (minor: number | null | undefined, currency: Text) =>
      minor == null || !currency ? "" : format.money(minor, currency),
    /** On the viewer's clock, unless the event's zone is given. */
    instant: (moment: Text, { withYear = false, timeZone = undefined as string | undefined } = {}) =>
      format.moment(moment, {
        day: "numeric",
        month: "short",
        ...(withYear ? { year: "numeric" } : { hour: "2-digit", minute: "2-digit" }),
        timeZone,
        fallback: "",
      }),
    /** A text that is no day stays as it is. */
    day: (day: Text) => format.venueDay(day?.slice(0, 10), { fallback: day ?? "" }),
  };
}

/** The same, with the texts of pitches, takings and the directory. */
export function useTraderLabels() {
  const vendors = useVendorLabels();
  const { t } = useTranslation("eventTraders");
  return {
    ...vendors,
    t,
    vendorsT: vendors.t,
    listingStatus: (status: string) => t([`directory.status.${status}`, "directory.status.none"]),
    invoicePurpose: ({ purpose }: { purpose: string }) => t([`invoices.purpose.${purpose}`, "invoices.purpose.fees"]),
    invoiceTiming: ({ status, paidAt, dueDate }: { status: string; paidAt: Text; dueDate: Text }) =>
      status === "paid" && paidAt
        ? t("invoices.row.paidOn", { date: vendors.day(paidAt) })
        : dueDate && t("invoices.row.due", { date: vendors.day(dueDate) }),
    takingsStatus: (status: string) => t([`takings.status.${status}`, "takings.status.submitted"]),
    errorMessage(failure: unknown): string {
      const own = `eventTraders:errors.${failureCode(failure)}`;
      return getI18n().exists(own) ? getI18n().t(own) : vendors.errorMessage(failure);
    },
  };
}
