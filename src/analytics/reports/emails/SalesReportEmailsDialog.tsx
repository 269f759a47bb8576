/*
 * Edits an event's sales report emails in a form dialog and saves them with one PUT. A save that
 * finds the settings changed keeps the form open and offers two ways on: load the other version,
 * or save again as an overwrite. A busy answer blocks saving until its waiting time is over. The
 * baseline and the problem are the state that ties this together: the first sets the form's
 * starting values, the second decides what is shown and whether submitting is allowed.
 */
import { useEffect, useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { FieldRow } from "@/kit/form/Field";
import { SelectField, ToggleField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import { SUPPORTED_LANGUAGES } from "@/i18n/languages";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { claimFailure } from "@/kernel/form/untold-failures";
import type { Submission } from "@/kernel/form/useFormState";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { bodyOf, classifySalesReportSaveError, draftOf, overTheirs, SettingsAnswer } from "./report-settings";
import { FREQUENCIES, NAME_LIMIT, RECIPIENT_LIMIT, settingsPath, WEEKDAYS } from "./report-settings";
import { validateSalesReportRecipients } from "./report-settings";
import type { Recipient, SalesReportSettings, SaveProblem, SettingsDraft } from "./report-settings";
import { SalesReportConflictNotice } from "./SalesReportConflictNotice";
import { weekdayName } from "./useScheduleText";

const LANGUAGES = SUPPORTED_LANGUAGES.map(({ code, label }) => ({ value: code, label }));

interface DialogProps {
  eventId: string;
  settings: SalesReportSettings;
  onClose: () => void;
}

export function SalesReportEmailsDialog({ eventId, settings, onClose }: DialogProps) {
  const { t } = useTranslation("salesReportEmails");
  const format = useFormat();
  // What the edits started from: a conflict is told as the differences from it.
  const [baseline, setBaseline] = useState(settings);
  const [problem, setProblem] = useState<SaveProblem>();
  // A conflict splits in two: with the current settings at hand it can be settled in the dialog,
  // without them it blocks saving, just as a busy answer does.
  const theirs = problem?.kind === "changed" ? problem.current : null;
  const isBlocked = !!problem && !theirs;
  // Lifts a busy problem by itself: 5 seconds to wait become a timer of 5000 ms. The cleanup stops
  // an old timer from wiping out a newer problem, or from firing after the dialog is closed.
  useEffect(() => {
    if (problem?.kind !== "busy") return undefined;
    const timer = setTimeout(() => setProblem(undefined), problem.retryAfterSeconds * 1000);
    return () => clearTimeout(timer);
  }, [problem]);

  const save = useWrite({
    write: async (draft: SettingsDraft, attempt) =>
      readAnswer(SettingsAnswer, await apiClient.put(settingsPath(eventId), bodyOf(draft), attempt)),
    refreshes: { path: settingsPath(eventId) },
    success: ({ salesReportEmails }) => t(salesReportEmails.enabled ? "saved.on" : "saved.off"),
    // Only these three kinds get a message here. Conflicts and busy answers return undefined, as
    // submit shows them inside the dialog.
    failure(failure) {
      const { kind } = classifySalesReportSaveError(failure);
      return kind === "role" || kind === "unavailable" || kind === "failed" ? t(`problems.${kind}`) : undefined;
    },
  });

  // Reached both by the form's own button and by "overwrite" from the conflict box. The button is
  // disabled during any problem, so while a conflict stands the overwrite is the way to save.
  async function submit(draft: SettingsDraft, { saved: before, intent, keepEditing }: Submission<SettingsDraft>) {
    if (isBlocked) return keepEditing();
    // This doesn't empty theirs for the lines below: it is a constant of the render that this
    // function belongs to, so the overwrite still has the other version.
    setProblem(undefined);
    try {
      // An overwrite is put together from three versions, the other person's, the form's saved
      // values and the draft, and not from the draft alone.
      await save(intent === "overwrite" && theirs ? overTheirs(draftOf(theirs), before, draft) : draft);
    } catch (failure) {
      const found = classifySalesReportSaveError(failure);
      // Other failures are thrown on to the form. The two handled here are claimed, the form is
      // kept open with its edits, and the problem is set for the next render.
      if (found.kind !== "changed" && found.kind !== "busy") throw failure;
      claimFailure(failure);
      keepEditing();
      setProblem(found);
    }
  }

  // Turns the kind of each problem into a sentence under the same field name. The limit passed
  // along is that of recipients for "tooMany" and that of names for the rest.
  const validate = (draft: SettingsDraft) =>
    Object.fromEntries(
      Object.entries(validateSalesReportRecipients(draft)).map(([name, found]) => [
        name,
        t(`problems.${found}`, { max: found === "tooMany" ? RECIPIENT_LIMIT : NAME_LIMIT }),
      ]),
    );

  // The other version becomes the baseline, so the form starts from it and a later conflict is
  // told as differences from it. Clearing the problem allows submitting again.
  function loadTheirs(copy: SalesReportSettings) {
    setBaseline(copy);
    setProblem(undefined);
  }

  // The time zone and the next send come from the settings prop and not from the baseline, which
  // takes the prop only as its first value. A refreshed prop therefore shows in the hint without
  // moving the form's starting values.
  const timeZone = settings.timezone ?? undefined;
  // The draft's place contains the event id, which keeps the drafts of different events apart. The
  // weekday is asked for only when the frequency is weekly. A new recipient starts without
  // revenue, in the reader's own locale.
  return (
    <FormDialog
      title={t("title")}
      size="lg"
      draftPlace={`sales-report-emails/${eventId}`}
      initialValues={draftOf(baseline)}
      validate={validate}
      onSubmit={submit}
      isSubmitDisabled={!!problem}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <ToggleField name="enabled" label={t("enabled")} hint={t("intro")} />
          <FieldRow>
            <SelectField
              name="frequency"
              label={t("frequency.label")}
              hint={settings.nextSendAt && t("nextSend", { date: format.moment(settings.nextSendAt, { timeZone }) })}
              options={FREQUENCIES.map((value) => ({ value, label: t(`frequency.${value}`) }))}
            />
            {values.frequency === "weekly" && (
              <SelectField
                name="weekday"
                label={t("weekday")}
                options={WEEKDAYS.map((value) => ({ value, label: weekdayName(format, value) }))}
              />
            )}
          </FieldRow>
          <RowsField<Recipient>
            name="recipients"
            max={RECIPIENT_LIMIT}
            newRow={{ name: "", email: "", locale: format.locale, includeRevenue: false }}
            addLabel={t("people.add")}
            removeLabel={({ email, name }) =>
              t("people.removeLabel", { name: email.trim() || name.trim() || t("people.thisPerson") })
            }
          >
            {(at, row) => <SalesReportRecipientRow at={at} row={row} />}
          </RowsField>
          {theirs && <Conflict before={baseline} theirs={theirs} onLoad={loadTheirs} />}
          {isBlocked && (
            <Callout role="alert" iconName="warning">
              {problem.kind === "busy"
                ? t("problems.busy", { count: problem.retryAfterSeconds })
                : t("problems.changedWithoutCopy")}
            </Callout>
          )}
        </>
      )}
    </FormDialog>
  );
}

function SalesReportRecipientRow({ at, row: { locale } }: { at: string; row: Recipient }) {
  const { t } = useTranslation("salesReportEmails", { keyPrefix: "people" });
  // A stored locale that isn't offered is added as an extra option under its code, so that the
  // select can still show it. An empty locale counts as listed, as there is nothing to add.
  const isListed = !locale || LANGUAGES.some(({ value }) => value === locale);
  const languages = isListed ? LANGUAGES : [...LANGUAGES, { value: locale, label: locale }];
  return (
    <div className="tw:grid tw:items-start tw:gap-3 tw:pb-2 tw:sm:grid-cols-[3fr_4fr_3fr]">
      <TextField name={`${at}.name`} label={t("name")} placeholder={t("namePlaceholder")} />
      <TextField name={`${at}.email`} type="email" label={t("email")} placeholder={t("emailPlaceholder")} />
      <SelectField name={`${at}.locale`} label={t("language")} options={languages} />
      <ToggleField
        name={`${at}.includeRevenue`}
        label={t("revenue")}
        hint={t("revenueHint")}
        className="tw:col-span-full"
      />
    </div>
  );
}

interface ConflictProps {
  before: SalesReportSettings;
  theirs: SalesReportSettings;
  onLoad: (theirs: SalesReportSettings) => void;
}

/**
 * Defined outside the component so that the ref stays the same function: an inline one would be
 * called again on every render and scroll the dialog while somebody types. "nearest" moves nothing
 * if the box is already in view.
 */
const bringIntoView = (box: HTMLElement | null) => void box?.scrollIntoView({ block: "nearest" });

/**
 * Rendered among the dialog's fields, where useForm gives it the form that its buttons reset or
 * submit.
 */
function Conflict({ before, theirs, onLoad }: ConflictProps) {
  const { t } = useTranslation();
  const form = useForm<SettingsDraft>();
  // Drops the edits first and then hands the other version to the dialog, which makes it the new
  // baseline and takes this box away.
  function load() {
    form.reset();
    onLoad(theirs);
  }
  return (
    <div ref={bringIntoView} className="tw:scroll-my-4">
      <Callout role="alert" iconName="warning">
        <SalesReportConflictNotice before={before} theirs={theirs} />
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          <Button variant="tertiary" size="xs" onClick={load}>
            {t("form.loadTheirs")}
          </Button>
          <Button variant="tertiary" size="xs" onClick={() => form.submit("overwrite")}>
            {t("form.keepMine")}
          </Button>
        </div>
      </Callout>
    </div>
  );
}
