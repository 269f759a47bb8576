/*
 * Shows who calls cues at the open event and, for those who may manage, lets them add or remove a
 * caller. Rows come from showCallersQuery. Adding happens in a dialog mounted on demand, removing
 * in a confirmation that useWrite supplies. Both writes go to the same show-callers path and name
 * it in refreshes, so neither touches the shown rows itself.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { apiClient } from "@/kernel/api/api-client";
import { toServerId } from "@/kernel/api/server-id";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { toldApart } from "@/kernel/pickers/told-apart";
import { Button } from "@/kit/actions/Button";
import { SelectField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { runOfShowWalkthrough } from "@/kit/walkthrough/definitions/people";
import { eventTeamQuery } from "@/workspace/presence";
import type { StageRecord } from "@/artists/stages";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { showDayPath } from "../../cues";
import { useShowDayLabels } from "../useShowDayLabels";
import { describeShowDayFailure } from "../run-of-show";
import { showCallersQuery, type ShowCaller } from "../show-callers";

interface ShowCallersPanelProps {
  stages: StageRecord[];
  /**
   * Called only with a filled stageId; a caller without one is labelled before this is reached.
   */
  stageName: (stageId: string) => string;
  canManage: boolean;
}

/** Who calls the cues beside those who run the event. */
export function ShowCallersPanel({ stages, stageName, canManage }: ShowCallersPanelProps) {
  const { t } = useShowDayLabels();
  const { id: eventId } = useOpenEvent();
  // AddShowCaller builds this same path for its own write. The two have to stay equal, since each
  // write also names the path it refreshes.
  const path = `${showDayPath(eventId)}/show-callers`;
  const callers = useQuery(showCallersQuery(eventId));
  const [isAdding, setAdding] = useState(false);
  // An empty or missing stageId means the caller covers every stage. Both the row's notes and the
  // removal question use this, so they describe the caller's reach in the same words.
  const stageOf = ({ stageId }: ShowCaller) => (stageId ? stageName(stageId) : t("showCallers.everyStage"));

  // Nothing is deleted by start alone: it takes the caller from the row's menu, and the same
  // caller fills the question and then the delete path. The question appears through
  // remove.dialog, which therefore has to stay rendered in the card.
  const remove = useWrite({
    write: ({ id }: ShowCaller, attempt) => apiClient.delete(`${path}/${id}`, attempt),
    refreshes: { path },
    failure: describeShowDayFailure,
    confirm: (caller) => ({
      title: t("showCallers.removeTitle", { name: caller.name }),
      message: t("showCallers.removeBody", { stage: stageOf(caller) }),
      confirmLabel: t("actions.remove"),
      cancelLabel: t("actions.keep"),
      tone: "danger",
    }),
  });

  return (
    <Card
      icon="microphone-2"
      title={t("showCallers.title")}
      subtitle={t("showCallers.subtitle")}
      data-walkthrough={runOfShowWalkthrough.anchors.showCallers}
      rightAction={
        canManage && (
          <Button size="sm" variant="tertiary" onClick={() => setAdding(true)}>
            {t("showCallers.add")}
          </Button>
        )
      }
    >
      <LoadState of={callers} empty={<p className="tw:text-ink-soft">{t("showCallers.empty")}</p>}>
        {(rows) => (
          <RecordList>
            {rows.map((caller) => (
              <RecordRow
                key={caller.id}
                title={caller.name || t("showCallers.unnamed")}
                notes={stageOf(caller)}
                rowMenu={
                  canManage && [{ label: t("actions.remove"), variant: "danger", onClick: () => remove.start(caller) }]
                }
              />
            ))}
          </RecordList>
        )}
      </LoadState>
      {isAdding && <AddShowCaller stages={stages} onClose={() => setAdding(false)} />}
      {remove.dialog}
    </Card>
  );
}

/**
 * Mounted only while isAdding is true, so the form starts blank at each opening and the event's
 * team isn't asked for by this dialog before then.
 */
function AddShowCaller({ stages, onClose }: { stages: StageRecord[]; onClose: () => void }) {
  const { t } = useShowDayLabels();
  const { id: eventId } = useOpenEvent();
  const path = `${showDayPath(eventId)}/show-callers`;
  const team = useQuery(eventTeamQuery(eventId));
  const assign = useWrite({
    // The form holds ids as text while the request wants customer_id as a number: "42" is sent as
    // 42. The stage id goes through toServerId instead, because here it may be "", the choice for
    // every stage.
    write: ({ customerId, stageId }: { customerId: string; stageId: string }, attempt) =>
      apiClient.post(path, { customer_id: Number(customerId), stage_id: toServerId(stageId) }, attempt),
    refreshes: { path },
    failure: describeShowDayFailure,
  });
  // The two empty initial values differ in meaning. An empty customerId is a choice still to be
  // made, which the required text asks for; an empty stageId is already a valid answer and matches
  // the first option. Members without a name are listed by email, and toldApart gets the email as
  // well to distinguish people with equal labels.
  return (
    <FormDialog
      size="sm"
      title={t("showCallers.addTitle")}
      submitLabel={t("showCallers.add")}
      initialValues={{ customerId: "", stageId: "" }}
      draftName={false}
      onSubmit={assign}
      onClose={onClose}
    >
      <p className="tw:text-ink-soft">{t("showCallers.addBody")}</p>
      <SelectField
        isSearchable
        name="customerId"
        label={t("showCallers.person")}
        placeholder={t("showCallers.personPlaceholder")}
        required={t("showCallers.personRequired")}
        isLoading={team.isPending}
        options={toldApart(
          (team.data?.members ?? []).map(({ customerId, name, email }) => ({
            value: customerId,
            label: name || email || t("showCallers.unnamed"),
            email,
          })),
        )}
      />
      <SelectField
        name="stageId"
        label={t("showCallers.stage")}
        options={[
          { value: "", label: t("showCallers.everyStage") },
          ...stages.map(({ id, name }) => ({ value: id, label: name })),
        ]}
      />
    </FormDialog>
  );
}
