/*
 * Shows one exhibitor in a drawer: its figures, booth staff and leads, with buttons for the setup,
 * the download and the exhibitor's own page. One query feeds the figures, the staff and the leads.
 * One set of actions is made here and handed down to the staff list and the leads table, whose
 * changes therefore belong to the same exhibitor. The setup and export dialogs stand outside
 * `LoadState`, beside the loaded content.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Link } from "react-router";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { Drawer } from "@/kit/dialogs/Drawer";
import { StatStrip } from "@/kit/display/StatStrip";
import { CheckboxField } from "@/kit/form/fields";
import { SectionTitle } from "@/kit/layout/SectionTitle";
import { LoadState } from "@/kit/status/LoadState";
import { organisations } from "@/people/organisations";
import { ShareLinkMadeNotice } from "@/workspace/ShareLinkMadeNotice";
import { sectionAddress } from "@/workspace/sections";
import { useCollection } from "@/workspace/useCollection";
import { LeadLinkResultsPanel } from "../LeadLinkResultsPanel";
import { useLeadLabels } from "../useLeadLabels";
import { BoothStaffList } from "./BoothStaffList";
import { exhibitorLeadsQuery, useLeadActions } from "./exhibitor-leads";
import { LeadSetupDialog } from "./LeadSetupDialog";
import { LeadsTable } from "./LeadsTable";

interface ExhibitorLeadsDrawerProps {
  eventId: string;
  /**
   * The digits of a positive number: `LeadsView` checks that before it renders the drawer. It also
   * uses the id as the key, so an open dialog or a page address doesn't carry over to another
   * exhibitor.
   */
  exhibitorId: string;
  onClose: () => void;
}

/** One exhibitor's leads and results, and who collects them. */
export function ExhibitorLeadsDrawer({ eventId, exhibitorId, onClose }: ExhibitorLeadsDrawerProps) {
  const { t, countLabel } = useLeadLabels();
  const found = useQuery(exhibitorLeadsQuery(eventId, exhibitorId));
  const actions = useLeadActions(eventId, exhibitorId);
  // At most one of the two is open, and undefined means neither. The question that `makePage` may
  // ask isn't counted here, as it comes with the action.
  const [dialog, setDialog] = useState<"setup" | "export">();
  /** The exhibitor's own page, whose address shows this once. */
  const [page, setPage] = useState<string>();
  // `makePage` resolves to the address kept in `page`; when it rejects, the button ignores that
  // and an earlier address stays. `exportLeads` gets the form's values, where `withContact` is
  // false until it is ticked.
  const { makePage, exportLeads } = actions;
  // Undefined until the query has data. Until then the drawer has a general title, and neither
  // dialog can render.
  const exhibitor = found.data?.exhibitor;
  // Looked up for the state of its link, which decides whether a new page replaces an old one. A
  // team whose link is "active" gives `replacesOld: true`; without a team, without a link or with
  // another state it is false.
  const team = useCollection(organisations).rows.find(({ id }) => id === exhibitor?.organisation?.id);
  const close = () => setDialog(undefined);

  return (
    <Drawer
      open
      isBodyTabStop
      title={exhibitor?.companyName ?? t("drawer.leads")}
      panelClassName="tw:w-[680px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
    >
      <LoadState of={found}>
        {({ exhibitor: { organisation, ...figures }, leads, staff, link }) => (
          <>
            <div className="tw:flex tw:flex-wrap tw:gap-2">
              <Button size="sm" variant="tertiary" onClick={() => setDialog("setup")}>
                {t("setup.open")}
              </Button>
              {leads.length > 0 && (
                <Button size="sm" variant="tertiary" onClick={() => setDialog("export")}>
                  {t("export.download")}
                </Button>
              )}
              {organisation && (
                <Button
                  as={Link}
                  size="sm"
                  variant="tertiary"
                  to={sectionAddress(eventId, "organisations", { organisation: organisation.id })}
                >
                  {t("page.openTeam")}
                </Button>
              )}
              <Button
                size="sm"
                variant="tertiary"
                data-confirms
                isLoading={makePage.isPending}
                onClick={() => void makePage({ replacesOld: team?.link?.state === "active" }).then(setPage, () => {})}
              >
                {t("page.make")}
              </Button>
            </div>
            {page && <ShareLinkMadeNotice kind="organisation" path={page} />}
            <section className="tw:flex tw:flex-col tw:gap-4">
              <SectionTitle level={3} title={t("drawer.results")} />
              <StatStrip
                items={(["contactable", "emailsSent", "registered"] as const).map((figure) => ({
                  key: figure,
                  label: t(`overview.${figure}`),
                  value: countLabel(figures[figure]),
                }))}
              />
              <LeadLinkResultsPanel results={link} />
            </section>
            <BoothStaffList eventId={eventId} staff={staff} actions={actions} />
            <LeadsTable leads={leads} actions={actions} />
          </>
        )}
      </LoadState>

      {makePage.dialog}
      {dialog === "setup" && exhibitor && <LeadSetupDialog {...{ eventId, exhibitor }} onClose={close} />}
      {dialog === "export" && exhibitor && (
        <FormDialog
          size="sm"
          title={t("export.title", { name: exhibitor.companyName })}
          submitLabel={t("export.download")}
          initialValues={{ withContact: false }}
          onSubmit={exportLeads}
          onClose={close}
        >
          <CheckboxField name="withContact" label={t("export.withContact")} />
        </FormDialog>
      )}
    </Drawer>
  );
}
