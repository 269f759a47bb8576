/*
 * Sets up the shared list section for compliance documents: its columns, form, removal texts and
 * the steps for verifying and rejecting. The section draws the list, while this component makes
 * the status changes through the same collection. Verifying happens at once, whereas rejecting
 * first stores the record and opens a dialog, as it needs a reason. Expiry dates are judged twice,
 * against today's remaining days and against the end of the event.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { runsOutBeforeEnd } from "@/kernel/events/event-time";
import { usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { currentOf } from "@/kernel/lists/current-of";
import { useFormat } from "@/kernel/format/useFormat";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { NotedCell } from "@/kit/table/NotedCell";
import { complianceDocuments, daysLeft, type ComplianceDocument } from "./records/compliance-documents";
import { ListSection } from "./ListSection";
import { LicenceForm } from "./records/LicenceForm";
import { useHolders } from "./records/useHolders";
import { useCollection } from "./useCollection";

/** The licences, permits and certificates of the event and its traders. */
export function LicencesSection() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "licences" });
  const format = useFormat();
  const event = usePlannedEvent();
  const { change, rows } = useCollection(complianceDocuments);
  const { nameOf } = useHolders();
  // Holds the record as it was when "Reject" was pressed. The dialog works with what currentOf
  // finds for it in the present rows, so that its status and the change made don't rest on an old
  // copy; with nothing found there is no dialog.
  const [asked, setRefused] = useState<ComplianceDocument>();
  const refused = currentOf(rows, asked);

  function expiry(licence: ComplianceDocument) {
    const days = daysLeft(licence);
    // Null means that there are no days to count, so a dash stands in for the date and neither
    // check is made.
    if (days === null) return "—";
    const isTooShort = runsOutBeforeEnd(licence.expiresAt ?? "", event);
    // Once expired, that is the only note. Until then both can appear: 60 days left are mentioned
    // and 61 are not, while 0 still counts as days left. The check against the event is separate,
    // so a licence with 200 days left is still marked when the event ends later than that.
    const notes = days < 0 ? t("expired") : [days <= 60 && t("daysLeft", { count: days }), isTooShort && t("tooShort")];
    return <NotedCell notes={notes}>{format.venueDay(licence.expiresAt)}</NotedCell>;
  }

  return (
    <ListSection
      of={complianceDocuments}
      title={t("title")}
      subtitle={t("subtitle")}
      empty={{ iconName: "orders", title: t("emptyTitle"), hint: t("emptyBody") }}
      add={t("add")}
      form={(licence, { onClose }) => <LicenceForm licence={licence} onClose={onClose} />}
      stepsOf={(licence) => [
        ["pending_review", "rejected"].includes(licence.status) && {
          label: t("verify"),
          // Offered for rejected records too, so a rejection can be taken back. The reason is
          // cleared along with it, or a verified licence would still carry the grounds for its
          // rejection.
          onClick: () => void change(licence, { status: "verified", rejectionReason: null }),
        },
        licence.status !== "rejected" && { label: t("reject"), onClick: () => setRefused(licence) },
      ]}
      removal={(licence) => ({
        title: t("deleteTitle"),
        message: t("deleteMessage", { kind: t(`kinds.${licence.documentKind}`), holder: nameOf(licence) }),
        notice: t("deleted"),
      })}
      initialSort={{ key: "expiresAt", direction: "asc" }}
      columns={[
        {
          key: "documentKind",
          title: t("licence"),
          sortable: true,
          width: "minmax(220px, 3fr)",
          // "PENDING" is stored in place of a number that isn't there yet, and is put into words
          // here instead of being shown as if it were one. A kind without a translation falls back
          // to its raw value, as the second argument of t is the default text.
          render: ({ documentKind, documentNumber, issuingAuthority }) => (
            <NotedCell notes={[documentNumber === "PENDING" ? t("noNumber") : documentNumber, issuingAuthority]}>
              <span className="tw:font-medium tw:text-ink">{t(`kinds.${documentKind}`, documentKind)}</span>
            </NotedCell>
          ),
        },
        {
          key: "holder",
          title: t("holder"),
          sortable: true,
          isMobileSummary: true,
          width: "minmax(160px, 2fr)",
          value: nameOf,
        },
        {
          key: "expiresAt",
          title: t("expiresAt"),
          sortable: true,
          isMobileSummary: true,
          width: "minmax(130px, 1fr)",
          render: expiry,
        },
        {
          key: "status",
          title: t("status"),
          sortable: true,
          isMobileSummary: true,
          width: "minmax(150px, 2fr)",
          // A rejected licence shows the reason in place of its notes, which are still kept and
          // show again once the status changes.
          render: ({ status, rejectionReason, notes }) => (
            <NotedCell notes={status === "rejected" ? rejectionReason : notes}>
              <StatusBadge status={status} texts="eventManagement:licences.statuses" />
            </NotedCell>
          ),
        },
      ]}
    >
      {refused && (
        <ReasonDialog
          isOpen
          title={t("rejectTitle")}
          confirmLabel={t("reject")}
          tone="danger"
          restsOn={refused.status}
          onConfirm={(rejectionReason) => change(refused, { status: "rejected", rejectionReason })}
          onClose={() => setRefused(undefined)}
        />
      )}
    </ListSection>
  );
}
