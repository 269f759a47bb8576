/*
 * Shows an exhibitor's leads in a table, from which contact with a person can be stopped or the
 * lead removed. `mayContact` decides both the contact cell and the menu entry, so the two agree: a
 * lead who may not be contacted shows neither email nor phone, and has no entry for stopping
 * contact. Stopping contact asks for a reason in a dialog opened by state held here, while
 * removing uses the dialog that `removeLead` brings.
 */
import { useState } from "react";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { SectionTitle } from "@/kit/layout/SectionTitle";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { mayContact, type Lead } from "../leads";
import { useLeadLabels } from "../useLeadLabels";
import type { useLeadActions } from "./exhibitor-leads";

interface LeadsTableProps {
  leads: readonly Lead[];
  actions: Pick<ReturnType<typeof useLeadActions>, "withdrawContact" | "removeLead">;
}

/** Whom an exhibitor's booth staff have met. How to reach them shows only while they may be contacted. */
export function LeadsTable({ leads, actions: { withdrawContact, removeLead } }: LeadsTableProps) {
  const { t } = useLeadLabels();
  // The lead that the open dialog asks about, who hasn't withdrawn yet; undefined closes it. The
  // lead is kept as it was when chosen, even if `leads` is loaded again meanwhile.
  const [withdrawn, withdraw] = useState<Lead>();
  // The column's value, its cell and the dialog's title share this, so a lead without a name has
  // the same substitute in all three.
  const nameOf = ({ name }: Lead) => name ?? t("list.noName");
  return (
    <section className="tw:flex tw:flex-col tw:gap-3">
      <SectionTitle level={3} title={t("drawer.leads")} />
      {leads.length ? (
        <DataTable
          aria-label={t("drawer.leads")}
          data={leads}
          getRowId={({ id }) => id}
          rowMenu={(lead) => [
            mayContact(lead) && { label: t("withdraw.confirm"), onClick: () => withdraw(lead) },
            { label: t("remove.confirm"), variant: "danger", onClick: () => removeLead.start(lead) },
          ]}
          columns={[
            {
              key: "name",
              title: t("list.name"),
              sortable: true,
              width: "minmax(180px, 2fr)",
              value: nameOf,
              // A missing job title or company is dropped before joining: "Buyer" without a
              // company gives "Buyer", with no comma left over.
              render: (lead) => (
                <NotedCell isStacked notes={[[lead.jobTitle, lead.company].filter(Boolean).join(", "), lead.notes]}>
                  <span className="tw:font-medium tw:text-ink">{nameOf(lead)}</span>
                </NotedCell>
              ),
            },
            {
              key: "rating",
              title: t("rating.label"),
              sortable: true,
              isMobileSummary: true,
              render: ({ rating }) => rating ?? "—",
            },
            {
              key: "contact",
              title: t("contact.label"),
              isMobileSummary: true,
              width: "minmax(180px, 2fr)",
              // Being allowed to contact somebody doesn't mean that there is an email address.
              // Without one the cell says that contact is allowed, and the phone stays as its
              // note.
              render: (lead) =>
                mayContact(lead) ? (
                  <NotedCell notes={lead.phone}>{lead.email ?? t("contact.allowed")}</NotedCell>
                ) : (
                  <span className="tw:text-ink-soft">{t("contact.refused")}</span>
                ),
            },
          ]}
        />
      ) : (
        <p className="tw:text-ink-soft">{t("list.organiserEmpty")}</p>
      )}
      {withdrawn && (
        <ReasonDialog
          title={t("withdraw.title", { name: nameOf(withdrawn) })}
          body={t("withdraw.body")}
          label={t("withdraw.reason")}
          confirmLabel={t("withdraw.confirm")}
          tone="danger"
          onConfirm={(reason) => withdrawContact({ lead: withdrawn, reason })}
          onClose={() => withdraw(undefined)}
        />
      )}
      {removeLead.dialog}
    </section>
  );
}
