/*
 * Shows all about one organisation in a drawer, from its contact to its history. The organisation
 * comes from the caller, while traders, passes and history are read here and matched to it by its
 * id or by the groups of its allowances. Allowances are added, changed and removed in place, with
 * their own dialogs. Changing the organisation itself is left to the caller.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Link } from "react-router";
import { listQuery } from "@/kernel/cache/queries";
import { Button } from "@/kit/actions/Button";
import { Drawer } from "@/kit/dialogs/Drawer";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { Part } from "@/kit/layout/Part";
import { PhoneLink } from "@/kit/phone/PhoneLink";
import { LoadState } from "@/kit/status/LoadState";
import { mailTo } from "@/kit/values/email-address";
import { CompanyTradersList } from "@/site/CompanyTradersList";
import { traders } from "@/site/traders";
import { RecordPeople } from "@/workspace/RecordPeople";
import { sectionAddress } from "@/workspace/sections";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { OrganisationHistoryEntry, type Organisation, type OrganisationAllowance } from "../organisations";
import { passes, stateOfPass, waitsForApproval } from "../passes";
import { PassStatusPill } from "../passes/PassStatusPill";
import { StillNeededList } from "../StillNeededList";
import { useOrganisationLabels } from "../useOrganisationLabels";
import { AllowanceForm } from "./AllowanceForm";
import { AllowanceLine } from "../AllowanceLine";
import { useOrganisationWrites } from "./organisation-writes";
import { OrganisationLink } from "./OrganisationLink";

interface OrganisationDrawerProps {
  organisation: Organisation;
  /**
   * The drawer has no form for the organisation; its footer button just calls this.
   */
  onEdit: () => void;
  onClose: () => void;
}

export function OrganisationDrawer({ organisation, onEdit, onClose }: OrganisationDrawerProps) {
  const { t, kindLabel } = useOrganisationLabels();
  // A contact may be null. Each is turned into undefined where it is missing, so that no link
  // without an address or a number is drawn.
  const { id, name, contactName, contactEmail, contactPhone, allowances } = organisation;
  // A trader can be without a company, hence the optional step; its undefined id then matches no
  // organisation.
  const ofCompany = useCollection(traders).rows.filter(({ company }) => company?.id === id);
  return (
    <Drawer
      open
      isBodyTabStop
      title={name}
      panelClassName="tw:w-[560px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
      footer={
        <Button variant="tertiary" onClick={onEdit}>
          {t("actions.edit")}
        </Button>
      }
    >
      <DefinitionList>
        <DefinitionItem label={t("form.kind")}>{kindLabel(organisation.kind)}</DefinitionItem>
        <DefinitionItem label={t("form.contactName")}>{contactName ?? undefined}</DefinitionItem>
        <DefinitionItem label={t("form.contactEmail")}>
          {contactEmail ? <a href={mailTo(contactEmail)}>{contactEmail}</a> : undefined}
        </DefinitionItem>
        <DefinitionItem label={t("form.contactPhone")}>
          {contactPhone ? <PhoneLink phone={contactPhone} /> : undefined}
        </DefinitionItem>
      </DefinitionList>
      <Allowances organisation={organisation} />
      <OrganisationLink organisation={organisation} />
      <Part title={t("drawer.stillNeeded")}>
        <StillNeededList items={organisation.stillNeeded} />
      </Part>
      {allowances.length > 0 && <People allowances={allowances} />}
      <CompanyTradersList traders={ofCompany} />
      <History organisation={organisation} />
      <RecordPeople hasOwnHistory kind="organisation" id={id} label={name} version={organisation.version} />
    </Drawer>
  );
}

function Allowances({ organisation }: { organisation: Organisation }) {
  const { t } = useOrganisationLabels();
  // Its start is called from the menu of a row, and its dialog has to be drawn in this part as
  // well, which happens below the list.
  const { removeAllowance } = useOrganisationWrites(organisation.id);
  // One value holds three cases: undefined keeps the form closed, "new" opens it for new passes,
  // and an allowance opens it for that one. The form knows new passes by a missing allowance, so
  // "new" is turned into undefined on the way there.
  const [edited, setEdited] = useState<OrganisationAllowance | "new">();
  return (
    <Part
      title={t("drawer.passes")}
      actions={
        <Button size="sm" variant="tertiary" onClick={() => setEdited("new")}>
          {t("allowanceForm.title")}
        </Button>
      }
    >
      {organisation.allowances.length ? (
        <RecordList>
          {organisation.allowances.map((allowance) => (
            <RecordRow
              key={allowance.groupId}
              title={allowance.name}
              notes={
                <div className="tw:pt-1.5">
                  <AllowanceLine allowance={allowance} />
                </div>
              }
              rowMenu={[
                { label: t("actions.edit"), onClick: () => setEdited(allowance) },
                !allowance.named && {
                  label: t("allowanceForm.remove"),
                  variant: "danger",
                  // Offered only while nobody is named on these passes. With named at 1 the whole
                  // entry is false and the menu keeps just the editing.
                  onClick: () => removeAllowance.start(allowance),
                },
              ]}
            />
          ))}
        </RecordList>
      ) : (
        <p className="tw:text-ink-soft">{t("drawer.noPasses")}</p>
      )}
      {removeAllowance.dialog}
      {edited && (
        <AllowanceForm
          organisation={organisation}
          allowance={edited === "new" ? undefined : edited}
          onClose={() => setEdited(undefined)}
        />
      )}
    </Part>
  );
}

/**
 * The people whom the organisation has named, found through their passes. A pass doesn't need to
 * know the organisation for this, as its group is compared with those of the allowances. The
 * drawer leaves this part out without allowances, since no pass could match then.
 */
function People({ allowances }: { allowances: OrganisationAllowance[] }) {
  const { t } = useOrganisationLabels();
  const { eventId } = useWorkspace();
  const list = useCollection(passes);
  // With allowances of the groups "g1" and "g2", a pass of "g2" stays and one of "g3" goes. The
  // empty text depends on this filtered list and not on the loaded one, so it also shows where
  // there are passes but none from this organisation.
  const named = list.rows.filter(({ groupId }) => allowances.some((allowance) => allowance.groupId === groupId));
  return (
    <Part title={t("drawer.people")}>
      <LoadState
        of={list}
        isEmpty={() => !named.length}
        empty={<p className="tw:text-ink-soft">{t("drawer.noPeople")}</p>}
      >
        {() => (
          <RecordList>
            {named.map((pass) => (
              <RecordRow
                key={pass.id}
                title={<Link to={sectionAddress(eventId, "passes", { pass: pass.id })}>{pass.personName}</Link>}
                notes={pass.role}
              >
                <PassStatusPill status={stateOfPass(pass)} late={pass.late} waitsForApproval={waitsForApproval(pass)} />
              </RecordRow>
            ))}
          </RecordList>
        )}
      </LoadState>
    </Part>
  );
}

/**
 * What has happened to the organisation, in the order in which the answer brings it. The entries
 * have no id of their own, so each is keyed by its place.
 */
function History({ organisation }: { organisation: Organisation }) {
  const { t, dateTimeLabel, historyLabel, actorLabel } = useOrganisationLabels();
  const { eventId } = useWorkspace();
  const path = `event/${eventId}/organisations/${organisation.id}/history`;
  // React Query keeps meta beside the query and does nothing with it by itself. The kind named
  // there is the one that the organisations collection goes by, so the two have to stay the same.
  const history = useQuery({
    ...listQuery({ path, of: OrganisationHistoryEntry }),
    meta: { follows: ["organisation"] },
  });
  // Hides the part only once an empty history has come. While it loads, or after a first read that
  // failed, data is undefined and LoadState is still drawn.
  if (history.data && !history.data.length) return null;
  return (
    <Part title={t("drawer.history")}>
      <LoadState of={history}>
        {(entries) => (
          <Timeline>
            {entries.map((entry, place) => (
              <TimelineItem
                key={place}
                spacing="compact"
                title={historyLabel(entry)}
                meta={actorLabel(entry)}
                timestamp={dateTimeLabel(entry.createdAt)}
              />
            ))}
          </Timeline>
        )}
      </LoadState>
    </Part>
  );
}
