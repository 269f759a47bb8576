/*
 * Shows the people around one open record: a select for its owner, a line for those editing it,
 * another for those merely looking, and a button for its history. `RecordPeople` only decides
 * whether there is anything to show, and `KnownRecordPeople` then holds the hooks for presence and
 * assignment. Besides reading who else is there, it tells `useFocusOn` what this user is doing.
 * The history is a dialog with a query of its own, which is mounted on demand.
 */
import { useQuery } from "@tanstack/react-query";
import { useContext, useState } from "react";
import { useTranslation } from "react-i18next";
import { number, oneOf, record, text } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useIsFormOpen } from "@/kernel/form/open-forms";
import { useFormat } from "@/kernel/format/useFormat";
import { memberOptions } from "@/kernel/pickers/told-apart";
import { useAppSelector } from "@/kernel/store/store";
import { Button } from "@/kit/actions/Button";
import { StatusDot, statusColors } from "@/kit/badges/StatusDot";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { FormExtrasContext } from "@/kit/form/useForm";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { PresenceViewer } from "./live/people-records";
import { useAssignControls, useFocusOn, usePresenceViewers } from "./presence";
import { useTeamLeavers } from "./tasks/useTeamLeavers";
import { useWorkspace } from "./useWorkspace";
import { isWorkspaceLive } from "./workspace-mode";

interface RecordPeopleProps {
  /** The record's collection knows it. */
  kind: string;
  id: string;
  /** What users call the record. */
  label: string;
  /**
   * The key of the history dialog: when it changes while the dialog is open, the dialog is mounted
   * afresh.
   */
  version: number;
  /** The record has a field of its own for who looks after it. */
  namesOwner?: boolean;
  /** The record itself shows what has happened to it. */
  hasOwnHistory?: boolean;
  /** The record is changed here. In a form it is anyway, and while one stands over the page. */
  isEdited?: boolean;
}

/** For an open record: who else is at it, who looks after it, and its history. Nothing until the server knows it. */
export function RecordPeople({ id: recordId, ...rest }: RecordPeopleProps) {
  // Only an id made wholly of digits passes: "42" does, while "42a" or "new-1" gives null. The
  // test stands in this outer component so that for other ids none of the hooks below run, neither
  // those that read presence nor the one that takes the user's focus.
  return isWorkspaceLive && /^\d+$/.test(recordId) ? <KnownRecordPeople id={recordId} {...rest} /> : null;
}

function KnownRecordPeople(props: RecordPeopleProps) {
  const { kind, id: recordId, label, version, namesOwner, hasOwnHistory } = props;
  const { t } = useTranslation("eventManagement", { keyPrefix: "recordPeople" });
  const format = useFormat();
  const { permissions } = useWorkspace();
  const viewers = usePresenceViewers(kind, recordId);
  const { assignment, team, assign, isAssigning } = useAssignControls(kind, recordId);
  const [isHistoryOpen, setHistoryOpen] = useState(false);
  const self = useAppSelector((state) => state.auth.user);
  const isInForm = !!useContext(FormExtrasContext);
  const isFormOpen = useIsFormOpen();
  // A form around this component, a form open elsewhere on the page and `isEdited` each suffice
  // for "editing". The context is how it learns that it sits inside a form, without the caller
  // having to say so.
  useFocusOn(kind, recordId, isInForm || isFormOpen || props.isEdited ? "editing" : "viewing");
  const isEditing = ({ focus }: PresenceViewer) => focus?.mode === "editing";
  // The two filters are each other's opposite, so every viewer lands in exactly one list. A viewer
  // with no focus counts as looking on, not as editing.
  const [editors, others] = [viewers.filter(isEditing), viewers.filter((viewer) => !isEditing(viewer))];
  const namesOf = (people: PresenceViewer[]) => ({
    count: people.length,
    names: format.and(people.map(({ name }) => name)),
  });

  // The select needs an option for having no owner. Its empty value becomes null in `onChange`,
  // which is what `assign` gets when the owner is taken away.
  const nobody = { value: "", label: t("nobody") };
  const members = memberOptions(team);
  // Marks the signed-in user's option as "you" and moves it to the front. For the others the
  // comparison gives 0, and as `toSorted` is stable they keep the order `memberOptions` gave them.
  const people = members
    .map((person) => (person.value === self?.id ? { ...person, label: t("you", { name: person.label }) } : person))
    .toSorted((one, other) => Number(other.value === self?.id) - Number(one.value === self?.id));
  const assigned = assignment && {
    customerId: assignment.assignedToCustomerId,
    customerName: assignment.assignedToName ?? t("teammate"),
  };
  // A hook has to run on every render, so without an assignment it gets an empty list instead of
  // being skipped.
  const { nameOf } = useTeamLeavers(assigned ? [assigned] : []);
  // An owner who isn't among the team's options still needs a label, which then comes from
  // `nameOf`; otherwise the select would have nothing to call them. The label is looked up in
  // `members`, not in `people`, so the closed select shows users their plain name and only the
  // menu says "you".
  const owner = assigned && {
    value: assigned.customerId,
    label: members.find(({ value }) => value === assigned.customerId)?.label ?? nameOf(assigned),
  };

  return (
    <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-4 tw:gap-y-2">
      {!namesOwner && (
        <Select
          size="sm"
          className="tw:w-full tw:sm:w-56"
          ariaLabel={t("owner", { record: label })}
          disabled={isAssigning || !permissions.canManageTasks}
          options={[nobody, ...people]}
          value={owner ?? nobody}
          formatOptionLabel={({ label: name }) => t("ownerIs", { name })}
          renderOption={({ label: name }) => name}
          onChange={(person) => assign(person?.value || null)}
        />
      )}
      {!hasOwnHistory && (
        <Button variant="tertiary" size="sm" onClick={() => setHistoryOpen(true)}>
          {t("history")}
        </Button>
      )}
      {editors.length > 0 && (
        <output className="tw:flex tw:items-center tw:gap-2 tw:text-sm tw:text-caution">
          <StatusDot color={statusColors.waiting} size="sm" className="tw:animate-pulse" />
          {t("editing", namesOf(editors))}
        </output>
      )}
      {others.length > 0 && <output className="tw:text-sm tw:text-ink-soft">{t("alsoHere", namesOf(others))}</output>}
      {!namesOwner && assignment?.note && <p className="tw:w-full tw:text-sm tw:text-ink-soft">{assignment.note}</p>}
      {isHistoryOpen && (
        <HistoryDialog key={version} kind={kind} id={recordId} label={label} onClose={() => setHistoryOpen(false)} />
      )}
    </div>
  );
}

/**
 * The shape of one entry in the history. The three operations are also the ends of translation
 * keys, as in `operations.update`, so another operation needs a text as well.
 */
const Version = record({
  version: number,
  operation: oneOf("update", "create", "delete"),
  changedAt: text,
  changedByName: text,
});

interface HistoryDialogProps extends Pick<RecordPeopleProps, "kind" | "id" | "label"> {
  onClose: () => void;
}

/**
 * It is mounted only while the history is open, so showing a record doesn't by itself start this
 * query. The version number serves as the key of each line, and so has to be unique within a
 * record.
 */
function HistoryDialog({ kind, id: recordId, label, onClose }: HistoryDialogProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "recordPeople" });
  const format = useFormat();
  const { id: eventId } = useOpenEvent();
  const versions = useQuery(
    listQuery({ path: `event/${eventId}/intelligence/versions/${kind}/${recordId}`, of: Version }),
  );
  return (
    <BaseModal isOpen size="sm" title={t("historyOf", { record: label })} onClose={onClose}>
      <LoadState of={versions} empty={<EmptyState title={t("noHistory")} />}>
        {(changes) => (
          <Timeline>
            {changes.map((change) => (
              <TimelineItem
                key={change.version}
                title={t(`operations.${change.operation}`)}
                meta={change.changedByName}
                timestamp={format.moment(change.changedAt)}
              />
            ))}
          </Timeline>
        )}
      </LoadState>
    </BaseModal>
  );
}
