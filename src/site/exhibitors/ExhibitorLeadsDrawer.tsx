import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useNavigate } from "react-router";
import { FormDialog } from "@/kernel/form/FormDialog";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Drawer } from "@/kit/dialogs/Drawer";
import { StatStrip } from "@/kit/display/StatStrip";
import { CheckboxField } from "@/kit/form/fields";
import { Icon } from "@/kit/icons/Icon";
import { SectionTitle } from "@/kit/layout/SectionTitle";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { leadsWalkthrough } from "@/kit/walkthrough/definitions/site";
import { ShareLinkMadeNotice } from "@/travel/ShareLinkMadeNotice";
import { sectionAddress } from "@/workspace/sections";
import { LeadLinkResultsPanel } from "../LeadLinkResultsPanel";
import { mayContact, type Lead } from "../leads";
import { useLeadLabels } from "../useLeadLabels";
import { BoothStaffDialog } from "./BoothStaffDialog";
import { exhibitorLeadsQuery, useLeadActions } from "./exhibitor-leads";
import { LeadSetupDialog } from "./LeadSetupDialog";

interface ExhibitorLeadsDrawerProps {
  eventId: string;
  exhibitorId: string;
  onClose: () => void;
}

type Asked = "setup" | "staff" | "export" | { withdraw: Lead };

/** One exhibitor's leads and results, and who collects them. */
export function ExhibitorLeadsDrawer({ eventId, exhibitorId, onClose }: ExhibitorLeadsDrawerProps) {
  const { t, countLabel } = useLeadLabels();
  const navigate = useNavigate();
  const found = useQuery(exhibitorLeadsQuery(eventId, exhibitorId));
  const actions = useLeadActions(eventId, exhibitorId);
  const [asked, ask] = useState<Asked>();
  /** Of the link that was just made, for a scanner or the exhibitor's page. */
  const [made, setMade] = useState<{ staff?: string; page?: string }>({});
  const exhibitor = found.data?.exhibitor;
  const team = exhibitor?.organisation;
  const close = () => ask(undefined);
  const nameOf = ({ name }: Lead) => name ?? t("list.noName");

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
        {({ exhibitor: opened, leads, staff, link }) => (
          <>
            <div className="tw:flex tw:flex-wrap tw:gap-2">
              <Button size="sm" variant="tertiary" onClick={() => ask("setup")}>
                {t("setup.open")}
              </Button>
              {leads.length > 0 && (
                <Button size="sm" variant="tertiary" onClick={() => ask("export")}>
                  {t("export.download")}
                </Button>
              )}
              {team && (
                <Button
                  size="sm"
                  variant="tertiary"
                  onClick={() => void navigate(sectionAddress(eventId, "organisations", { organisation: team.id }))}
                >
                  {t("page.openTeam", { name: team.name })}
                </Button>
              )}
              <Button
                size="sm"
                variant="tertiary"
                data-confirms
                isLoading={actions.makePage.isPending}
                onClick={() =>
                  void actions.makePage().then(
                    (page) => setMade({ page }),
                    () => {},
                  )
                }
              >
                {t("page.make")}
              </Button>
            </div>
            {made.page && <ShareLinkMadeNotice path={made.page} />}

            <section className="tw:flex tw:flex-col tw:gap-4">
              <SectionTitle level={3} title={t("drawer.results")} />
              <StatStrip
                isDense
                items={(["contactable", "emailsSent", "registered"] as const).map((figure) => ({
                  key: figure,
                  label: t(`overview.${figure}`),
                  value: countLabel(opened[figure]),
                }))}
              />
              <LeadLinkResultsPanel results={link} />
            </section>

            <section data-walkthrough={leadsWalkthrough.anchors.staff} className="tw:flex tw:flex-col tw:gap-3">
              <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
                <SectionTitle level={3} title={t("drawer.staff")} />
                <Button
                  size="sm"
                  variant="tertiary"
                  startIcon={<Icon name="plus" size={14} />}
                  onClick={() => ask("staff")}
                >
                  {t("staff.addTitle")}
                </Button>
              </div>
              {made.staff && <ShareLinkMadeNotice path={made.staff} />}
              {staff.length ? (
                <ul className="tw:m-0 tw:flex tw:list-none tw:flex-col tw:gap-2 tw:p-0">
                  {staff.map((person) => (
                    <li key={person.id} className="tw:flex tw:items-center tw:justify-between tw:gap-2">
                      <NotedCell notes={person.email}>{person.name}</NotedCell>
                      <RowMenu
                        name={person.name}
                        actions={[
                          {
                            label: t("staff.remove"),
                            variant: "danger",
                            onClick: () => actions.removeStaff.start(person),
                          },
                        ]}
                      />
                    </li>
                  ))}
                </ul>
              ) : (
                <p className="tw:m-0 tw:text-ink-soft">{t("staff.empty")}</p>
              )}
            </section>

            <section className="tw:flex tw:flex-col tw:gap-3">
              <SectionTitle level={3} title={t("drawer.leads")} />
              {leads.length ? (
                <DataTable
                  aria-label={t("drawer.leads")}
                  data={leads}
                  getRowId={({ id }) => id}
                  rowMenu={(lead) => [
                    mayContact(lead) && { label: t("withdraw.confirm"), onClick: () => ask({ withdraw: lead }) },
                    { label: t("remove.confirm"), variant: "danger", onClick: () => actions.removeLead.start(lead) },
                  ]}
                  columns={[
                    {
                      key: "name",
                      title: t("list.name"),
                      sortable: true,
                      width: "minmax(180px, 2fr)",
                      value: nameOf,
                      render: (lead) => (
                        <NotedCell
                          isStacked
                          notes={[[lead.jobTitle, lead.company].filter(Boolean).join(", "), lead.notes]}
                        >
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
                <p className="tw:m-0 tw:text-ink-soft">{t("list.organiserEmpty")}</p>
              )}
            </section>
          </>
        )}
      </LoadState>

      {asked === "setup" && exhibitor && <LeadSetupDialog {...{ eventId, exhibitor }} onClose={close} />}
      {asked === "staff" && (
        <BoothStaffDialog
          onAdd={async (person) => setMade({ staff: await actions.addStaff(person) })}
          onClose={close}
        />
      )}
      {asked === "export" && (
        <FormDialog
          size="sm"
          title={t("export.title", { name: exhibitor?.companyName ?? "" })}
          submitLabel={t("export.download")}
          initialValues={{ withContact: false }}
          onSubmit={actions.exportLeads}
          onClose={close}
        >
          <CheckboxField name="withContact" label={t("export.withContact")} />
        </FormDialog>
      )}
      {typeof asked === "object" && (
        <ReasonDialog
          title={t("withdraw.title", { name: nameOf(asked.withdraw) })}
          body={t("withdraw.body")}
          label={t("withdraw.reason")}
          confirmLabel={t("withdraw.confirm")}
          tone="danger"
          onConfirm={(reason) => actions.withdrawContact({ lead: asked.withdraw, reason })}
          onClose={close}
        />
      )}
      {actions.removeLead.dialog}
      {actions.removeStaff.dialog}
    </Drawer>
  );
}
