/*
 * Lets an admin choose for each job of the assistant in which mode it runs. The loaded settings
 * are flattened into one form field per job plus the version, and on saving the changed fields go
 * back as a map from job to mode. The fields and the save bar live in Jobs, inside the form,
 * because they read its values. A successful save refreshes the settings, on which the form is
 * built.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { parse } from "@/kernel/api/record";
import { Form } from "@/kernel/form/Form";
import { SaveBar } from "@/kernel/form/SaveBar";
import { useWrite } from "@/kernel/form/useWrite";
import { SelectField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { sentences } from "@/kit/values/sentences";
import { assistantSettingsQuery } from "./assistant-queries";
import { AssistantSuggestionsService } from "./assistant-receipts";
import { assistantPath, AssistantSettings, RUN_MODES, type RunMode } from "./assistant-suggestion";
import { useJobName } from "./useJobName";

/**
 * From the name of a job to its mode. The names come from the loaded settings, not from a fixed
 * list.
 */
type Modes = Record<string, RunMode>;

/** Each job is a field of its own, so that whoever keeps their changes after a conflict keeps everybody else's too. */
const valuesOf = ({ jobs, lockVersion }: AssistantSettings) => ({
  ...Object.fromEntries(Object.entries(jobs).map(([job, { mode }]) => [job, mode])),
  version: lockVersion,
});

/** How each of the assistant's jobs runs. */
export function SettingsTab({ brandId, canEdit }: { brandId: string; canEdit: boolean }) {
  const { t } = useTranslation("socialAssistant", { keyPrefix: "settings" });
  const settings = useQuery(assistantSettingsQuery(brandId));
  // Changes and version are sent together, so the save can be matched with the state on which the
  // changes were made.
  const save = useWrite({
    write: ({ modes, version }: { modes: Modes; version: number }, attempt) =>
      AssistantSuggestionsService.updateSettings(brandId, modes, version, attempt),
    refreshes: { path: `${assistantPath(brandId)}/settings` },
    success: t("saved"),
    failure: t("saveFailed"),
  });
  // The form is made only once there are settings to fill it with.
  return (
    <LoadState of={settings} failedTitle={t("loadFailed")}>
      {(saved) => (
        <Form
          initialValues={valuesOf(saved)}
          draftPlace={`${assistantPath(brandId)}/settings`}
          valuesOf={(copy) => valuesOf(parse(AssistantSettings, copy))}
          onSubmit={({ version }, { changes }) => save({ modes: changes as Modes, version })}
        >
          <Jobs jobs={Object.keys(saved.jobs)} canEdit={canEdit} />
        </Form>
      )}
    </LoadState>
  );
}

/**
 * Has to stand inside Form. Without the right to edit, the fields are still shown with their modes
 * but are disabled, under a notice that says so.
 */
function Jobs({ jobs, canEdit }: { jobs: string[]; canEdit: boolean }) {
  const { t, i18n } = useTranslation("socialAssistant", { keyPrefix: "settings" });
  const jobName = useJobName();
  const modes = RUN_MODES.map((value) => ({ value, label: t(`modes.${value}`) }));
  const { values } = useForm<Modes>();
  // A missing text would otherwise show up as its own key, so its existence is asked first. The
  // i18n object knows nothing of the keyPrefix given above, which is why the full key with
  // namespace is spelled out there and only the short one for t.
  const textOf = (job: string, name: "description" | "auto") =>
    i18n.exists(`socialAssistant:settings.jobs.${job}.${name}`) && t(`jobs.${job}.${name}`);
  // Reads the form's current value, not the saved one, so the extra sentence about running by
  // itself appears as soon as "auto" is picked and goes when another mode is.
  const hintOf = (job: string) => sentences(textOf(job, "description"), values[job] === "auto" && textOf(job, "auto"));
  return (
    <>
      <Card contentClassName="tw:flex tw:flex-col tw:gap-5">
        <p>{t("intro")}</p>
        {!canEdit && <Callout>{t("readOnly")}</Callout>}
        {jobs.map((job) => (
          <SelectField
            key={job}
            name={job}
            label={jobName(job)}
            hint={hintOf(job)}
            options={modes}
            disabled={!canEdit}
            className="tw:max-w-md"
          />
        ))}
      </Card>
      <SaveBar recordParams={["tab"]} />
    </>
  );
}
