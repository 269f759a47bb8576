import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useFormat } from "@/kernel/format/useFormat";
import { CheckboxGroupField, TextAreaField } from "@/kit/form/fields";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { RefreshFailedAlert } from "@/kit/status/RefreshingSection";
import { useTeamTenant } from "../commission/useTeamTenant";
import { applicantNameOf, type Decision, type PromoterApplication } from "./application";
import { applicationSettingsQuery, LIMITS, STANDARD_QUESTIONS } from "./application-settings";
import { ApprovalFields, DeclineFields } from "./decision-fields";
import { NEW_DECISION, type DecisionValues, type EveryMatch } from "./decisions";

interface DialogProps {
  /** Those who are chosen one by one; none for a decision on every match. */
  applications: PromoterApplication[];
  onSubmit: (values: DecisionValues) => Promise<unknown>;
  onClose: () => void;
}

type DecisionDialogProps = DialogProps & { decision: Decision; everyMatch?: EveryMatch; canApproveForBrand: boolean };

export function DecisionDialog({
  decision,
  everyMatch,
  canApproveForBrand,
  applications,
  ...form
}: DecisionDialogProps) {
  const { t } = useTranslation("promoterApplications");
  const format = useFormat();
  const tenant = useTeamTenant();
  if (decision === "request_info") return <AskDialog applications={applications} {...form} />;

  const count = everyMatch?.expectedTotal ?? applications.length;
  const counted = { count, total: format.number(count) };
  const names = applications.map(applicantNameOf);
  const listedEvent = tenant.scope === "event" ? tenant.id : everyMatch?.filter.eventId;
  const eventIds = listedEvent ? [listedEvent] : applications.map(({ eventId }) => eventId);
  const declinesOne = decision === "decline" && names.length === 1;
  return (
    <FormDialog
      {...form}
      title={
        declinesOne
          ? t("review.declineConfirmTitle", { name: names[0] })
          : t(`bulk.${decision}${everyMatch ? "Every" : ""}Title`, counted)
      }
      initialValues={NEW_DECISION}
      submitLabel={t(`bulk.${decision}Confirm`, counted)}
      tone={decision === "decline" ? "danger" : "default"}
      draftName={false}
    >
      {({ values }) => (
        <>
          <p>
            {declinesOne
              ? t(values.notifyApplicant ? "review.declineConfirmNotify" : "review.declineConfirmQuiet")
              : t(`bulk.${decision}Body`)}
            {everyMatch && ` ${t(everyMatch.filter.suggestion ? "bulk.everyBodyBySuggestion" : "bulk.everyBody")}`}
          </p>
          {names.length > 0 && !declinesOne && (
            <details>
              <summary className="tw:cursor-pointer tw:font-medium">{t("bulk.whoThisChanges", counted)}</summary>
              <p className="tw:mt-1 tw:mb-0 tw:text-ink-soft">{format.and(names)}</p>
            </details>
          )}
          {decision === "approve" ? (
            <ApprovalFields count={count} eventIds={eventIds} canApproveForBrand={canApproveForBrand} />
          ) : (
            <DeclineFields count={count} />
          )}
        </>
      )}
    </FormDialog>
  );
}

function AskDialog({ applications, ...form }: DialogProps) {
  const { t } = useTranslation("promoterApplications");
  const format = useFormat();
  const count = applications.length;
  const [eventId, ...otherEvents] = new Set(applications.map((application) => application.eventId));
  const isOneEvent = !!eventId && !otherEvents.length;
  const settings = useQuery({
    ...applicationSettingsQuery({ scope: "event", id: eventId ?? "" }),
    enabled: isOneEvent,
  });
  const isWaiting = isOneEvent && !settings.data;
  const own = (isOneEvent && settings.data?.customQuestions) || [];
  const questions = [
    ...Object.keys(STANDARD_QUESTIONS).map((value) => ({ value, label: t(`questions.${value}`) })),
    ...own.flatMap(({ key, label }) => (key ? [{ value: key, label }] : [])),
  ];
  return (
    <FormDialog
      {...form}
      title={t("ask.title", { count })}
      initialValues={NEW_DECISION}
      submitLabel={t("ask.send", { count })}
      isSubmitDisabled={isWaiting}
      draftName={`ask ${applications.map(({ id }) => id).join()}`}
    >
      {({ values }) => (
        <>
          <p>{t("ask.body", { count })}</p>
          <TextAreaField
            name="message"
            label={t("ask.noteLabel")}
            placeholder={t("ask.notePlaceholder")}
            hint={t("ask.characters", { count: values.message.length, limit: format.number(LIMITS.note) })}
            required={t("ask.noteMissing")}
            maxLength={LIMITS.note}
            isFirst
          />
          {!isWaiting ? (
            <CheckboxGroupField
              name="questions"
              label={t("ask.questionsLabel")}
              hint={t(isOneEvent ? "ask.questionsHint" : "ask.questionsHintStandardOnly")}
              options={questions}
            />
          ) : settings.isError ? (
            <RefreshFailedAlert message={t("ask.questionsFailed")} onRetry={settings.refetch} />
          ) : (
            <LoadingPanel rows={4} label={t("ask.questionsLoading")} />
          )}
        </>
      )}
    </FormDialog>
  );
}
