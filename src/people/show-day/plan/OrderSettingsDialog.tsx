/*
 * Edits the changeover, turnaround and arrival rules of the event together with the rules of each
 * stage, in one form. The outer dialog reads the settings and the stages and shows a loading or
 * failed state until both are there; only then is the form mounted, so its initial values are
 * complete. On saving, the entered rules are compared with the saved ones, and the event's part
 * and each changed stage are sent as separate writes at the same time.
 */
import { useQuery } from "@tanstack/react-query";
import { stages as stageList, type StageRecord } from "@/artists/stages";
import { apiClient } from "@/kernel/api/api-client";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { notifySuccess } from "@/kernel/store/notices";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { NumberField } from "@/kit/form/fields";
import { CollapsibleSection } from "@/kit/layout/CollapsibleSection";
import { LoadState } from "@/kit/status/LoadState";
import { toServerBody } from "@/workspace/collection";
import { useCollection } from "@/workspace/useCollection";
import { showDayPath } from "../../cues";
import { orderSettingsQuery, type OrderSettings } from "../running-order";
import { StageRulesEditor } from "../../StageRulesEditor";
import { useRunningOrderLabels } from "../useRunningOrderLabels";
import { useShowDayLabels } from "../useShowDayLabels";
import { settingsChanges, type OrderRules } from "./settings-changes";
import type { ShowDay } from "../show-days";

/** What the running order of the event and of each stage keeps to. */
export function OrderSettingsDialog({ days, onClose }: { days: ShowDay[]; onClose: () => void }) {
  const { t } = useRunningOrderLabels();
  const { id: eventId } = useOpenEvent();
  const settings = useQuery(orderSettingsQuery(eventId));
  const stages = useCollection(stageList);
  // The first of the two that has no data yet, settings before stages. Once the branch below
  // hasn't returned, one of them must be lacking, which is what the non-null assertion further
  // down rests on.
  const unread = [settings, stages].find(({ data }) => !data);
  // Tested on data alone, so a later refetch that fails while old data is held doesn't take the
  // open form away.
  if (settings.data && stages.data)
    return <SettingsForm settings={settings.data} stages={stages.data} days={days} onClose={onClose} />;
  return (
    <BaseModal isOpen title={t("settings.title")} onClose={onClose}>
      <LoadState of={{ ...unread!, data: undefined }}>{() => null}</LoadState>
    </BaseModal>
  );
}

interface SettingsFormProps {
  settings: OrderSettings;
  stages: StageRecord[];
  days: ShowDay[];
  onClose: () => void;
}

function SettingsForm({ settings, stages, days, onClose }: SettingsFormProps) {
  const { t } = useRunningOrderLabels();
  const { dayLabel } = useShowDayLabels();
  const { id: eventId } = useOpenEvent();
  const path = showDayPath(eventId);
  const { change } = useCollection(stageList);
  // Sends the version that the changes were made against, so that the server can tell an edit
  // based on older settings. The type is taken from settingsChanges, which keeps the two in step.
  const saveSettings = useWrite({
    write: ({ input, version }: NonNullable<ReturnType<typeof settingsChanges>["settings"]>, attempt) =>
      apiClient.patch(`${path}/running-order/settings`, { ...toServerBody(input), expected_version: version }, attempt),
    refreshes: { path },
  });

  // Each part is saved by itself, so that one which somebody else has changed doesn't hold back the others.
  async function save(rules: OrderRules, { saved }: { saved: OrderRules }) {
    // The stages are compared with those in the saved values, not with the stages prop, which may
    // have been refetched while the form was open.
    const changed = settingsChanges(saved, saved.stages, rules);
    // Waits for every write even when one fails. If nothing changed in the event's settings, the
    // first entry is no promise and simply counts as fulfilled.
    const outcomes = await Promise.allSettled([
      changed.settings && saveSettings(changed.settings),
      ...changed.stages.map(({ stage, values }) => change(stage, values)),
    ]);
    // Only the first failure in list order is passed on, the event's settings before the stages.
    // Throwing makes the save reject and skips the notice, though other parts may already have
    // been saved.
    const failed = outcomes.find((outcome) => outcome.status === "rejected");
    if (failed) throw failed.reason;
    notifySuccess(t("settings.saved"));
  }

  // Build and other non-show days are left out, so stage rules can be set only for days of the
  // show.
  const stageDays = days
    .filter(({ kind }) => kind === "show")
    .map(({ date }) => ({ value: date, label: dayLabel(date) }));
  // The form's draft is kept by event, so entries for one event don't turn up in another. Stage
  // fields are addressed by their place in the list: the second stage writes to "stages.1.", so
  // the sections must follow the order of initialValues.stages. The stage editor is given the
  // changeover as typed, with 15 standing in when it is empty or 0.
  return (
    <FormDialog<OrderRules>
      title={t("settings.title")}
      draftPlace={`running-order-settings/${eventId}`}
      initialValues={{ ...settings, stages }}
      onSubmit={save}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <NumberField
            name="minChangeoverMinutes"
            label={t("settings.changeover")}
            hint={t("settings.changeoverHint")}
            placeholder="15"
            max={240}
          />
          <NumberField
            name="actTurnaroundMinutes"
            label={t("settings.turnaround")}
            hint={t("settings.turnaroundHint")}
            placeholder="30"
            max={720}
          />
          <NumberField
            name="arrivalBufferMinutes"
            label={t("settings.arrivalBuffer")}
            hint={t("settings.arrivalBufferHint")}
            placeholder="120"
            max={1440}
          />
          {stages.map(({ id, name }, place) => (
            <CollapsibleSection key={id} title={name} defaultOpen={false}>
              <StageRulesEditor
                path={`stages.${place}.`}
                idPrefix={`order-settings-${id}`}
                defaultChangeover={values.minChangeoverMinutes || 15}
                days={stageDays}
              />
            </CollapsibleSection>
          ))}
        </>
      )}
    </FormDialog>
  );
}
