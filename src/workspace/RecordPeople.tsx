import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { number, oneOf, record, text } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { useAssignControls, useFocusOn, usePresenceViewers } from "./presence";
import { useWorkspace } from "./useWorkspace";
import { isWorkspaceLive } from "./workspace-mode";

interface RecordPeopleProps {
  /** The record's collection knows it. */
  kind: string;
  id: string;
  /** What users call the record. */
  label: string;
  version: number;
  /** The record has a field of its own for who looks after it. */
  namesOwner?: boolean;
  /** The record itself shows what has happened to it. */
  hasOwnHistory?: boolean;
}

/** For an open record: who else is at it, who looks after it, and its history. Nothing until the server knows it. */
export function RecordPeople({ id: recordId, ...rest }: RecordPeopleProps) {
  return isWorkspaceLive && /^\d+$/.test(recordId) ? <KnownRecordPeople id={recordId} {...rest} /> : null;
}

function KnownRecordPeople({ kind, id: recordId, label, version, namesOwner, hasOwnHistory }: RecordPeopleProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "recordPeople" });
  const format = useFormat();
  const { permissions } = useWorkspace();
  const viewers = usePresenceViewers(kind, recordId);
  const { assignment, team, assign, isAssigning } = useAssignControls(kind, recordId);
  const [isHistoryOpen, setHistoryOpen] = useState(false);
  useFocusOn(kind, recordId);

  const nobody = { value: "", label: t("nobody") };
  const people = team.map(({ customerId, name, email }) => ({ value: customerId, label: name || email }));
  const owner = assignment && {
    value: assignment.assignedToCustomerId,
    label: assignment.assignedToName ?? t("teammate"),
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
      {viewers.length > 0 && (
        <output className="tw:text-sm tw:text-ink-soft">
          {t("alsoHere", { count: viewers.length, names: format.and(viewers.map(({ name }) => name)) })}
        </output>
      )}
      {isHistoryOpen && (
        <HistoryDialog key={version} kind={kind} id={recordId} label={label} onClose={() => setHistoryOpen(false)} />
      )}
    </div>
  );
}

const Version = record({
  version: number,
  operation: oneOf("update", "create", "delete"),
  changedAt: text,
  changedByName: text,
});

interface HistoryDialogProps extends Pick<RecordPeopleProps, "kind" | "id" | "label"> {
  onClose: () => void;
}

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
