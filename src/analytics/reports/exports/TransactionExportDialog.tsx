/*
 * Starts a transaction export and then follows it in the same dialog, with file.taskId deciding
 * which view is shown. A successful post hands the new task's id to file.follow, and the progress
 * view takes the form's place. The download is created here and passed to both the progress view
 * and the recent list, so starting one in either place disables the buttons in both.
 */
import { subDays } from "date-fns";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { asDayText } from "@/kit/date-picker/date-values";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { FieldRow } from "@/kit/form/Field";
import { CheckboxField, DateField } from "@/kit/form/fields";
import { Callout } from "@/kit/status/Callout";
import { apiClient } from "@/kernel/api/api-client";
import { toSnakeCase } from "@/kernel/api/record";
import { startedTaskOf } from "@/kernel/downloads/export-task";
import { FormFailure } from "@/kernel/form/Form";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import type { GeographicsScope, GeographicsScopeFilter } from "../../geographics-scope";
import { RecentTransactionExports } from "./RecentTransactionExports";
import {
  exportsPath,
  LONGEST_RANGE_DAYS,
  rangeProblemOf,
  startProblemOf,
  type ExportRange,
} from "./transaction-exports";
import { TransactionExportProgress } from "./TransactionExportProgress";
import { useExportDownload } from "./useExportDownload";
import type { TransactionExportState } from "./useTransactionExport";

type Draft = ExportRange & { sendEmail: boolean };

export interface ExportProps {
  of: TransactionExportState;
  /** The report's; without a filter its events aren't chosen yet. */
  scope: { scope: GeographicsScope; filter: GeographicsScopeFilter | null };
}

/** The form that starts an export, or the one that is being followed; under both, the earlier ones. */
export function TransactionExportDialog({ of: { brandId, file, setOpen }, scope }: ExportProps) {
  const { t } = useTranslation("brandSales");
  // Kept in state so that the default range and the check for future days use the same day as long
  // as the dialog stays open, even past midnight.
  const [today] = useState(() => new Date());
  // Outlives the form, because the progress view needs the choice after the draft is gone. It is
  // false again each time the dialog mounts.
  const [emailRequested, setEmailRequested] = useState(false);
  const download = useExportDownload();
  const start = useWrite({
    // The filter is taken out of the draft because it travels as request params, while the dates
    // and sendEmail form the snake-case body.
    async write({ filter, ...draft }: Draft & Pick<ExportProps["scope"], "filter">, attempt) {
      const options = { ...attempt, params: filter ?? undefined };
      return startedTaskOf(await apiClient.post(exportsPath(brandId), toSnakeCase(draft), options));
    },
    refreshes: { path: exportsPath(brandId) },
    onSuccess(taskId, { sendEmail }) {
      setEmailRequested(sendEmail);
      file.follow(taskId);
    },
    failure(failure) {
      // The list of keys makes i18next fall back to the general text if the specific one doesn't
      // exist. Without a problem this returns undefined, which leaves the server's own words to be
      // used.
      const problem = startProblemOf(failure);
      return problem && t([`export.${problem.key}`, "export.problem.startFailed"], { max: problem.max });
    },
  });

  const close = () => setOpen(false);
  // Used by both views; passing the followed id keeps that export from appearing below its own
  // progress.
  const recent = <RecentTransactionExports brandId={brandId} currentTaskId={file.taskId} download={download} />;
  if (file.taskId)
    return (
      <BaseModal
        isOpen
        title={t("export.title")}
        onClose={close}
        actions={
          <Button variant="tertiary" onClick={close}>
            {t("common:close")}
          </Button>
        }
      >
        <div className="tw:flex tw:flex-col tw:gap-4">
          <TransactionExportProgress
            brandId={brandId}
            file={file}
            emailRequested={emailRequested}
            download={download}
          />
          {recent}
        </div>
      </BaseModal>
    );

  // The default range reaches back 364 days, which makes 365 days with both ends counted: for
  // 2024-12-31 it begins on 2024-01-02. Submitting stays disabled until the report's filter is
  // known, since the export would otherwise be sent without one.
  return (
    <FormDialog<Draft>
      title={t("export.title")}
      submitLabel={t("export.start")}
      initialValues={{ dateFrom: asDayText(subDays(today, 364)), dateTo: asDayText(today), sendEmail: false }}
      validate={(range) => {
        // Whatever is wrong with the range is reported at the end date. Empty dates yield no
        // problem here; the required texts of the two fields cover them.
        const problem = rangeProblemOf(range, asDayText(today));
        return { dateTo: problem && t(`export.range.${problem}`, { max: LONGEST_RANGE_DAYS }) };
      }}
      onSubmit={(draft, { keepEditing }) => start({ ...draft, filter: scope.filter }).then(keepEditing)}
      isSubmitDisabled={!scope.filter}
      draftName={false}
      onClose={close}
    >
      <p className="tw:text-ink-soft">
        {t("export.intro")} {scope.filter && t(`export.scope.${scope.scope}`)}
      </p>
      {!scope.filter && <Callout iconName="warning">{t("export.scope.missing")}</Callout>}
      <FieldRow>
        <DateField name="dateFrom" label={t("export.from")} required={t("export.invalid.dates")} />
        <DateField name="dateTo" label={t("export.to")} required={t("export.invalid.dates")} />
      </FieldRow>
      <CheckboxField name="sendEmail" label={t("export.email")} />
      <FormFailure />
      {recent}
    </FormDialog>
  );
}
