/*
 * Lists the passes with search, filters and row selection, and opens the dialogs that act on one
 * pass or several. What is being asked sits in a single state: a button or step sets it, the
 * matching dialog is drawn below the list, and closing clears it. Editing and the drawer are
 * opened by ListSection instead, through the functions given to it. The writes are created once
 * here and shared by the issue dialog, the reason dialog and the drawer.
 */
import { useState } from "react";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { currentOf } from "@/kernel/lists/current-of";
import { Button } from "@/kit/actions/Button";
import { StatusDot } from "@/kit/badges/StatusDot";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import { NotedCell } from "@/kit/table/NotedCell";
import { SelectionFrame } from "@/kit/table/SelectionFrame";
import { comma } from "@/kit/values/sentences";
import { ListSection } from "@/workspace/ListSection";
import { sectionAddress } from "@/workspace/sections";
import { useCollection } from "@/workspace/useCollection";
import { useTickedRows } from "@/workspace/useTickedRows";
import { useWorkspace } from "@/workspace/useWorkspace";
import { passes, stateOfPass, waitsForApproval, type PassRecord, type Zone } from "../passes";
import { PassStatusPill } from "./PassStatusPill";
import { usePassesLabels } from "../usePassesLabels";
import { zoneColour } from "../zone-colours";
import { AddPeopleDialog } from "./AddPeopleDialog";
import { BadgePrintDialog } from "./BadgePrintDialog";
import { IssuePassesDialog } from "./IssuePassesDialog";
import { usePassSetup } from "./pass-setup";
import { usePassWrites } from "./pass-writes";
import { PassDrawer } from "./PassDrawer";
import { PassForm } from "./PassForm";
import { PlanPassesDialog } from "./PlanPassesDialog";

/**
 * One dialog at a time, with just what it needs. Issuing and printing keep the passes as they were
 * at the click, while planning holds none and is given the current selection on each render. The
 * key named pass matters: its presence is what opens the reason dialog, so a further kind carrying
 * it would open that dialog too.
 */
type Asked =
  | { kind: "issue" | "print"; passes: PassRecord[] }
  | { kind: "revoke" | "decline"; pass: PassRecord }
  | { kind: "people" | "plan" };

/**
 * The filter shows its options in this order. Each value needs a label under statuses, and is
 * matched against stateOfPass, not against the raw status.
 */
const STATUSES = ["waiting", "issued", "handed_over", "revoked", "declined"];

/** Who has a pass, and what it opens. */
export function PassList() {
  const { t, format, dayLabel } = usePassesLabels();
  const { eventId } = useWorkspace();
  const { typeOptions, groupOptions, typeOf, groupOf, daysOf, zonesOf } = usePassSetup();
  // The full set of rows serves the selection and finding the current record of a pass.
  const { rows } = useCollection(passes);
  const writes = usePassWrites();
  const [asked, ask] = useState<Asked>();
  // The second argument gives revoked and declined passes their own status and the rest one shared
  // value, so a waiting and an issued pass count as alike here, but a revoked one does not. What
  // is left in selection goes to ListSection as it is.
  const { selected, clear, ...selection } = useTickedRows(rows, ({ status }) =>
    ["revoked", "declined"].includes(status) ? status : "",
  );
  // Only these go to the issue dialog: with 5 ticked and 3 of them waiting, the button offers 3.
  // Printing and planning take the whole selection. With none waiting, the button is not drawn.
  const toIssue = selected.filter(({ status }) => status === "waiting");
  const close = () => ask(undefined);
  // Set only for revoking and declining. The pass goes through currentOf with the present rows on
  // each render, so the dialog and its write do not simply rest on the copy held since the click.
  const ended = asked && "pass" in asked && { ...asked, pass: currentOf(rows, asked.pass) };

  // Serves both the rows and the drawer, so the two offer the same. Issuing has to stay first, as
  // the drawer expects. A waiting pass gets issue, print and decline, but no issue while it waits
  // for approval; an issued one gets print and revoke, a declined one print and restore, and any
  // other just print. Restoring calls its write directly, while the others set what is asked.
  const stepsOf = (pass: PassRecord) => [
    ...(pass.status === "waiting" && !waitsForApproval(pass)
      ? [{ label: t("actions.issue"), onClick: () => ask({ kind: "issue", passes: [pass] }) }]
      : []),
    { label: t("actions.printOne"), onClick: () => ask({ kind: "print", passes: [pass] }) },
    ...(pass.status === "waiting"
      ? [{ label: t("decline.action"), onClick: () => ask({ kind: "decline", pass }) }]
      : []),
    ...(pass.status === "issued" ? [{ label: t("revoke.action"), onClick: () => ask({ kind: "revoke", pass }) }] : []),
    ...(pass.status === "declined" ? [{ label: t("restore"), onClick: () => writes.restore.start(pass) }] : []),
  ];

  return (
    <ListSection
      of={passes}
      title={t("title")}
      empty={{ iconName: "credentials", title: t("empty.title"), hint: t("empty.body") }}
      noMatches={t("empty.noMatch")}
      add={t("actions.add")}
      secondaryActions={[
        { label: t("people.action"), startIcon: "team", onClick: () => ask({ kind: "people" }) },
        { label: t("handOut"), startIcon: "check-in", to: sectionAddress(eventId, "passes", { desk: "hand-out" }) },
      ]}
      searched={({ personName, nameOnSource, role, organisation, email, phone }) => [
        personName,
        nameOnSource,
        role,
        organisation,
        email,
        phone,
      ]}
      filters={[
        {
          name: "status",
          label: t("columns.status"),
          any: t("anyStatus"),
          options: STATUSES.map((value) => ({ value, label: t(`statuses.${value}`) })),
          valueOf: stateOfPass,
        },
        {
          name: "type",
          label: t("columns.type"),
          any: t("anyType"),
          options: typeOptions,
          valueOf: ({ credentialId }) => credentialId,
        },
        {
          name: "group",
          label: t("columns.group"),
          any: t("anyGroup"),
          options: groupOptions,
          valueOf: ({ groupId }) => groupId,
        },
        {
          name: "arrived",
          label: t("arrived.filter.label"),
          any: t("arrived.filter.any"),
          options: ["yes", "no"].map((value) => ({ value, label: t(`arrived.filter.${value}`) })),
          // Turns a moment into one of the two option values, so a pass without an arrival falls
          // under no.
          valueOf: ({ arrivedAt }) => (arrivedAt ? "yes" : "no"),
          walkthroughId: "em-passes-arrived",
        },
      ]}
      initialSort={{ key: "personName", direction: "asc" }}
      selection={{ ...selection, labelOf: ({ personName }) => personName }}
      form={(pass, { onClose }) => <PassForm pass={pass} onClose={onClose} />}
      drawer={(pass, does) => <PassDrawer pass={pass} writes={writes} steps={stepsOf(pass)} {...does} />}
      stepsOf={stepsOf}
      columns={[
        {
          key: "personName",
          title: t("columns.person"),
          sortable: true,
          width: "minmax(200px, 3fr)",
          // Empty parts are dropped before joining, so a role without an organisation leaves no
          // stray dot. A differing name from the source is noted here too, so it can be spotted
          // without opening the pass.
          render: ({ personName, nameOnSource, role, organisation }) => (
            <NotedCell
              isStacked
              notes={[
                [role, organisation].filter(Boolean).join(" · "),
                nameOnSource && t("drawer.newName", { name: nameOnSource }),
              ]}
            >
              <span className="tw:font-medium tw:text-ink">{personName}</span>
            </NotedCell>
          ),
        },
        {
          key: "type",
          title: t("columns.type"),
          sortable: true,
          isMobileSummary: true,
          // The name rather than the id, so sorting follows what is read in the cell. A pass
          // without a type has no value here, but still shows a label.
          value: (pass) => typeOf(pass)?.name,
          render: (pass) => (
            <NotedCell notes={daysOf(pass).map(dayLabel).join(comma())}>
              {typeOf(pass)?.name ?? t("fields.noType")}
            </NotedCell>
          ),
        },
        {
          key: "group",
          title: t("columns.group"),
          sortable: true,
          width: "minmax(120px, 1.5fr)",
          value: (pass) => groupOf(pass)?.name,
        },
        {
          key: "zones",
          title: t("columns.zones"),
          render: (pass) => <ZoneDots zones={zonesOf(pass)} />,
          // The cell itself is drawn as coloured dots, so copying needs the names written out as
          // one phrase.
          copyValueNormalizer: (pass) => format.and(zonesOf(pass).map(({ name }) => name)),
        },
        {
          key: "status",
          title: t("columns.status"),
          sortable: true,
          isMobileSummary: true,
          value: stateOfPass,
          width: "minmax(150px, 1fr)",
          // Uses the same derived state as the filter and the sort value of this column, so the
          // three agree.
          render: (pass) => (
            <PassStatusPill status={stateOfPass(pass)} late={pass.late} waitsForApproval={waitsForApproval(pass)} />
          ),
        },
      ]}
    >
      {selected.length > 0 && (
        <SelectionFrame
          aria-label={t("title")}
          count={t("selected", { count: selected.length })}
          clearLabel={t("clearSelection")}
          onClear={clear}
        >
          <Button size="sm" variant="tertiary" onClick={() => ask({ kind: "plan" })}>
            {t("plan.button")}
          </Button>
          <Button size="sm" variant="tertiary" onClick={() => ask({ kind: "print", passes: selected })}>
            {t("actions.print")}
          </Button>
          {toIssue.length > 0 && (
            <Button size="sm" onClick={() => ask({ kind: "issue", passes: toIssue })}>
              {t("issue.confirm", { count: toIssue.length })}
            </Button>
          )}
        </SelectionFrame>
      )}
      {asked?.kind === "issue" && <IssuePassesDialog passes={asked.passes} issue={writes.issue} onClose={close} />}
      {asked?.kind === "print" && <BadgePrintDialog passIds={asked.passes.map(({ id }) => id)} onClose={close} />}
      {asked?.kind === "people" && <AddPeopleDialog onClose={close} />}
      {asked?.kind === "plan" && <PlanPassesDialog passes={selected} onClose={close} />}
      {ended && (
        <PassReasonDialog
          kind={ended.kind}
          pass={ended.pass}
          onConfirm={(reason) => writes[ended.kind]({ pass: ended.pass, reason })}
          onClose={close}
        />
      )}
    </ListSection>
  );
}

/** A colour each, as on the badge; their names come with the pointer and to screen readers. */
function ZoneDots({ zones }: { zones: Zone[] }) {
  // Has to stay above the early return: hooks must run on every render, whether or not there are
  // zones.
  const { format } = usePassesLabels();
  // Without zones there is nothing to name, so a plain dash is returned with no tooltip around it.
  if (!zones.length) return "—";
  const names = format.and(zones.map(({ name }) => name));
  return (
    <OverlayTrigger tooltip={names}>
      <span className="tw:inline-flex tw:gap-1">
        {zones.map(({ id, name, colour }) => (
          <StatusDot key={id} color={zoneColour(colour)} ariaLabel={name} />
        ))}
      </span>
    </OverlayTrigger>
  );
}

interface PassReasonDialogProps {
  /**
   * Picks the texts in this dialog and, in the list, the write of the same name. A new kind
   * therefore needs its title, body and action labels as well as a write under that key.
   */
  kind: "revoke" | "decline";
  pass: PassRecord;
  /**
   * Gets null, not an empty text, when no reason is given. The promise of the write is passed back
   * to ReasonDialog.
   */
  onConfirm: (reason: string | null) => Promise<unknown>;
  onClose: () => void;
}

/**
 * One dialog for both ways of ending a pass, differing only in wording. The reason may be left
 * out, and the status handed on as restsOn is that of the pass given on this render.
 */
function PassReasonDialog({ kind, pass, onConfirm, onClose }: PassReasonDialogProps) {
  const { t } = usePassesLabels();
  return (
    <ReasonDialog
      id="pass-reason"
      tone="danger"
      title={t(`${kind}.title`, { name: pass.personName })}
      body={t(`${kind}.body`)}
      label={t("fields.reason")}
      required={false}
      restsOn={pass.status}
      confirmLabel={t(`${kind}.action`)}
      onConfirm={(reason) => onConfirm(reason || null)}
      onClose={onClose}
    />
  );
}
