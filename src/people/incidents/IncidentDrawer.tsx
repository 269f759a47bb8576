/*
 * Shows one incident in a side drawer: its badges, facts, people involved and timeline, with the
 * actions the viewer may take. The incident comes in as a prop and is not copied into local state,
 * so what is shown changes when the parent passes a newer one. Notes, the request to Orin and the
 * removal of personal details are separate writes to paths under the same collection, and each
 * names that collection to be refreshed. Status steps come from useIncidentSteps instead.
 */
import { apiClient } from "@/kernel/api/api-client";
import { AskOnLeaving } from "@/kernel/form/CreateBar";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Drawer } from "@/kit/dialogs/Drawer";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { TextAreaField } from "@/kit/form/fields";
import { Icon } from "@/kit/icons/Icon";
import { Part } from "@/kit/layout/Part";
import { LostOrFoundPrompt } from "@/site/LostOrFoundPrompt";
import { RecordPeople } from "@/workspace/RecordPeople";
import { StepButtons } from "@/workspace/StepButtons";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useStaffingLabels } from "../rota/useStaffingLabels";
import { incidentTimelineText } from "./incident-timeline";
import { SEVERITY_LOOKS, type Incident, type TimelineEntry } from "./incidents";
import { useIncidentSteps } from "./useIncidentSteps";

interface IncidentDrawerProps {
  incident: Incident;
  mayEdit: boolean;
  onEdit: () => void;
  onClose: () => void;
}

/**
 * The drawer is open for as long as it is rendered, so the parent closes it by no longer rendering
 * it. Two different rights apply: mayEdit governs editing, status steps, notes, asking Orin and
 * the lost property prompt, while removing personal details depends on the admin role alone.
 */
export function IncidentDrawer({ incident, mayEdit, onEdit, onClose }: IncidentDrawerProps) {
  const { t, format, categoryLabel, errorMessage } = useStaffingLabels();
  const { eventId, permissions } = useWorkspace();
  const stepsOf = useIncidentSteps();
  const path = `event/${eventId}/incidents`;
  // Spread into all three writes, so that each refreshes the incidents path and words its failures
  // through the staffing labels.
  const shared = { refreshes: { path }, failure: errorMessage };
  // Unlike the two writes below, a note has no success message; the form clears on submit and the
  // note turns up in the timeline once the incident is read again.
  const addNote = useWrite({
    write: ({ note }: { note: string }, attempt) => apiClient.post(`${path}/${incident.id}/updates`, { note }, attempt),
    ...shared,
  });
  // The call only puts the question. The suggestion arrives later as a timeline entry of its own,
  // which is why the message says no more than that Orin was asked.
  const askOrin = useWrite({
    write: (_: void, attempt) => apiClient.post(`${path}/${incident.id}/ask-orin`, undefined, attempt),
    success: t("incidents.toasts.orinAsked"),
    ...shared,
  });
  // start() asks for confirmation before anything is posted. The question is drawn by
  // removePersonalDetails.dialog at the end of the drawer, so that element has to stay in the tree
  // whenever the button can be pressed.
  const removePersonalDetails = useWrite({
    write: (_: void, attempt) => apiClient.post(`${path}/${incident.id}/remove-personal-details`, undefined, attempt),
    success: t("incidents.toasts.personalDetailsRemoved"),
    confirm: {
      title: t("incidents.removeTitle"),
      message: t("incidents.removeBody"),
      confirmLabel: t("incidents.removePersonalDetails"),
      tone: "danger",
    },
    ...shared,
  });
  // The field peopleInvolved is missing for viewers it is not sent to and empty when nothing was
  // written. Both are falsy, so the whole section, with its removal button, disappears in either
  // case.
  const { severity, status, isSensitive, peopleInvolved } = incident;

  // The timeline is drawn from its last entry to its first. toReversed makes a new array, where
  // reverse would reorder the incident's own list in place. The note's draft is named after the
  // incident's id, so that text begun on one incident does not turn up under another.
  return (
    <Drawer
      open
      isBodyTabStop
      title={incident.summary}
      panelClassName="tw:w-[560px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
      footer={
        mayEdit && (
          <>
            <Button variant="tertiary" onClick={onEdit}>
              {t("actions.edit")}
            </Button>
            <StepButtons data-confirms isWaiting={status !== "closed"} steps={stepsOf(incident)} />
          </>
        )
      }
    >
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <Badge variant={SEVERITY_LOOKS[severity]} text={t(`severities.${severity}`)} />
        <StatusBadge status={status} texts="eventStaffing:incidentStatuses" />
        {isSensitive && <Badge variant="tertiary" iconName="lock" text={t("incidents.private")} />}
      </div>
      {mayEdit && (
        <Button
          size="sm"
          variant="tertiary"
          fitContent
          data-confirms
          className="tw:-mt-3"
          startIcon={<Icon name="sparkle" size={16} />}
          isLoading={askOrin.isPending}
          onClick={() => askOrin.start()}
        >
          {t("incidents.askOrin")}
        </Button>
      )}
      {mayEdit && incident.category === "lost_property" && <LostOrFoundPrompt incident={incident} />}
      <DefinitionList>
        <DefinitionItem label={t("incidents.form.where")}>{incident.location || undefined}</DefinitionItem>
        <DefinitionItem label={t("incidents.form.when")}>{format.venueTime(incident.occurredAt)}</DefinitionItem>
        <DefinitionItem label={t("incidents.form.category")}>{categoryLabel(incident.category)}</DefinitionItem>
        <DefinitionItem label={t("incidents.form.handledBy")}>
          {incident.assignedToName || t("incidents.nobody")}
        </DefinitionItem>
      </DefinitionList>
      {peopleInvolved && (
        <section className="tw:flex tw:flex-col tw:items-start tw:gap-2">
          <DefinitionList>
            <DefinitionItem label={t("incidents.form.people")} className="tw:col-span-full tw:whitespace-pre-line">
              {peopleInvolved}
            </DefinitionItem>
          </DefinitionList>
          {permissions.role === "admin" && (
            <Button size="sm" variant="tertiary" onClick={() => removePersonalDetails.start()}>
              {t("incidents.removePersonalDetails")}
            </Button>
          )}
        </section>
      )}
      <Part title={t("incidents.timeline.title")}>
        {mayEdit && (
          <Form
            clearsOnSubmit
            draftName={`note on ${incident.id}`}
            aria-label={t("incidents.addNote")}
            initialValues={{ note: "" }}
            onSubmit={addNote}
          >
            <TextAreaField
              name="note"
              rows={2}
              label={t("incidents.noteLabel")}
              required={t("incidents.noteRequired")}
            />
            <SubmitButton size="sm" variant="tertiary">
              {t("incidents.addNote")}
            </SubmitButton>
            <AskOnLeaving recordParams={["incident"]} />
          </Form>
        )}
        <Timeline ariaLabel={t("incidents.timeline.title")}>
          {incident.timeline.toReversed().map((entry, place) => (
            <Entry key={place} entry={entry} />
          ))}
        </Timeline>
      </Part>
      <RecordPeople namesOwner kind="incident" id={incident.id} label={incident.summary} version={incident.version} />
      {removePersonalDetails.dialog}
    </Drawer>
  );
}

/**
 * Draws one timeline entry, with its note as the body. An entry without an actorName shows the
 * label of its actorKind; the empty default makes a kind that has no label show nothing instead of
 * the raw translation key.
 */
function Entry({ entry }: { entry: TimelineEntry }) {
  const { t, format } = useStaffingLabels();
  const { actorKind, actorName, createdAt, note } = entry;
  return (
    <TimelineItem
      title={incidentTimelineText(entry, t)}
      meta={actorName ?? t(`actors.${actorKind}`, "")}
      timestamp={format.moment(createdAt)}
    >
      {note}
    </TimelineItem>
  );
}
