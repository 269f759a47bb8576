/*
 * Edits how a brand or a single event takes applications: whether it accepts them, the
 * introduction, the standard and custom questions, and the notifications. The settings become a
 * draft that the form dialog holds, and fields reach into it by name, such as questions.<key> for
 * a standard question. Saving hands over the draft together with its changes. An event with
 * settings of its own can also drop them and follow the brand again, which is a separate write
 * that closes the dialog when it succeeds.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { isVersionConflict } from "@/kernel/api/failures";
import { parse } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { Field } from "@/kit/form/Field";
import { CheckboxField, RadioField, SelectField, TextAreaField, ToggleField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { Callout } from "@/kit/status/Callout";
import { fullStop, sentences } from "@/kit/values/sentences";
import { promoterApplicationSettingsWalkthrough as walkthrough } from "@/kit/walkthrough/definitions/promoters";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import type { TeamTenant } from "../commission/useTeamTenant";
import { applicationFailureText } from "./application-failures";
import { LIMITS, PromoterApplicationSettings, settingsDraftOf, settingsPath } from "./application-settings";
import { STANDARD_QUESTIONS, useSaveApplicationSettings } from "./application-settings";
import { ApplyLinkRow, BrandApplyLinks } from "./apply-links";

/**
 * What an added row starts as. It has no key yet, and its empty label has to be filled in because
 * the label field is required.
 */
const NEW_QUESTION = { key: null, label: "", type: "short_text", required: false };
const SECTION = "tw:flex tw:flex-col tw:gap-3 tw:border-t tw:border-line tw:pt-4";

/** A conflict's copy without a version is of no use; the form then takes the settings that are read again. */
function draftOfCopy(copy: unknown) {
  // The copy arrives untyped, so it goes through the same parsing and drafting as settings that
  // were read in the usual way.
  const draft = settingsDraftOf(parse(PromoterApplicationSettings, copy));
  // Any falsy version counts as missing, 0 included.
  if (!draft.version) throw new TypeError("The copy has no version.");
  return draft;
}

interface ApplicationSettingsDialogProps {
  tenant: TeamTenant;
  /**
   * Gives the form its starting values, and its version goes along when an event returns to the
   * brand's settings.
   */
  settings: PromoterApplicationSettings;
  onClose: () => void;
}

export function ApplicationSettingsDialog({ tenant, settings, onClose }: ApplicationSettingsDialogProps) {
  // Keys here are relative to "settings", so t("saved") reads settings.saved. The standard
  // questions have their names under "questions", hence the second translator.
  const { t } = useTranslation("promoterApplications", { keyPrefix: "settings" });
  const { t: questionName } = useTranslation("promoterApplications", { keyPrefix: "questions" });
  const { anchors } = walkthrough;
  useWalkthrough(walkthrough);
  const save = useSaveApplicationSettings(tenant, { success: t("saved") });
  // Asks for confirmation first, since the event gives up its own settings. The dialog for that
  // question is rendered at the end of the form and has to stay there for it to appear.
  const followBrand = useWrite({
    // Sends the version these settings were read with, so the server can tell whether they have
    // changed since.
    write: (version: number, attempt) =>
      apiClient.post(`${settingsPath(tenant)}/follow-brand`, { expected_version: version }, attempt),
    refreshes: { path: settingsPath(tenant) },
    confirm: { title: t("followBrandTitle"), message: t("followBrandBody"), confirmLabel: t("followBrand") },
    success: t("saved"),
    // A version conflict gets no text from here; other failures are put in the words used for
    // applications.
    failure: (failure) => (isVersionConflict(failure) ? undefined : applicationFailureText(failure)),
    onSuccess: onClose,
  });

  // Builds options whose labels come from a group of texts: optionsOf("mode", ["required"]) gives
  // the value "required" with the label at settings.mode.required.
  const optionsOf = (texts: string, values: string[]) =>
    values.map((value) => ({ value, label: t(`${texts}.${value}`) }));
  // Makes a check that returns the message when the text is too long and false when it is fine.
  // Spaces at the ends don't count and the limit itself is allowed: with a limit of 5, "hello "
  // passes, as it trims to 5 characters, and "hellos" fails with 6.
  const atMost = (limit: number) => (text: string) => text.trim().length > limit && t("tooLong", { limit });
  // With 0 received, the hint under the accepting switch falls back to the general one instead of
  // reporting a zero.
  const { earnings, received_last_7_days: received } = settings;
  // Decides which notice an event sees, and whether the button to follow the brand is there at
  // all.
  const hasOwn = settings.source === "event";
  // One number feeds the hint, the row field's maximum and the check on the rows. Exactly this
  // many questions pass; one more fails the check.
  const limit = LIMITS.customQuestions;

  // The draft's place is the settings path, which differs by tenant, so a draft belongs to the
  // brand or event it was made for. When a save meets a newer version, valuesOf turns the copy
  // that comes with the conflict into form values. Standard questions are drawn from the keys of
  // STANDARD_QUESTIONS, so a key added there also needs a name under "questions". Custom questions
  // are rows, and their field names start with the row's own path.
  return (
    <FormDialog
      title={t("open")}
      size="lg"
      draftPlace={settingsPath(tenant)}
      initialValues={settingsDraftOf(settings)}
      valuesOf={draftOfCopy}
      onSubmit={(draft, { changes }) => save({ draft, changes })}
      onClose={onClose}
    >
      {tenant.scope === "event" && (
        <Callout iconName="info">
          {t(hasOwn ? "hasOwn" : "followsBrand")}
          {hasOwn && (
            <Button variant="tertiary" size="sm" onClick={() => followBrand.start(settings.version)}>
              {t("followBrand")}
            </Button>
          )}
        </Callout>
      )}
      <div data-walkthrough={anchors.accepting}>
        <ToggleField
          name="accepting"
          label={t("accepting")}
          hint={sentences(
            received ? t("received", { count: received }) + fullStop() : t("acceptingHint"),
            tenant.scope === "brand" && t("eventsWithOwn"),
          )}
        />
      </div>
      {tenant.scope === "brand" ? <BrandApplyLinks brandId={tenant.id} /> : <ApplyLinkRow url={settings.applyUrl} />}
      <TextAreaField name="intro" label={t("intro")} hint={t("introHint")} check={atMost(LIMITS.intro)} />
      {tenant.hasCommission && (
        <ToggleField
          name="showEarnings"
          label={t("showEarnings")}
          hint={earnings ? t("earningsHint", earnings) : t("noEarningsHint")}
        />
      )}

      <section className={SECTION} data-walkthrough={anchors.questions}>
        <SectionHeader level={3} title={t("questions")} subtitle={t("questionsHint")} />
        {Object.keys(STANDARD_QUESTIONS).map((key) => (
          <Field<string> key={key} name={`questions.${key}`}>
            {({ value, set }) => (
              <div className="tw:flex tw:justify-between tw:gap-x-4 tw:gap-y-1 tw:max-sm:flex-col tw:sm:items-center">
                {questionName(key)}
                <SegmentedSwitch
                  size="small"
                  isAutoWidth
                  ariaLabel={questionName(key)}
                  options={optionsOf("mode", ["required", "optional", "hidden"])}
                  value={value}
                  onChange={set}
                />
              </div>
            )}
          </Field>
        ))}
      </section>

      <section className={SECTION} data-walkthrough={anchors.customQuestions}>
        <SectionHeader level={3} title={t("customQuestions")} subtitle={t("customQuestionsHint", { limit })} />
        <RowsField
          name="customQuestions"
          newRow={NEW_QUESTION}
          addLabel={t("addQuestion")}
          max={limit}
          check={(rows) => rows.length > limit && t("tooManyQuestions", { limit })}
        >
          {(at) => (
            <div className="tw:grid tw:items-start tw:gap-x-3 tw:gap-y-2 tw:sm:grid-cols-[1fr_10rem]">
              <TextField
                name={`${at}.label`}
                label={t("question")}
                required={t("questionMissing")}
                check={atMost(LIMITS.label)}
              />
              <SelectField
                name={`${at}.type`}
                label={t("answerType")}
                options={optionsOf("type", ["short_text", "long_text", "yes_no"])}
              />
              <CheckboxField name={`${at}.required`} label={t("mode.required")} />
            </div>
          )}
        </RowsField>
      </section>

      <section className={SECTION} data-walkthrough={anchors.email}>
        <RadioField name="notifyMode" label={t("notify")} options={optionsOf("notifyMode", ["instant", "off"])} />
      </section>
      {followBrand.dialog}
    </FormDialog>
  );
}
