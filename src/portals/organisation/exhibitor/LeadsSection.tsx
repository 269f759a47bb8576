/*
 * Builds an exhibitor's part of the organisation page: the leads with their figures, the follow-up
 * emails, the booth staff and the rating words. LeadsSection calls the actions hook once and hands
 * the result to the four cards, together with the data and whether the page is closed. LeadsCard
 * loads the leads themselves by a query of its own, page by page, while the figures come from the
 * section's data. Its row menus start the actions or open the edit dialog, and LeadRow lays out a
 * single lead.
 */
import { useState } from "react";
import type { Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StatStrip } from "@/kit/display/StatStrip";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { useOpenRow } from "@/kernel/lists/useStaying";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { LeadLinkResultsPanel } from "@/site/LeadLinkResultsPanel";
import { mayContact, type Lead } from "@/site/leads";
import { useLeadLabels } from "@/site/useLeadLabels";
import { laterDialog } from "../../later-dialog";
import type { OrganisationSectionProps } from "../sections";
import { BoothStaffCard } from "./BoothStaffCard";
import { FollowUps } from "./FollowUps";
import { LeadRatingsSection } from "./LeadRatingsSection";
import type { LeadsData } from "./leads";
import { portalLeadsQuery, useOrganisationPortalActions } from "./useOrganisationPortalActions";

/**
 * Loaded through laterDialog, as a visitor may read the leads without ever editing one.
 */
const LeadEditModal = laterDialog(async () => (await import("./LeadEditModal")).LeadEditModal);
const ExportDialog = laterDialog(async () => (await import("./ExportDialog")).ExportDialog);

/** An exhibitor's leads, and who collects them. */
export function LeadsSection({ token, data, closed }: OrganisationSectionProps<LeadsData>) {
  const actions = useOrganisationPortalActions(token);
  // Bundled because the four cards take the same three props; the two that also need the token get
  // it separately.
  const parts = { data, closed, actions };
  return (
    <>
      <LeadsCard token={token} {...parts} />
      <FollowUps token={token} {...parts} />
      <BoothStaffCard {...parts} />
      <LeadRatingsSection {...parts} />
    </>
  );
}

/**
 * What the cards of this section have in common. Taking the type from the hook's return keeps it
 * in step when an action is added.
 */
export interface LeadsPartProps extends Pick<OrganisationSectionProps<LeadsData>, "data" | "closed"> {
  actions: ReturnType<typeof useOrganisationPortalActions>;
}

function LeadsCard({ token, data, closed, actions }: LeadsPartProps & { token: string }) {
  const { t, countLabel } = useLeadLabels();
  // Shows 20 leads at first; the button below the list brings more.
  const leads = useShowMore(portalLeadsQuery(token), { pageSize: 20 });
  // Just the id is kept, and the lead is looked up in the loaded rows, so the dialog works with
  // the current version of it.
  const [editedId, setEditedId] = useState<string>();
  const edited = useOpenRow(leads.data, editedId);
  const [isExporting, setExporting] = useState(false);
  const { exhibitor, link } = data;
  // The dialogs of withdrawContact and removeLead have to be drawn at the end of the card, since
  // these two are started from the row menus.
  const { withdrawContact, removeLead, draft, editLead, exportLeads } = actions;
  // The names serve both as keys of the labels and, but for the first, as fields of the exhibitor.
  // Their order is the order on the page.
  const figures = ["leadsColumn", "contactable", "emailsSent", "registered"] as const;
  return (
    <Card
      title={t("page.title")}
      subtitle={t("page.intro")}
      rightAction={
        exhibitor.leads !== 0 && (
          <Button size="sm" variant="tertiary" onClick={() => setExporting(true)}>
            {t("export.download")}
          </Button>
        )
      }
      contentClassName="tw:flex tw:flex-col tw:gap-5"
    >
      <StatStrip
        items={figures.flatMap((figure) => {
          // The label key leadsColumn belongs to the field leads. A count of null leaves its
          // figure out, whereas 0 is shown: with 12 leads, 0 contactable and null for emailsSent,
          // the strip has 12 and 0 and skips the emails.
          const count = exhibitor[figure === "leadsColumn" ? "leads" : figure];
          return count === null ? [] : { key: figure, label: t(`overview.${figure}`), value: countLabel(count) };
        })}
      />
      {link && <LeadLinkResultsPanel results={link} />}
      <LoadState of={leads} empty={<p className="tw:text-ink-soft">{t("list.organiserEmpty")}</p>}>
        {(rows) => (
          <RecordList>
            {rows.map((lead) => (
              <LeadRow
                key={lead.id}
                lead={lead}
                rowMenu={
                  !closed && [
                    { label: t("actions.edit"), onClick: () => setEditedId(lead.id) },
                    mayContact(lead) && {
                      label: t("followUps.draftOne"),
                      // The same action that FollowUps hands to its dialog, here for one lead by
                      // its id instead of for a rating.
                      onClick: () => draft.start({ leadId: lead.id }),
                    },
                    mayContact(lead) && {
                      label: t("withdraw.confirm"),
                      // Offered under the same condition as the draft: a lead who may not be
                      // contacted has no contact to withdraw.
                      onClick: () => withdrawContact.start(lead),
                    },
                    { label: t("remove.confirm"), variant: "danger", onClick: () => removeLead.start(lead) },
                  ]
                }
              />
            ))}
          </RecordList>
        )}
      </LoadState>
      <ShowMoreButton of={leads} />
      <LeadEditModal
        isOpen={!!editedId}
        lead={edited ?? null}
        ratings={exhibitor.ratings}
        onSave={editLead}
        onClose={() => setEditedId(undefined)}
      />
      <ExportDialog
        isOpen={isExporting}
        name={exhibitor.companyName}
        onExport={exportLeads}
        onClose={() => setExporting(false)}
      />
      {withdrawContact.dialog}
      {removeLead.dialog}
    </Card>
  );
}

/**
 * The menu is false on a closed page. Contact details are shown just where mayContact allows it,
 * with a note of the refusal in their place otherwise. Blank parts are filtered out before
 * joining, so a lead with a company but no job title gets no stray comma, and one with an email
 * but no phone gets no dot.
 */
function LeadRow({ lead, rowMenu }: { lead: Lead; rowMenu: Actions | false }) {
  const { t } = useLeadLabels();
  const { name, rating, jobTitle, company, email, phone, notes, staffName } = lead;
  return (
    <RecordRow
      isStacked
      title={name ?? t("list.noName")}
      notes={[
        [jobTitle, company].filter(Boolean).join(", "),
        mayContact(lead) ? [email, phone].filter(Boolean).join(" · ") : t("contact.refused"),
        notes ? <span className="tw:whitespace-pre-line tw:text-ink">{notes}</span> : null,
        staffName && t("list.by", { name: staffName }),
      ]}
      rowMenu={rowMenu}
    >
      {rating && <Badge size="small" text={rating} />}
    </RecordRow>
  );
}
